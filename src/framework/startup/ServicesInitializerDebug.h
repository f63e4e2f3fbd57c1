#pragma once

#include "engine/scene/Component.h"
#include "framework/startup/ServicesInitializerStats.h"

namespace vantor {

// A developer command that writes the last start-up's timeline to the log.
class ServicesInitializerDebug : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void LogInitTimelineJson();

 private:
  void Keep(const ServicesTimelineInfo& timeline) { _timeline = timeline; }
  ServicesTimelineInfo _timeline;
};

}  // namespace vantor

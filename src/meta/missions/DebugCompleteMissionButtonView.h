#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace vantor {

class MissionsService;

// On a mission's slot: completes it for developers.
class DebugCompleteMissionButtonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Complete();

 private:
  CachedService<MissionsService> _missionsService;
};

}  // namespace vantor

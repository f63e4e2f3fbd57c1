#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

// Shows the program's version and build number.
class VersionNumberView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Ref<engine::Label> _versionNumberText;
};

}  // namespace vantor

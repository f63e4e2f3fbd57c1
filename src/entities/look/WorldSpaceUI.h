#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// A canvas in the world that faces the way the camera looks.
class WorldSpaceUI : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool AutoDestroyWithoutParent() const noexcept { return _autoDestroyWithoutParent; }
  void SetAutoDestroyWithoutParent(bool on) noexcept { _autoDestroyWithoutParent = on; }

  void OnWake() override;
  void OnFrame() override;

 private:
  bool _autoDestroyWithoutParent = true;
};

}  // namespace vantor

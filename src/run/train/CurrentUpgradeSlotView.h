#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace vantor {

// The picture of something that can go up levels, and a mark for the level that it has.
class CurrentUpgradeSlotView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void UpdateContent(const std::string& iconAddress, int level);

 private:
  engine::Ref<engine::Image> _iconImage;
  std::vector<engine::Ref<engine::SceneObject>> _levelObjects;
};

}  // namespace vantor

#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class Sprite;
}

namespace vantor {

struct LoadoutUpgradesChangedEvent;

// Stands on an image of Bluebell, which looks like another locomotive while the player wears that.
class LocomotivePicture : public engine::Component {
 public:
  struct Look {
    static void Describe(engine::TypeBuilder& type);
    std::string wagonId;  // in the configuration
    engine::Ptr<engine::Sprite> sprite;
  };
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { _subscriptions.Clear(); }

 private:
  void OnUpgradesChanged(const LoadoutUpgradesChangedEvent&) { UpdateVisual(); }
  void UpdateVisual();

  std::vector<Look> _looks;
  engine::Ptr<engine::Sprite> _bluebell;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor

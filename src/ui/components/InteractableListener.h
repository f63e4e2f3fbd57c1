#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

// Tells the components of its object when the canvas groups above begin or cease to let players touch it.
class InteractableListener : public engine::Component {
 public:
  class IInteractableReceiver {
   public:
    virtual void OnInteractableStateChanged(bool interactable) = 0;

   protected:
    ~IInteractableReceiver() = default;
  };
  static void Describe(engine::TypeBuilder& type);

  void OnEnable() override;
  void OnFrame() override { Check(); }
  void OnParentChanged() override { _hierarchyChanged = true; }

 private:
  void Check();

  bool _hierarchyChanged = true;
  bool _lastInteractableValue = true;
  std::vector<engine::Ref<engine::CanvasGroup>> _canvasGroups;
};

}  // namespace vantor

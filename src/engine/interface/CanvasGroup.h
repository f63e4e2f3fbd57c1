#pragma once

#include "engine/scene/Component.h"

namespace engine {

// What holds for its object and everything below: how visible it is, whether controls react, whether pointers meet it.
class CanvasGroup : public Component {
 public:
  static void Describe(TypeBuilder& type);

  float Alpha() const noexcept { return _alpha; }
  void SetAlpha(float alpha);  // clamped to [0, 1]
  bool IsInteractable() const noexcept { return _interactable; }
  void SetInteractable(bool interactable);
  // When off, pointers go through to what is behind.
  bool BlocksPointers() const noexcept { return _blocksPointers; }
  void SetBlocksPointers(bool blocks) { _blocksPointers = blocks; }
  // All three of them: it is seen and can be touched, or neither.
  void SetVisible(bool isVisible);
  // When on, groups above don't count here.
  bool IgnoresParents() const noexcept { return _ignoreParents; }
  void SetIgnoresParents(bool ignores);

  // Whether all groups at and above an object let its controls react.
  static bool LetsInteract(const engine::Transform& transform);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void TellControls();

  float _alpha = 1;
  bool _interactable = true, _blocksPointers = true, _ignoreParents = false;
};

}  // namespace engine

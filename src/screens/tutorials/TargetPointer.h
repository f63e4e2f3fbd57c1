#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "screens/tutorials/TutorialData.h"

namespace vantor {

class TutorialTag;

// Points at a tagged target and keeps touches from all else. An element of the interface is lifted over the tutorial;
// for an object of the world the blocker has a hole.
//
// A target that can't be pressed for some seconds blocks nobody any longer. When the player can't pay for it any more,
// he has spent his money by himself: the step counts as done. When it isn't there, the tutorial begins again when its
// time comes once more. A tab whose page is open needs no touch, either.
class TargetPointer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Aim(std::string tag, const PointerPlacement& placement, engine::Delegate<void()> onPointless);
  void Release();
  // The arrow comes so many seconds later, when the target is there.
  void ShowArrow(float delay = 0) { _arrowDelay = delay; }
  const engine::Ref<TutorialTag>& Target() const noexcept { return _pointingElement; }  // none until it is found

  engine::Ref<engine::SceneObject> TargetObject() const;

  void OnFrame() override;
  void OnDisable() override { Release(); }

 private:
  enum class Availability { Absent, Unaffordable, Available };
  Availability FindAvailability() const;
  void TryFindTag();
  void TakeBackKey();
  void PutBack();
  void ShapeRing(engine::Vector2 size);
  void UpdateInputBlocker(bool forceBlock);
  void UpdateViewElements();
  void UpdateArrow(Availability availability);
  void LosePatience(Availability availability);

  engine::Ref<engine::RectTransform> arrow, blocker;  // the blocker's children each keep touches from one side
  engine::Ref<engine::RectTransform> _ring;           // around elements of the interface
  float _patience = 5;

  PointerPlacement _placement;
  std::string _currentTag;
  engine::Ref<TutorialTag> _pointingElement;
  engine::Delegate<void()> _onPointless;
  std::optional<float> _arrowDelay;
  float _secondsLost = 0;
};

}  // namespace vantor

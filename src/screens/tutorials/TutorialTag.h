#pragma once

#include <optional>

#include "engine/interface/PointerEvents.h"
#include "framework/storage/SavedTogether.h"

namespace engine {
class Canvas;
}

namespace vantor {

// Makes its object one that tutorials can point at and wait for, in a template or by code:
//
//   row.Owner().Add<TutorialTag>().SetTag("train_road_upgrade_button_0");
class TutorialTag : public engine::Component, public engine::IPointerUpHandler {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The object that is pointed at and pressed; the tag's own unless data names another.
  const engine::Ref<engine::SceneObject>& TargetInteractible() const noexcept { return targetInteractible; }
  const std::string& TagId() const noexcept { return tagId; }
  // Rows that are used again get another tag, and give up the one before.
  void SetTag(const std::string& tagName);
  void TagPressed();

  // Lifts an element of the interface over the tutorial that points at it, where it also gets the touches.
  void BringCanvasElementFront();
  void ResetCanvasElementToNormalPosition();
  bool IsUIElement() const { return static_cast<bool>(_canvas); }  // while it is lifted

  void OnWake() override;
  void OnStart() override { SetTag(tagId); }
  void OnEnable() override;
  void OnDisable() override { _pressed.Dispose(); }
  void OnDestroy() override;
  void OnPointerUp(engine::PointerEvent& event) override;

 private:
  void EndClick() { _clickSave.reset(); }

  engine::Ref<engine::SceneObject> targetInteractible;
  std::string tagId;
  engine::Ref<engine::Canvas> _canvas;
  engine::Subscription _pressed;
  std::optional<SavedTogether> _clickSave;
};

}  // namespace vantor

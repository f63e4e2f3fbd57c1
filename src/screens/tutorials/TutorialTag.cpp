/*
 * Links a scene object to the tutorials by a lower-case tag: it enters itself in the shared list
 * of targets, passes presses on its button to that list, and can be lifted above the rest of the
 * interface. The extra canvas in _canvas exists only while it's lifted, and IsUIElement reads just
 * that.
 */
#include "screens/tutorials/TutorialTag.h"

#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/ButtonView.h"

namespace vantor {

using namespace engine;

namespace {
constexpr int kFrontOrder = 5000;
}

void TutorialTag::Describe(TypeBuilder& type) {
  type.Class<TutorialTag>("Zelkor.Tutorial.TutorialTag")
      .Base<Component>()
      .Field("targetInteractible", &TutorialTag::targetInteractible)
      .Field("tagId", &TutorialTag::tagId);
}

void TutorialTag::OnWake() {
  if (!targetInteractible) targetInteractible = Ref(&Owner());
}

void TutorialTag::OnEnable() {
  if (!targetInteractible) return;
  // Only the first kind found is listened to, so one press is told once even if the object has
  // several of them.
  if (const auto button = targetInteractible->Get<Button>()) {
    _pressed = button->onClick.Subscribe(this, &TutorialTag::TagPressed);
  } else if (const auto game = targetInteractible->Get<GameButton>()) {
    _pressed = game->OnClick.Subscribe(this, &TutorialTag::TagPressed);  // not when the player can't pay
  } else if (const auto view = targetInteractible->Get<ButtonView>()) {
    _pressed = view->OnClick.Subscribe(this, &TutorialTag::TagPressed);
  }
}

void TutorialTag::SetTag(const std::string& tagName) {
  PointerStepSharedDataSO& targets = PointerStepSharedDataSO::Instance();
  targets.RemoveTaggedElement(*this);
  tagId = LowerCased(tagName);
  // An object without a tag stays out of the list. OnStart comes through here with the object's
  // own tagId, which enters tags that were set in a template.
  if (!tagId.empty()) targets.SetTaggedElement(*this);
}

void TutorialTag::TagPressed() { PointerStepSharedDataSO::Instance().RaiseOnTagPressed(tagId); }

// The click follows at once. What it buys is saved together with the step that it ends, in whatever order they come.
void TutorialTag::OnPointerUp(PointerEvent&) {
  if (!IsUIElement()) return;
  _clickSave.emplace();
  // Runs after the current event, so the click still falls within _clickSave. By then the click
  // may have destroyed this object, hence the check.
  App::Current().Post([self = Ref(this)] {
    if (self) self->EndClick();
  });
}

void TutorialTag::BringCanvasElementFront() {
  if (IsUIElement() || !targetInteractible) return;
  const auto around = targetInteractible->GetInParents<Canvas>();
  // Without a canvas around it, or in the world, nothing is lifted; IsUIElement stays false and
  // putting it back does nothing.
  if (!around || around->Mode() == CanvasMode::World) return;
  _canvas = Ref(&targetInteractible->Add<Canvas>());
  _canvas->SetOverridesSorting(true);
  _canvas->SetSortingOrder(kFrontOrder);
}

void TutorialTag::ResetCanvasElementToNormalPosition() {
  if (!IsUIElement()) return;
  _canvas->SetOverridesSorting(false);
  _canvas->SetSortingOrder(0);
  DestroyNow(std::exchange(_canvas, {}));  // the next step may lift it in the same frame
}

void TutorialTag::OnDestroy() { PointerStepSharedDataSO::Instance().RemoveTaggedElement(*this); }

}  // namespace vantor

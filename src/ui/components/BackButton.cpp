/*
 * Routes the back key to one handler at a time. The input action calls the service's Handle, which
 * asks the registered handlers from the newest to the oldest and gives the press to the first that
 * is active and seen. Handlers join and leave the list in their own OnEnable and OnDisable, so the
 * order of enabling decides who is asked first.
 */
#include "ui/components/BackButton.h"

#include <algorithm>
#include <ranges>

#include "engine/input/InputAction.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"

namespace vantor {

void BackButtonService::Describe(engine::TypeBuilder& type) {
  type.Class<BackButtonService>("Game.BackButtonService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> BackButtonService::AsyncInit() {
  // A new action for every start, so a second start after a reset leaves one subscription to
  // Handle and not two.
  _backAction = engine::New<engine::InputAction>("Back", engine::InputActionKind::Value, "<Keyboard>/escape");
  _backAction->AddBinding("<Android>/backButton");
  _backAction->Performed.Add([this](engine::InputAction&) { Handle(); });
  _backAction->Enable();
  co_return ServiceInitializationResponse::Success;
}

// Screens that stay through a restart keep their places.
void BackButtonService::ResetService() { _backAction = {}; }

void BackButtonService::Register(ABackButton& handler) {
  if (std::ranges::find(_backButtons, &handler) == _backButtons.end()) _backButtons.emplace_back(&handler);
}
// A handler that leaves and registers again goes to the end of the list, and so becomes the first
// to be asked.
void BackButtonService::Unregister(ABackButton& handler) { std::erase(_backButtons, &handler); }

void BackButtonService::Handle() {
  if (const auto handler = TryGetHandler()) handler->Handle();
}

engine::Ref<ABackButton> BackButtonService::TryGetHandler() const {
  for (const engine::Ref<ABackButton>& handler : _backButtons | std::views::reverse) {
    // With page and popup registered in this order and popup at alpha 0, the walk passes over
    // popup and returns page.
    if (handler && handler->IsActiveAndEnabled() && handler->IsSeen()) return handler;
  }
  return {};
}

void ABackButton::Describe(engine::TypeBuilder& type) { type.Class<ABackButton>("Game.ABackButton").Base<Component>(); }

bool ABackButton::IsSeen() const {
  // One group at alpha 0 is enough to hide it, however visible the others are.
  return std::ranges::none_of(Owner().GetAllInParents<engine::CanvasGroup>(),
                              [](const engine::Ref<engine::CanvasGroup>& group) { return group->Alpha() <= 0; });
}

// Screens are also shown without the service, by scenes that are tried alone.
void ABackButton::OnEnable() {
  if (const auto& service = _backButtonService.TryCache()) service->Register(*this);
}
void ABackButton::OnDisable() {
  if (const auto& service = _backButtonService.TryCache()) service->Unregister(*this);
}

void BackButton::Describe(engine::TypeBuilder& type) { type.Class<BackButton>("Game.BackButton").Base<ABackButton>(); }
// Handle uses this without a test, so the object needs a ButtonView.
void BackButton::OnWake() { _buttonView = Get<ButtonView>(); }
// Click keeps the button's own rules: a disabled button uses up the key without any effect, and no
// older handler is asked.
void BackButton::Handle() { _buttonView->Click(); }

void BackButtonIgnore::Describe(engine::TypeBuilder& type) {
  type.Class<BackButtonIgnore>("Game.BackButtonIgnore").Base<ABackButton>();
}

}  // namespace vantor

/*
 * Turns the clicks of a ButtonView into one of two events, and keeps the button's style in step
 * with whether it can be used. Changes of availability go through AvailabilityChanged, which sets
 * the CanvasGroup and then the style; changes from outside arrive through
 * OnInteractableStateChanged or the Stylizer's event and touch the style alone. The style worn
 * before the disabled one is remembered and put back later.
 */
#include "ui/buttons/GameButton.h"

#include "core/async/AsyncHelper.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "ui/buttons/GameButtonBuilder.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

using namespace engine;

void GameButton::Describe(TypeBuilder& type) {
  type.Class<GameButton>("Game.Core.Components.GameButton")
      .Base<Component>()
      .Requires<CanvasGroup>()
      .Requires<InteractableListener>()
      .Requires<vantor::Stylizer>()
      .Requires<vantor::ButtonView>()
      .Field("_text", &GameButton::_text)
      .Option("Required")
      .Field("_icon", &GameButton::_icon)
      .Option("Required")
      .Field("_disabledStyle", &GameButton::_disabledStyle)
      .Option("Required")
      .Field("_wiggleFeedback", &GameButton::_wiggleFeedback)
      .Field("_adIcon", &GameButton::_adIcon)
      .Option("Required")
      .Field("_available", &GameButton::_available)
      .Field("_notAvailableBehaviour", &GameButton::_notAvailableBehaviour)
      .Field("_previousActiveStyle", &GameButton::_previousActiveStyle)
      .Field("_isDisabledStyleApplied", &GameButton::_isDisabledStyleApplied);
}

Task<> GameButton::WaitClick(Ref<GameButton> button, CancellationToken token) {
  return button ? WaitAction(button->OnClick, std::move(token)) : Task<>::From();
}

// Screens dress their buttons before these wake.
const Ref<vantor::ButtonView>& GameButton::ButtonView() const {
  // Looked up at the first request, so that callers can come before OnEnable has run.
  if (!_buttonView) _buttonView = Get<vantor::ButtonView>();
  return _buttonView;
}
const Ref<vantor::Stylizer>& GameButton::Stylizer() const {
  if (!_stylizer) _stylizer = Get<vantor::Stylizer>();
  return _stylizer;
}

void GameButton::OnEnable() {
  ButtonView()->OnClick.Add(this, &GameButton::Clicked);
  Stylizer()->OnStylesChanged.Add(this, &GameButton::TryUpdateDisabledState);
  // Brings the canvas group and the style in line with the saved fields, and with styles that
  // changed while nothing was subscribed.
  AvailabilityChanged();
}

void GameButton::OnDisable() {
  // The fields can be used directly here, since OnEnable has filled them through the getters.
  _buttonView->OnClick.Remove(this, &GameButton::Clicked);
  _stylizer->OnStylesChanged.Remove(this, &GameButton::TryUpdateDisabledState);
}

void GameButton::Clicked() {
  if (_available) return OnClick.Raise();
  if (_notAvailableBehaviour != GameButtonNotAvailableBehaviour::Pressable) return;
  PlayWiggleFeedback();
  OnNotAvailableClick.Raise();
}

void GameButton::PlayWiggleFeedback() {
  if (_wiggleFeedback) _wiggleFeedback->Play();
}

// --- availability ---

void GameButton::SetAvailable(bool available) {
  _available = available;
  AvailabilityChanged();
}

void GameButton::SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour behaviour) {
  _notAvailableBehaviour = behaviour;
  AvailabilityChanged();
}

void GameButton::OnInteractableStateChanged(bool interactable) {
  _interactable = interactable;
  TryUpdateDisabledState();
}

void GameButton::AvailabilityChanged() {
  // A Pressable button keeps its group interactable even when it isn't available; otherwise the
  // press that leads to OnNotAvailableClick wouldn't arrive.
  Get<CanvasGroup>()->SetInteractable(CanBePressed());
  TryUpdateDisabledState();
}

// A change of the styles leads here again.
void GameButton::TryUpdateDisabledState() {
  // ApplyStateStyle below changes the styles and so raises the event that calls this method; the
  // flag ends that second call.
  if (_disableStateUpdating) return;
  _disableStateUpdating = true;
  const Subscription end([this] { _disableStateUpdating = false; });

  const bool shouldUseDisabledStyle = !CanBePressed() || !_interactable;
  const Ptr<Style> current = Stylizer()->TryGetStyleInCategory(_disabledStyle->Category());
  // The worn style is remembered unless it is the disabled one that this method put on itself.
  // With Common worn, SetAvailable(false) remembers Common and applies the disabled style. If
  // Special is then applied from outside, it is remembered instead and covered again, and
  // SetAvailable(true) brings back Special. This has to come before the flag is set anew, as it
  // asks about the last run.
  if (current != _disabledStyle || !_isDisabledStyleApplied) _previousActiveStyle = current;
  _isDisabledStyleApplied = shouldUseDisabledStyle;
  const Ptr<Style>& style = shouldUseDisabledStyle ? _disabledStyle : _previousActiveStyle;
  if (style && style != current) _stylizer->ApplyStateStyle(style);
}

// --- what it shows ---

const std::string& GameButton::Text() const { return _text->Text(); }
void GameButton::SetText(std::string text) {
  _text->Owner().SetActive(!text.empty());
  _text->SetText(std::move(text));
}

const SpriteSource& GameButton::Icon() const { return _icon->SpriteSource(); }
void GameButton::SetIcon(SpriteSource icon) {
  _icon->Owner().SetActive(icon.IsValid());
  _icon->SetSprite(std::move(icon));
}

bool GameButton::IsAdButton() const { return _adIcon->Owner().IsActiveSelf(); }
void GameButton::SetIsAdButton(bool isAd) { _adIcon->Owner().SetActive(isAd); }

void GameButton::ApplyBuilder(const GameButtonBuilder& builder) {
  SetText(builder.Text());
  SetIcon(builder.Icon());
  SetIsAdButton(builder.IsAd());
  // Loaded styles go first, so that those with an address can come over them. A builder without
  // styles leaves the button in what it wears.
  Stylizer()->ApplyStyles(builder.Styles());
  if (!builder.AddressableStyles().empty()) Stylizer()->ApplyStyles(builder.AddressableStyles());
}

}  // namespace vantor

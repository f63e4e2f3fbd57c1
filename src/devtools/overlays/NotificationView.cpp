/*
 * Turns log entries into short messages over the game, together with a coloured vignette that
 * fades out. NotificationView listens to the console, drops the kinds that are switched off, and
 * hands the rest to one of a fixed number of NotificationText objects. Each text then runs its own
 * animation and hides itself, while the view fades the single vignette that all messages share.
 */
#include "devtools/overlays/NotificationView.h"

#include "devtools/inspector/InGameEditor.h"
#include "engine/base/App.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr float kRise = 200;
constexpr size_t kMostTexts = 10;

}  // namespace

// --- NotificationText ---

void NotificationText::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationText>("Zelkor.InGame.Editor.NotificationText")
      .Base<Component>()
      .Field("_canvasGroup", &NotificationText::_canvasGroup)
      .Field("_textField", &NotificationText::_textField);
}

// The place to rise from. Show returns to it, since a reused text may have been left anywhere on
// its way up.
void NotificationText::OnWake() { _originalAnchoredPosition = RectTransform()->AnchoredPosition(); }

void NotificationText::Show(const std::string& text, const NotificationsViewSettings& settings) {
  // The setting is in milliseconds and the animation in seconds: 2000 gives 2.
  _totalAnimationTime = _animationTime = settings.messageOnScreenTime / 1000;
  _textField->SetText(text);
  _textField->SetColor(settings.color);
  _canvasGroup->SetAlpha(1);
  RectTransform()->SetAnchoredPosition(_originalAnchoredPosition);
  SetEnabled(true);
  // Without a duration the text goes at once, which also keeps OnFrame from dividing by zero.
  if (_totalAnimationTime <= 0) Hide();
}

void NotificationText::OnFrame() {
  // Unscaled time lets messages move and vanish even while the game is paused or slowed.
  _animationTime -= engine::Time().unscaledDelta;
  if (_animationTime <= 0) return Hide();
  // Goes from 0 to kRise: with half of the time left, the text is 100 above its place.
  const float risen = kRise * (1 - _animationTime / _totalAnimationTime);
  RectTransform()->SetAnchoredPosition(_originalAnchoredPosition + engine::Vector2{0, risen});
}

void NotificationText::Hide() {
  _canvasGroup->SetAlpha(0);
  // Show enables the component again, so a hidden text needs no work per frame.
  SetEnabled(false);
}

// --- NotificationView ---

void NotificationView::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationView>("Zelkor.InGame.Editor.NotificationView")
      .Base<Component>()
      .Field("_vignetteCanvasGroup", &NotificationView::_vignetteCanvasGroup)
      .Field("_vignetteImage", &NotificationView::_vignetteImage)
      .Field("_textContainer", &NotificationView::_textContainer)
      .Field("_notificationTextPrefab", &NotificationView::_notificationTextPrefab);
}

void NotificationView::OnWake() {
  _vignetteCanvasGroup->SetAlpha(0);
  engine::App::Current().Console().OnEntry.Add(this, &NotificationView::OnLogged);
}
void NotificationView::OnLogged(const engine::LogEntry& entry) { TryShowNotification(entry.kind, entry.text); }

// Only this way in respects the switch of the kind; ShowNotification shows whatever it is given.
void NotificationView::TryShowNotification(engine::LogKind kind, const std::string& shortDescription) {
  const NotificationsViewSettings& settings = InGameEditor::Instance()->notificationSettings.GetSettings(kind);
  if (settings.enabledOnDevice) ShowNotification(shortDescription, settings);
}

void NotificationView::ShowNotification(const std::string& text, const NotificationsViewSettings& settings) {
  GetNotificationText().Show(text, settings);
  DoPushAnimation(settings);
}

NotificationText& NotificationView::GetNotificationText() {
  // Texts are made on demand, one for each of the first ten messages, and stay for reuse.
  if (_texts.size() < kMostTexts) {
    _texts.push_back(engine::SceneObject::Instantiate(*_notificationTextPrefab, _textContainer.Get()));
  }
  // Takes the texts in turn, so the eleventh message gets the first text again, even if that is
  // still rising.
  return *_texts[_shown++ % kMostTexts];
}

void NotificationView::DoPushAnimation(const NotificationsViewSettings& settings) {
  // Leaves a vignette that is already fading as it is.
  if (settings.vignetteOnScreenTime <= 0) return;
  _vignetteTotalTime = _vignetteTime = settings.vignetteOnScreenTime / 1000;
  _vignetteImage->SetColor(settings.color);
  _vignetteCanvasGroup->SetAlpha(1);
}

void NotificationView::OnFrame() {
  // The total is above zero whenever time is left, so the division below has a valid divisor.
  if (_vignetteTime <= 0) return;
  _vignetteTime -= engine::Time().unscaledDelta;
  _vignetteCanvasGroup->SetAlpha(_vignetteTime / _vignetteTotalTime);
}

}  // namespace vantor

#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class CanvasGroup;
class Graphic;
class Label;
enum class LogKind;
struct LogEntry;
}  // namespace engine

namespace vantor {

struct NotificationsViewSettings;

// A message that rises from its place and goes.
class NotificationText : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Show(const std::string& text, const NotificationsViewSettings& settings);
  void OnWake() override;
  void OnFrame() override;

 private:
  void Hide();

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::Label> _textField;
  engine::Vector2 _originalAnchoredPosition;
  float _totalAnimationTime = 0, _animationTime = 0;  // seconds, the second one from now on
};

// Shows over the game what comes to the log, of the kinds that the developer wants to see: a message, and the edges of
// the screen in its colour. It listens to the log by itself.
class NotificationView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void TryShowNotification(engine::LogKind kind, const std::string& shortDescription);
  void ShowNotification(const std::string& text, const NotificationsViewSettings& settings);

  void OnWake() override;
  void OnFrame() override;

 private:
  void OnLogged(const engine::LogEntry& entry);
  NotificationText& GetNotificationText();
  void DoPushAnimation(const NotificationsViewSettings& settings);

  engine::Ref<engine::CanvasGroup> _vignetteCanvasGroup;
  engine::Ref<engine::Graphic> _vignetteImage;
  engine::Ref<engine::RectTransform> _textContainer;
  engine::Ref<NotificationText> _notificationTextPrefab;
  std::vector<engine::Ref<NotificationText>> _texts;  // which take turns, however much is logged
  size_t _shown = 0;                                  // since the start
  float _vignetteTime = 0, _vignetteTotalTime = 0;
};

}  // namespace vantor

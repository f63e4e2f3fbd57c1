/*
 * Describes a message popup by its texts, its buttons and what to call after either answer. The
 * configuration travels with the popup through the queue, and the view reads it on activation for
 * the texts and on closing for the callback.
 */
#pragma once

#include "ui/views/Views.h"

namespace engine {
class Label;
}

namespace vantor {

class ButtonView;

class GenericPopupConfig : public AAssetConfig {
 public:
  using Action = std::function<void()>;
  // Either callback may be left empty; the popup then just closes.
  GenericPopupConfig(std::string title, std::string message, std::string okButtonText, bool closeButton,
                     Action onAccept = {}, Action onCancel = {})
      : Title(std::move(title)),
        Message(std::move(message)),
        OkButtonText(std::move(okButtonText)),
        CloseButton(closeButton),
        OnAccept(std::move(onAccept)),
        OnCancel(std::move(onCancel)) {}

  // An asset address, which needn't match the class name.
  std::string PrefabAddress() const override { return "GenericPopupStackView"; }
  bool IsReusable() const override { return false; }

  const std::string Title, Message, OkButtonText;
  const bool CloseButton;
  const Action OnAccept, OnCancel;  // after the popup has gone
};

// A message with a button, and another one to close it without an answer.
class GenericPopupView : public ZelTweenAnimatedPopupView<GenericPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Takes the cancel path, which PopupCloser reaches from its button.
  void CloseUnanswered() override { CloseAndCall(config->OnCancel); }

 protected:
  engine::Task<bool> Activate() override;

 private:
  void OkClicked() { CloseAndCall(config->OnAccept); }
  void CloseAndCall(const GenericPopupConfig::Action& action);

  engine::Ref<engine::Label> titleText, messageText;
  engine::Ref<ButtonView> okButton, closeButton;
};

}  // namespace vantor

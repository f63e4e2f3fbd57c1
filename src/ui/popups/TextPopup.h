#pragma once

#include <optional>

#include "ui/buttons/GameButtonBuilder.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class Label;
class LinearLayout;
}  // namespace engine

namespace vantor {

class AddressableImage;
class GameButton;
class UIService;

ENGINE_ENUM(ETextPopupResult, TapToClose, LeftButton, RightButton);
ENGINE_ENUM(ETextPopupContentLayout, TextBeforeImage, TextAfterImage);

// A message to the player, with a picture and up to two buttons:
//
//   const auto answer = co_await EnqueueTextPopupAsync(ui, TextPopupBuilder()
//       .Title("Leave?").Message("The mail would be late.")
//       .LeftButton(GameButtonBuilder().Text("Leave")).RightButton(GameButtonBuilder().Text("Stay")));
class TextPopupBuilder {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Without a title, and without a hint, the popup has its own ones.
  const std::optional<std::string>& Title() const noexcept { return _title; }
  TextPopupBuilder& Title(std::optional<std::string> title);
  const std::string& Message() const noexcept { return _message; }
  TextPopupBuilder& Message(std::string message);
  TextPopupBuilder& NoMessage() { return Message({}); }
  const SpriteSource& Sprite() const noexcept { return _sprite; }
  TextPopupBuilder& Sprite(SpriteSource sprite);
  TextPopupBuilder& NoSprite() { return Sprite({}); }
  ETextPopupContentLayout Layout() const noexcept { return _layout; }
  TextPopupBuilder& Layout(ETextPopupContentLayout layout);

  const std::optional<GameButtonBuilder>& LeftButton() const noexcept { return _leftButton; }
  TextPopupBuilder& LeftButton(std::optional<GameButtonBuilder> button);
  TextPopupBuilder& NoLeftButton() { return LeftButton(std::nullopt); }
  const std::optional<GameButtonBuilder>& RightButton() const noexcept { return _rightButton; }
  TextPopupBuilder& RightButton(std::optional<GameButtonBuilder> button);
  TextPopupBuilder& NoRightButton() { return RightButton(std::nullopt); }
  // The only one.
  TextPopupBuilder& Button(GameButtonBuilder button) { return LeftButton(std::move(button)).NoRightButton(); }

  // Whether a touch beside the popup closes it. An empty hint means that it doesn't.
  bool HasTapToClose() const noexcept { return _hasTapToClose; }
  const std::optional<std::string>& TapToCloseHint() const noexcept { return _tapToCloseHint; }
  TextPopupBuilder& TapToClose();
  TextPopupBuilder& TapToClose(std::string customHint);
  TextPopupBuilder& NoTapToClose() { return TapToClose(""); }

 private:
  void DropHiddenButtons();

  std::optional<std::string> _title;
  std::string _message;
  SpriteSource _sprite;
  ETextPopupContentLayout _layout = ETextPopupContentLayout::TextBeforeImage;
  std::optional<GameButtonBuilder> _leftButton, _rightButton;
  bool _hasLeftButton = true, _hasRightButton = true;  // data may also describe buttons that aren't shown
  bool _hasTapToClose = false;
  std::optional<std::string> _tapToCloseHint;
};

// Ends when the popup has gone. However it is closed but by a button, the answer is TapToClose.
engine::Task<ETextPopupResult> EnqueueTextPopupAsync(engine::Ref<UIService> uiService, TextPopupBuilder builder);

// A message that is authored.
class TextPopupConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const TextPopupBuilder& Builder() const noexcept { return _builder; }
  engine::Task<ETextPopupResult> EnqueueTextPopupAsync() const;

 private:
  TextPopupBuilder _builder;
};

struct TextPopupConfig : AAssetConfig {
  explicit TextPopupConfig(TextPopupBuilder builder) : builder(std::move(builder)) {}
  std::string PrefabAddress() const override { return "TextPopup"; }
  bool IsReusable() const override { return false; }

  const TextPopupBuilder builder;
};

class TextPopupView : public GameAnimatedPopupView<TextPopupConfig, ETextPopupResult> {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool HasTapToClose() const override { return config->builder.HasTapToClose(); }

 protected:
  engine::Task<bool> Activate() override;

 private:
  void ShowButton(GameButton& button, const std::optional<GameButtonBuilder>& builder, ETextPopupResult result);

  engine::Ref<engine::Label> _title, _message, _tapToCloseHint;
  engine::Ref<engine::LinearLayout> _contentLayoutGroup;
  engine::Ref<AddressableImage> _image;
  engine::Ref<engine::SceneObject> _buttonsHolder;
  engine::Ref<GameButton> _leftButton, _rightButton;
  engine::Ptr<Style> _defaultButtonStyle;
  std::string _defaultTitle, _defaultTapToCloseHint;
};

}  // namespace vantor

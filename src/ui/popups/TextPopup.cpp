/*
 * Shows a popup described by a builder and tells the caller how it was closed. The builder is put
 * together by chained calls or read from data, travels to the UI service inside a config, and
 * comes back to the view as its config when the popup is activated. The view then fills its parts,
 * hides those with nothing to show, and ties each button to the result it closes with.
 */
#include "ui/popups/TextPopup.h"

#include "core/services/GetService.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/types/Describe.h"
#include "ui/buttons/GameButton.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/Stylizer.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

void TextPopupBuilder::Describe(TypeBuilder& type) {
  type.Class<TextPopupBuilder>()
      .Field("_title", &TextPopupBuilder::_title)
      .Field("_message", &TextPopupBuilder::_message)
      .Field("_sprite", &TextPopupBuilder::_sprite)
      .Field("_layout", &TextPopupBuilder::_layout)
      .Field("_hasLeftButton", &TextPopupBuilder::_hasLeftButton)
      .Field("_leftButton", &TextPopupBuilder::_leftButton)
      .Field("_hasRightButton", &TextPopupBuilder::_hasRightButton)
      .Field("_rightButton", &TextPopupBuilder::_rightButton)
      .Field("_hasTapToClose", &TextPopupBuilder::_hasTapToClose)
      .Field("_tapToCloseHint", &TextPopupBuilder::_tapToCloseHint)
      .AfterRead(&TextPopupBuilder::DropHiddenButtons);
}

// Data has a flag beside each button. Dropping those whose flag is off means that the view needs
// to ask only whether there is a button.
void TextPopupBuilder::DropHiddenButtons() {
  if (!_hasLeftButton) NoLeftButton();
  if (!_hasRightButton) NoRightButton();
}

// Without a value the view shows its default title. An empty string is a value, so it is shown as
// it is.
TextPopupBuilder& TextPopupBuilder::Title(std::optional<std::string> title) {
  _title = std::move(title);
  return *this;
}
TextPopupBuilder& TextPopupBuilder::Message(std::string message) {
  _message = std::move(message);
  return *this;
}
TextPopupBuilder& TextPopupBuilder::Sprite(SpriteSource sprite) {
  _sprite = std::move(sprite);
  return *this;
}
TextPopupBuilder& TextPopupBuilder::Layout(ETextPopupContentLayout layout) {
  _layout = layout;
  return *this;
}
TextPopupBuilder& TextPopupBuilder::LeftButton(std::optional<GameButtonBuilder> button) {
  _leftButton = std::move(button);
  return *this;
}
TextPopupBuilder& TextPopupBuilder::RightButton(std::optional<GameButtonBuilder> button) {
  _rightButton = std::move(button);
  return *this;
}
TextPopupBuilder& TextPopupBuilder::TapToClose() {
  _hasTapToClose = true;
  return *this;
}
// An empty hint turns closing by tap off again, even after TapToClose(). The form without a hint
// leaves an earlier hint in place.
TextPopupBuilder& TextPopupBuilder::TapToClose(std::string customHint) {
  _hasTapToClose = !customHint.empty();
  _tapToCloseHint = std::move(customHint);
  return *this;
}

// The builder is taken by value and moved into the config, so the caller may change or reuse its
// own afterwards.
Task<ETextPopupResult> EnqueueTextPopupAsync(Ref<UIService> uiService, TextPopupBuilder builder) {
  return uiService->PromptPopupAsync<TextPopupView>(New<TextPopupConfig>(std::move(builder)));
}

void TextPopupConfigSO::Describe(TypeBuilder& type) {
  type.Class<TextPopupConfigSO>().Base<DataAsset>().Field("_builder", &TextPopupConfigSO::_builder);
}

Task<ETextPopupResult> TextPopupConfigSO::EnqueueTextPopupAsync() const {
  // The namespace is needed, as the bare name would find this method, which takes no arguments.
  // The builder is copied, so the asset can open its popup many times.
  return vantor::EnqueueTextPopupAsync(GetService<UIService>(), _builder);
}

// --- the view ---

void TextPopupView::Describe(TypeBuilder& type) {
  type.Class<TextPopupView>()
      .Base<IPopup>()
      .Field("_title", &TextPopupView::_title)
      .Field("_message", &TextPopupView::_message)
      .Field("_contentLayoutGroup", &TextPopupView::_contentLayoutGroup)
      .Field("_image", &TextPopupView::_image)
      .Field("_buttonsHolder", &TextPopupView::_buttonsHolder)
      .Field("_leftButton", &TextPopupView::_leftButton)
      .Field("_rightButton", &TextPopupView::_rightButton)
      .Field("_tapToCloseHint", &TextPopupView::_tapToCloseHint)
      .Field("_defaultButtonStyle", &TextPopupView::_defaultButtonStyle)
      .Field("_defaultTitle", &TextPopupView::_defaultTitle)
      .Field("_defaultTapToCloseHint", &TextPopupView::_defaultTapToCloseHint);
}

Task<bool> TextPopupView::Activate() {
  // The base class goes first, before the parts are filled from the config.
  co_await APopupView::Activate();
  const TextPopupBuilder& builder = config->builder;
  const bool hasMessage = !builder.Message().empty(), hasImage = builder.Sprite().IsValid();
  _title->SetText(builder.Title().value_or(_defaultTitle));
  _message->SetText(builder.Message());
  _message->Owner().SetActive(hasMessage);
  _image->SetSprite(builder.Sprite());
  _image->Owner().SetActive(hasImage);
  _contentLayoutGroup->SetReversed(builder.Layout() == ETextPopupContentLayout::TextAfterImage);
  // With neither message nor image the whole group is switched off, not just its two parts.
  _contentLayoutGroup->Owner().SetActive(hasMessage || hasImage);
  ShowButton(*_leftButton, builder.LeftButton(), ETextPopupResult::LeftButton);
  ShowButton(*_rightButton, builder.RightButton(), ETextPopupResult::RightButton);
  // The holder goes only when both buttons are missing; with one, ShowButton has hidden the other.
  _buttonsHolder->SetActive(builder.LeftButton() || builder.RightButton());
  _tapToCloseHint->SetText(builder.TapToCloseHint().value_or(_defaultTapToCloseHint));
  co_return true;
}

void TextPopupView::ShowButton(GameButton& button, const std::optional<GameButtonBuilder>& builder,
                               ETextPopupResult result) {
  // Set in both directions, so a button that was hidden before appears again when there is a
  // builder for it.
  button.Owner().SetActive(builder.has_value());
  if (!builder) return;
  button.ApplyBuilder(*builder);
  // The default is for builders that name no style, and it comes after the builder has been
  // applied.
  if (!builder->HasStyles()) button.Stylizer()->ApplyStyle(_defaultButtonStyle);
  // The result is captured by value because the click comes after this method has returned.
  Listen(button.OnClick, [this, result] { Close(result); });
}

}  // namespace vantor

/*
 * Fills the rating popup with the texts of its config and turns each button into an answer.
 * Activate first lets the base class do its part, then sets title and message and hands the three
 * buttons to ShowButton. A click closes the popup with the answer of that button, which is what
 * the caller of the popup waits for.
 */
#include "meta/prompts/RateUsPopup.h"

#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

void RateUsPopup::Describe(engine::TypeBuilder& type) {
  type.Class<RateUsPopup>()
      .Base<IPopup>()
      .Field("_title", &RateUsPopup::_title)
      .Option("Required")
      .Field("_message", &RateUsPopup::_message)
      .Option("Required")
      .Field("_rate", &RateUsPopup::_rate)
      .Option("Required")
      .Field("_remind", &RateUsPopup::_remind)
      .Option("Required")
      .Field("_declined", &RateUsPopup::_declined)
      .Option("Required");
}

engine::Task<bool> RateUsPopup::Activate() {
  co_await GameAnimatedPopupView::Activate();
  const AndroidPopUpOptions& options = config->options;
  _title->SetText(options.title);
  _message->SetText(options.message);
  ShowButton(*_rate, options.rate, MESSAGE_STATE::RATED);
  ShowButton(*_remind, options.remind, MESSAGE_STATE::REMIND);
  ShowButton(*_declined, options.declined, MESSAGE_STATE::DECLINED);
  co_return true;
}

void RateUsPopup::ShowButton(GameButton& button, const std::string& text, MESSAGE_STATE answer) {
  button.SetText(text);
  // The answer is captured by value, because the click comes long after ShowButton has returned.
  Listen(button.OnClick, [this, answer] { Close(answer); });
}

}  // namespace vantor

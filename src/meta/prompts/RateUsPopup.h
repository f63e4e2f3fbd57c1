/*
 * Declares the rating popup and the config that carries its texts. The popup's result is a
 * MESSAGE_STATE, and each way to close it gives one.
 */
#pragma once

#include "meta/prompts/RatingPopUpService.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class Label;
}

namespace vantor {

class GameButton;

struct RateUsPopupConfig : AAssetConfig {
  explicit RateUsPopupConfig(AndroidPopUpOptions options) : options(std::move(options)) {}
  std::string PrefabAddress() const override { return "RateUsPopup"; }
  bool IsReusable() const override { return false; }

  // Fixed once the config is made, so Activate can read the texts by reference.
  const AndroidPopUpOptions options;
};

class RateUsPopup : public GameAnimatedPopupView<RateUsPopupConfig, MESSAGE_STATE> {
 public:
  static void Describe(engine::TypeBuilder& type);
  // CLOSED rather than DECLINED: RatingPopUpService remembers a refusal for good, but asks again
  // in a later session after this.
  void CloseUnanswered() override { Close(MESSAGE_STATE::CLOSED); }

 protected:
  engine::Task<bool> Activate() override;

 private:
  void ShowButton(GameButton& button, const std::string& text, MESSAGE_STATE answer);

  engine::Ref<engine::Label> _title, _message;
  engine::Ref<GameButton> _rate, _remind, _declined;
};

}  // namespace vantor

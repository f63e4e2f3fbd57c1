#pragma once

#include "engine/scene/Component.h"
#include "shop/purchases/TestStore.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class ButtonView;
class GameButton;

// The sheet on which players pay, and which tells them that they don't. It is no popup: those wait for one another, and
// one of them may have asked for the purchase.
class TestStoreSheet : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<PaymentAnswer> Ask(const TestStoreSettings& store, std::string_view productId, bool canDecline);
  void OnDestroy() override { _answer.TrySetResult(PaymentAnswer::Cancel); }  // whoever waits for it goes on

 private:
  engine::Ref<engine::Label> _name, _price;
  engine::Ref<AddressableImage> _picture;
  engine::Ref<GameButton> _buy;
  engine::Ref<ButtonView> _cancel, _decline;
  engine::TaskCompletionSource<PaymentAnswer> _answer;
};

}  // namespace vantor

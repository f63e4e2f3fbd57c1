#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class ButtonView;
class GameButton;
class TestStoreSettings;

// The sheet on which players pay, and which tells them that they don't. It is no popup: those wait for one another, and
// one of them may have asked for the purchase.
class TestStoreSheet : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Whether they buy it.
  engine::Task<bool> Ask(const TestStoreSettings& store, std::string_view productId);
  void OnDestroy() override { _answer.TrySetResult(false); }  // whoever waits for it goes on

 private:
  engine::Ref<engine::Label> _name, _price;
  engine::Ref<AddressableImage> _picture;
  engine::Ref<GameButton> _buy;
  engine::Ref<ButtonView> _cancel;
  engine::TaskCompletionSource<bool> _answer;
};

}  // namespace vantor

#include "shop/purchases/TestStoreSheet.h"

#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "shop/purchases/TestStore.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

void TestStoreSheet::Describe(engine::TypeBuilder& type) {
  type.Class<TestStoreSheet>("vantor.TestStoreSheet")
      .Base<Component>()
      .Field("_name", &TestStoreSheet::_name)
      .Option("Required")
      .Field("_price", &TestStoreSheet::_price)
      .Option("Required")
      .Field("_picture", &TestStoreSheet::_picture)
      .Option("Required")
      .Field("_buy", &TestStoreSheet::_buy)
      .Option("Required")
      .Field("_cancel", &TestStoreSheet::_cancel)
      .Option("Required");
}

engine::Task<bool> TestStoreSheet::Ask(const TestStoreSettings& store, std::string_view productId) {
  const TestStoreSettings::Product& product = *store.Find(productId);
  const std::string price = store.FindPrice(productId)->localizedPriceString;
  _name->SetText(product.name);
  _price->SetText(price);
  _picture->SetSprite(product.picture);
  _buy->SetText("Buy for " + price);
  _buy->OnClick.Add([answer = _answer] { answer.TrySetResult(true); });
  _cancel->OnClick.Add([answer = _answer] { answer.TrySetResult(false); });
  return _answer.GetTask();
}

}  // namespace vantor

/*
 * Fills the test store's payment sheet for one product and turns the player's click into a task
 * result. Ask writes the product's texts and picture, then wires three buttons to one completion
 * source, whose task the caller awaits. Destroying the sheet completes the same source with
 * Cancel.
 */
#include "shop/purchases/TestStoreSheet.h"

#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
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
      .Option("Required")
      .Field("_decline", &TestStoreSheet::_decline)
      .Option("Required");
}

engine::Task<PaymentAnswer> TestStoreSheet::Ask(const TestStoreSettings& store, std::string_view productId,
                                                bool canDecline) {
  // The product has to be listed and sold in this region, since both lookups are dereferenced
  // straight away.
  const TestStoreSettings::Product& product = *store.Find(productId);
  const std::string price = store.FindPrice(productId)->localizedPriceString;
  _name->SetText(product.name);
  _price->SetText(price);
  _picture->SetSprite(product.picture);
  _buy->SetText("Buy for " + price);
  // The first answer wins: after Buy, neither a second click nor the Cancel from OnDestroy changes
  // the result.
  _buy->OnClick.Add([answer = _answer] { answer.TrySetResult(PaymentAnswer::Buy); });
  _cancel->OnClick.Add([answer = _answer] { answer.TrySetResult(PaymentAnswer::Cancel); });
  _decline->OnClick.Add([answer = _answer] { answer.TrySetResult(PaymentAnswer::Decline); });
  _decline->Owner().SetActive(canDecline);
  return _answer.GetTask();
}

}  // namespace vantor

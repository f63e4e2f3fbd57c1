// What players see of store products: prices in their money and the sheet on which they pay, saved as prices_*.png
// where the tests run.
#include <gtest/gtest.h>

#include "core/services/ServicesManagerEvents.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/Label.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Region.h"
#include "engine/system/Testing.h"
#include "shop/purchases/AIAPPurchaseButton.h"
#include "shop/purchases/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Serves purchases from a fresh folder and opens a page of prices. Start has to come first in each
// test, because the other methods need the page it creates.
struct PricesTest : testing::Test {
  void Start(const std::string& currency, char decimalPoint) {
    // The region is set before anything is served, because the test store picks the currency of
    // its prices when it opens.
    Region::Current().currency = currency;
    Region::Current().decimalPoint = decimalPoint;
    iap = ServePurchases(test, folder);
    page = Content::Current().Load<Template>("showcase/Prices")->Instantiate(&test.canvas->Transform());
    test.Frames();
    // The page is there before the services are, and shows a placeholder until they report that
    // they are initialised.
    EXPECT_EQ(Text("stamps_small/Price"), "...");
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    test.Frames(5);
  }
  std::string Text(std::string_view path) const { return page->Transform().Find(path)->Get<Label>()->Text(); }
  void Tap(std::string_view element) {
    const auto point = ScreenReader::Current().findElement(element);
    // A failed ASSERT leaves only this method, and the calling test goes on.
    ASSERT_TRUE(point) << element;
    test.Tap(*point);
  }
  void TakePicture(const std::string& name) {
    SavePng(testing::TempDir() + "prices_" + name + ".png", test.Await(Rendering::Current().TakePicture()));
  }

  // Members are destroyed in reverse order, so the app in test is gone before its folder.
  const TestFolder folder;
  TestButtons test;
  Ref<IAPService> iap;
  Ref<SceneObject> page;
};

// One currency and the texts expected for it. The text in both keeps its decimal point even where
// decimalPoint is a comma, as in 5.98 EUR.
struct LocalPrice {
  const char* currency;
  char decimalPoint;
  const char *onButton, *onLabel, *dear, *both;
};
struct LocalPricesTest : PricesTest, testing::WithParamInterface<LocalPrice> {};

// Buttons use the store's own price text, while labels show two decimals and the currency code:
// 150 yen is ¥150 on the button and 150.00 JPY on the label.
TEST_P(LocalPricesTest, StandOnButtonsAndLabels) {
  const auto& [currency, decimalPoint, onButton, onLabel, dear, both] = GetParam();
  Start(currency, decimalPoint);
  EXPECT_EQ(Text("stamps_small/Buy/Price"), onButton);
  EXPECT_EQ(Text("stamps_small/Price"), onLabel);
  EXPECT_EQ(Text("stamps_large/Buy/Price"), dear);
  EXPECT_EQ(Text("All"), both);
  if (decimalPoint == ',') TakePicture(currency);
}
// The last argument names each case after its currency, which works because no currency occurs
// twice.
INSTANTIATE_TEST_SUITE_P(, LocalPricesTest,
                         testing::Values(LocalPrice{"USD", '.', "$0.99", "0.99 USD", "$9.99", "5.98 USD"},
                                         LocalPrice{"EUR", ',', "0,99 €", "0,99 EUR", "9,99 €", "5.98 EUR"},
                                         LocalPrice{"GBP", '.', "£0.99", "0.99 GBP", "£8.99", "5.48 GBP"},
                                         LocalPrice{"JPY", '.', "¥150", "150.00 JPY", "¥1500", "900 JPY"},
                                         LocalPrice{"BRL", ',', "R$ 4,90", "4,90 BRL", "R$ 49,90", "29.8 BRL"}),
                         [](const auto& info) { return std::string(info.param.currency); });

TEST_F(PricesTest, PlayersPayOnASheetThatTellsThatNoMoneyMoves) {
  Start("EUR", ',');
  int bought = 0, failed = 0;
  const auto button = page->Transform().Find("starter_pack/Buy")->Get<TMPIAPButton>();
  button->OnPurchaseSuccess.Add([&] { ++bought; });
  button->OnPurchaseFailure.Add([&] { ++failed; });
  // Only the named fields of the shared config change. DeveloperUser makes the sheet offer
  // Decline, and the delay holds back the delivery after paying, so both must be set before the
  // first tap.
  engine::FromJsonOver(R"({"editorTester": {"fakeStoreUIMode": "DeveloperUser", "purchaseDelayedTime": 2}})",
                       *IAPConfig::Instance());
  // The first two answers each end in a failure, the third pays. Its path is written in full
  // because the page has elements called Buy as well.
  for (const char* answer : {"Cancel", "Decline", "TestStoreSheet/Sheet/Buy"}) {
    Tap("starter_pack/Buy");
    test.Frames(10);
    for (const char* text : {"New Crew Hamper", "Buy for 2,99 €", "Test store: no money moves", "Cancel"}) {
      EXPECT_TRUE(ScreenReader::Current().showsText(text)) << text;
    }
    TakePicture("sheet");
    EXPECT_FALSE(ScreenReader::Current().findElement("stamps_small/Buy"));  // the sheet lies over everything
    Tap(answer);
    test.Frames(5);
    EXPECT_FALSE(ScreenReader::Current().showsText("Test store"));
  }
  EXPECT_EQ(failed, 2);
  EXPECT_EQ(bought, 0) << "the store takes its time";
  test.Seconds(2);
  EXPECT_EQ(bought, 1);
  // Nothing here marks the purchase as collected, so it still counts as pending.
  EXPECT_EQ(iap->GetPendingPurchases().size(), 1u);
}

}  // namespace
}  // namespace vantor

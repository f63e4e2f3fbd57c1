/*
 * Plays the shop's prompts through the prompt service, with real taps on what the screen reader
 * finds. The settings document sets up one placement with a mandatory set for recovery and an
 * optional one for offers. The tests show that an offer's popup comes up, that paid goods go
 * before it, and that a payment nobody can deliver doesn't hold it back.
 */
#include "shop/prompts/ShopPrompts.h"

#include <gtest/gtest.h>

#include "engine/input/ScreenReader.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "meta/prompts/EngagementPromptService.h"
#include "progress/missions/Testing.h"
#include "shop/offers/Testing.h"

namespace vantor {
namespace {

// Two offers with a popup, behind others that can't be offered.
constexpr const char* kDocument = R"({
  "iap_manager": {"products": [{"_id": "stamps_small", "_type": 0}, {"_id": "stamps_medium", "_type": 0}]},
  "requirements": {"requirements": [{"requirementId": "never", "requirementType": "static", "value": 0}]},
  "view_templates": {"views": [
    {"id": "price", "type": "MARKET_OFFER_PRICE", "prefabAddress": "shop/CountedPrice"},
    {"id": "first", "type": "MARKET_OFFER_PURCHASE_POPUP", "prefabAddress": "shop/OfferPopup", "title": "First"},
    {"id": "second", "type": "MARKET_OFFER_PURCHASE_POPUP", "prefabAddress": "shop/OfferPopup", "title": "Second"}]},
  "market": {
    "sections": [{"id": "all"}], "subSections": [{"id": "shelf", "sectionId": "all"}],
    "offers": [
      {"id": "hidden", "subSectionId": "shelf", "ignoreSchedule": true, "displayRequirementId": "never", "viewPurchasePopupId": "first"},
      {"id": "plain", "subSectionId": "shelf", "ignoreSchedule": true},
      {"id": "broken", "subSectionId": "shelf", "ignoreSchedule": true, "viewPurchasePopupId": "gone"},
      {"id": "a", "subSectionId": "shelf", "ignoreSchedule": true, "viewPurchasePopupId": "first"},
      {"id": "b", "subSectionId": "shelf", "ignoreSchedule": true, "viewPurchasePopupId": "second"}],
    "offerContent": [
      {"offerId": "hidden", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "plain", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "broken", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "a", "item": {"resourceId": "parts_crate", "quantity": 1}},
      {"offerId": "b", "item": {"resourceId": "stamps_small", "quantity": 1}}],
    "offerPrices": [
      {"offerId": "hidden"}, {"offerId": "plain"}, {"offerId": "broken"},
      {"priceId": "free", "offerId": "a", "viewId": "price", "currency": {"resourceId": "parts_crate", "quantity": 1}},
      {"priceId": "store", "offerId": "b", "paymentType": "IAP", "iapProductId": "stamps_small", "viewId": "price"}]},
  "prompt": {
    "placements": [{"id": "station", "promptsCap": 1, "mandatoryPromptersSetId": "recovery", "optionalPromptersSetId": "offers"}],
    "prompterSets": [
      {"id": "recovery", "prompters": [{"id": "market_recovery", "stopAfter": true}]},
      {"id": "offers", "prompters": [{"id": "market_incentive", "stopAfter": true, "weight": 1}]}]}
})";

struct ShopPromptsTest : testing::Test {
  // Members are built before this body runs, so the game has already begun when the screen gets
  // its size.
  ShopPromptsTest() { engine::Device::Current().screen.SetSize(1080, 1920); }
  void Tap(std::string_view element) {
    const auto point = engine::ScreenReader::Current().findElement(element);
    // A failed assertion leaves only Tap, and the test that called it goes on.
    ASSERT_TRUE(point) << element;
    engine::Input::Current().PressPointer(0, *point);
    // Frames run between press and release, so that the game sees the pointer down before it goes
    // up.
    game.test.Frames();
    engine::Input::Current().ReleasePointer(0, *point);
    game.test.Seconds(1);
  }
  static bool Shows(std::string_view text) { return engine::ScreenReader::Current().showsText(text); }

  // The order of these members matters: the game is built with the folder, and the prompt service
  // is served in the game's app. They go away in reverse, so the folder outlives the game.
  const engine::TestFolder folder;
  ShopGame game{folder, kDocument};
  engine::Ref<EngagementPromptService> prompts = Serve<EngagementPromptService>(game.test);
};

TEST_F(ShopPromptsTest, OfferTheFirstThingWithAPopupUntilItIsClosedOrBought) {
  // The same offer comes up in both rounds, because closing its popup doesn't use it up. The
  // second button joins the prefab of the view "price" with the price id "free".
  for (const char* button : {"Close", "CountedPrice_free"}) {
    // Not awaited yet, as it ends only after the popup is gone.
    const engine::Task<> placement = prompts->ShowPrompts("station");
    game.test.Seconds(1);
    // The offers before "a" drop out one by one: "hidden" by its requirement, "plain" for want of
    // a popup id, and "broken" because no view is called "gone".
    EXPECT_TRUE(Shows("First"));
    game.test.Await(prompts->ShowPrompts("station"));
    EXPECT_EQ(GetService<UIService>()->GetPopupCount(), 1) << "it is there already";
    Tap(button);
    game.test.Await(placement);
    EXPECT_EQ(GetService<UIService>()->GetPopupCount(), 0);
  }
  EXPECT_EQ(game.Count("parts_crate"), 1);
  // Shows that "broken" was tried and passed over, and didn't end the search.
  EXPECT_TRUE(game.test.Logged("Couldn't find offer popup view with id gone"));
}

TEST_F(ShopPromptsTest, HandOutWhatWasPaidEarlierInPlaceOfAnOffer) {
  // Pays through the purchase service directly and not through the market, so the goods of "b" are
  // paid for but still to be handed out.
  game.test.Await(game.iap->PurchaseProduct(game.iap->InitiatePurchase("stamps_small", TransactionContext("b", "b"))));
  game.test.Await(prompts->ShowPrompts("station"));
  EXPECT_EQ(game.Count("stamps_small"), 1);
  EXPECT_EQ(game.TakeShown(), "gems=100;");
  // The cap of one prompt and the stopAfter of the recovery set leave no room for an offer in this
  // placement.
  EXPECT_FALSE(Shows("First"));
  EXPECT_FALSE(game.market->HasPendingPurchasesToCollect());
}

TEST_F(ShopPromptsTest, OfferSomethingAlsoWhileAPaymentWaitsForWhatNobodySells) {
  // The payment names an offer that the document doesn't have, so the recovery prompt has nothing
  // to hand out and must let the offers have their turn.
  game.test.Await(
      game.iap->PurchaseProduct(game.iap->InitiatePurchase("stamps_medium", TransactionContext("gone", "gone"))));
  // Kept unawaited, because nobody closes the popup in this test.
  const engine::Task<> placement = prompts->ShowPrompts("station");
  game.test.Seconds(1);
  EXPECT_TRUE(Shows("First"));
}

}  // namespace
}  // namespace vantor

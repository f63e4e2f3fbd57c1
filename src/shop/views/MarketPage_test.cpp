// The shop as players see and touch it, with offers for every case.
#include "shop/views/MarketPage.h"

#include <gtest/gtest.h>

#include "engine/content/TemplateReader.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/EventSystem.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "entities/simulation/SimulationService.h"
#include "framework/analytics/AnalyticsObject.h"
#include "progress/missions/Testing.h"
#include "shop/offers/Testing.h"
#include "shop/views/MarketOfferWidgetView.h"
#include "shop/views/PriceDisplayers.h"
#include "shop/views/ShopPageView.h"
#include "ui/buttons/GameButton.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "world/scenery/RenderingService.h"

namespace vantor {
namespace {

using namespace engine;

// One offer for each case. The crate has a discount and an info popup, the gift is free, the
// hamper is paid in the store, has a popup and a widget, and goes once the player has it. The key
// is sold once a week, and the film costs an ad, with an hour between two ads. The secret names no
// card, and the newcomer waits until the requirement \"late\" is met, on a shelf that stays
// locked.
constexpr const char* kDocument = R"({
  "iap_manager": {"products": [{"_id": "starter_pack", "_type": 1}, {"_id": "stamps_small", "_type": 0}]},
  "ads": {"global": {"disableAdsForLowTierDevices": true},
          "formats": [{"adType": "rewarded", "isEnabled": true, "fallbackPlacementId": "shop"}],
          "placements": [{"placementId": "shop", "requirementId": "rested", "freeSkipRequirementId": "spared"}]},
  "resources_catalogue": {"resources": [{"resourceId": "currency.gems", "viewId": "gems"}]},
  "periodic_resources": {"resources": [
    {"resourceId": "weekly_silver_key", "frequency": {"unit": "WEEKS", "quantity": 1}, "isUtc": true}]},
  "requirements": {"requirements": [
    {"requirementId": "keyLeft", "requirementType": "periodic_resource", "key": "weekly_silver_key", "comparator": "<", "value": 1},
    {"requirementId": "hamperLeft", "requirementType": "inventory", "key": "stamps_small", "comparator": "<", "value": 1},
    {"requirementId": "late", "requirementType": "static", "value": 0},
    {"requirementId": "spared", "requirementType": "static", "value": 0},
    {"requirementId": "rested", "requirementType": "calendar_time_since_last_ad", "comparator": ">=", "duration": {"unit": "hours", "quantity": 1}},
    {"requirementId": "never", "requirementType": "static", "value": 0}]},
  "view_templates": {"views": [
    {"id": "gems", "type": "RESOURCE", "spriteAddress": "icons/Gems"},
    {"id": "section", "type": "MARKET_SECTION", "prefabAddress": "shop/Section", "title": "Goods"},
    {"id": "shelf", "type": "MARKET_SUB_SECTION", "prefabAddress": "shop/Shelf"},
    {"id": "price", "type": "MARKET_OFFER_PRICE", "prefabAddress": "shop/CountedPrice"},
    {"id": "card", "type": "MARKET_OFFER_PURCHASE_CARD", "prefabAddress": "shop/Card", "title": "Thing"},
    {"id": "info", "type": "MARKET_OFFER_INFO_POPUP", "prefabAddress": "shop/CommonChances"},
    {"id": "widget", "type": "MARKET_OFFER_WIDGET", "prefabAddress": "shop/Widget", "title": "Hamper"},
    {"id": "popup", "type": "MARKET_OFFER_PURCHASE_POPUP", "prefabAddress": "shop/OfferPopup", "title": "Hamper", "subViews": [null]}]},
  "market": {
    "sections": [{"id": "goods", "viewId": "section"}, {"id": "other", "viewId": "section"}],
    "subSections": [{"id": "first", "sectionId": "goods", "viewId": "shelf"},
                    {"id": "second", "sectionId": "other", "viewId": "shelf", "purchaseRequirementId": "never"}],
    "offers": [
      {"id": "crate", "subSectionId": "first", "ignoreSchedule": true, "viewPurchaseCardId": "card", "viewInfoPopupId": "info"},
      {"id": "gift", "subSectionId": "first", "ignoreSchedule": true, "viewPurchaseCardId": "card"},
      {"id": "hamper", "subSectionId": "first", "displayRequirementId": "hamperLeft", "ignoreSchedule": true, "viewPurchaseCardId": "card",
       "viewPurchasePopupId": "popup", "viewWidgetId": "widget"},
      {"id": "key", "subSectionId": "first", "ignoreSchedule": true, "viewPurchaseCardId": "card"},
      {"id": "film", "subSectionId": "first", "ignoreSchedule": true, "viewPurchaseCardId": "card"},
      {"id": "secret", "subSectionId": "first", "ignoreSchedule": true},
      {"id": "newcomer", "subSectionId": "second", "ignoreSchedule": true, "displayRequirementId": "late", "viewPurchaseCardId": "card"}],
    "offerContent": [
      {"offerId": "key", "item": {"resourceId": "weekly_silver_key", "quantity": 1}},
      {"offerId": "crate", "item": {"resourceId": "parts_crate", "quantity": 1}},
      {"offerId": "gift", "item": {"resourceId": "free_parts", "quantity": 1}},
      {"offerId": "hamper", "item": {"resourceId": "stamps_small", "quantity": 1}},
      {"offerId": "film", "item": {"resourceId": "ad_parts", "quantity": 1}},
      {"offerId": "secret", "item": {"resourceId": "parts_crate", "quantity": 1}},
      {"offerId": "newcomer", "item": {"resourceId": "parts_crate", "quantity": 1}}],
    "offerPrices": [
      {"priceId": "keyGems", "offerId": "key", "paymentType": "CURRENCY", "viewId": "price",
       "purchaseRequirementId": "keyLeft", "currency": {"resourceId": "currency.gems", "quantity": 1}},
      {"priceId": "crateGems", "offerId": "crate", "paymentType": "CURRENCY", "viewId": "price", "discount": 20,
       "currency": {"resourceId": "currency.gems", "quantity": 100}},
      {"priceId": "giftFree", "offerId": "gift", "viewId": "price", "currency": {"resourceId": "free_parts", "quantity": 2}},
      {"priceId": "hamperStore", "offerId": "hamper", "paymentType": "IAP", "iapProductId": "stamps_small",
       "viewId": "price", "currency": {"resourceId": "currency.gems", "quantity": 0}},
      {"priceId": "filmAd", "offerId": "film", "paymentType": "REWARDED", "viewId": "price", "currency": {"resourceId": "ad_parts", "quantity": 9}},
      {"priceId": "secretFree", "offerId": "secret", "viewId": "price"},
      {"priceId": "newcomerGems", "offerId": "newcomer", "paymentType": "CURRENCY", "viewId": "price",
       "purchaseRequirementId": "never", "currency": {"resourceId": "currency.gems", "quantity": 1}}]
  }
})";

// Runs a whole game on the document above with a store that follows a script. The members are made
// in the order in which they are declared: the game needs the folder and the store, and the UI
// service can be fetched only when the game is there.
struct MarketPageTest : testing::Test {
  // Sets the store up before the game gets it, so the game never meets it in the other state.
  static Ptr<ScriptedStore> MakeStore(bool isReachable) {
    auto store = New<ScriptedStore>();
    store->isReachable = isReachable;
    return store;
  }
  explicit MarketPageTest(bool isStoreReachable = true)
      : store(MakeStore(isStoreReachable)), game(folder, kDocument, store) {
    Device::Current().screen.SetSize(1080, 1920);
    Rendering::Current().SetDrawsForFeatures(false);
    Serve<SimulationService>(game.test);
    Serve<RenderingService>(game.test);
    // One less than the 100 that the crate costs, so that a single gem decides whether it can be
    // bought.
    game.inventory->SetQuantity("currency.gems", 99);
    // Counts the events by key from here on; TakeCount reads them.
    game.analytics->OnEvent.Add([this](const Ptr<UserEvent>& event) { ++events[event->Key()]; });
    // What was logged while the game was set up doesn't count in the destructor's check.
    game.test.log.clear();
  }
  ~MarketPageTest() override {
    // Whatever is logged beyond plain messages fails the test at its end. A test that expects a
    // warning or an error has to clear the log itself.
    for (const LogEntry& entry : game.test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
  }
  void Open() {
    page = game.test.Await(ui->SetPageAsync(New<MarketPageConfig>()));
    // Gives the page a second to settle, so that elements are found where they stay.
    game.test.Seconds(1);
  }
  static bool Shows(std::string_view text) { return ScreenReader::Current().showsText(text); }
  static bool Has(std::string_view element) { return ScreenReader::Current().findElement(element).has_value(); }
  void Tap(std::string_view element) {
    const std::optional<Vector2> point = ScreenReader::Current().findElement(element);
    // Ends only Tap and not the test that called it, which goes on with the failure noted.
    ASSERT_TRUE(point) << element;
    Touch(*point);
    game.test.Seconds(1);
  }
  // Takes a point and not a name, so a test can touch where something was a moment ago. Press and
  // release fall on different frames, as with a real finger.
  void Touch(Vector2 point) {
    Input::Current().PressPointer(0, point);
    game.test.Frames();
    Input::Current().ReleasePointer(0, point);
    game.test.Frames();
  }
  // Sets the count back to zero, so each call tells what came since the last one. An event that
  // never came gives 0.
  int TakeCount(const char* event) { return std::exchange(events[event], 0); }

  const TestFolder folder;
  const Ptr<ScriptedStore> store;
  ShopGame game;
  Ref<UIService> ui = GetService<UIService>();
  Ref<AUIView> page;
  std::map<std::string, int> events;
};

// Goes from one gem too few to just enough, then takes the free gift until there is none left.
TEST_F(MarketPageTest, PricesFollowWhatThePlayerHas) {
  Open();
  // The crate, gift, hamper, key and film. The secret has no card and the newcomer isn't on show
  // yet.
  EXPECT_EQ(TakeCount("offer_impression"), 5);
  EXPECT_TRUE(Shows("-20%"));
  // 100 gems are what is left after 20% off, and 100 / 0.8 = 125.
  EXPECT_TRUE(Shows("125")) << "what it costs without the discount";
  // With 99 gems the tap buys nothing and isn't even counted as a click.
  Tap("CountedPrice_crateGems");
  EXPECT_EQ(game.Count("parts_crate"), 0);
  EXPECT_EQ(TakeCount("offer_click"), 0);
  // 99 + 1 = 100, which pays for the crate and leaves 0.
  game.inventory->AddQuantity("currency.gems", 1);
  Tap("CountedPrice_crateGems");
  EXPECT_EQ(game.Count("parts_crate"), 1);
  EXPECT_EQ(game.Count("currency.gems"), 0);
  EXPECT_GT(TakeCount("offer_impression"), 0);

  // As often as it may be taken, and then no more.
  Tap("CountedPrice_giftFree");
  Tap("CountedPrice_giftFree");
  EXPECT_FALSE(Has("CountedPrice_giftFree"));
  EXPECT_TRUE(Shows("On board"));
  EXPECT_EQ(game.Count("free_parts"), 2);
}

// Walks through the states of an ad's price: ready, resting after an ad, ready an hour later, and
// free of ads.
TEST_F(MarketPageTest, AnAdThatWouldBeRefusedIsNotOffered) {
  Open();
  // Drops older clicks first, so the result is what this one tap caused. The ad gets 5 seconds
  // before it is closed, and when none came there is nothing to close.
  const auto watch = [this] {
    TakeCount("offer_click");
    Tap("CountedPrice_filmAd");
    game.test.Seconds(5);
    if (Has("CloseAd")) Tap("CloseAd");
    return TakeCount("offer_click");
  };
  EXPECT_EQ(watch(), 1);
  EXPECT_EQ(game.Count("ad_parts"), 1);
  EXPECT_EQ(watch(), 0) << "it shakes its head";
  // The placement asks for at least one hour since the last ad, so exactly one is enough.
  game.Pass(std::chrono::hours(1));
  EXPECT_EQ(watch(), 1);
  EXPECT_EQ(game.Count("ad_parts"), 2);
  // Meets the placement's requirement for a free skip, which counts although the hour since the
  // last ad hasn't passed.
  game.requirements->InjectRequirement(StaticRequirementDto("spared", 1));
  EXPECT_EQ(watch(), 1) << "who needs no ad doesn't wait for the next one";
  EXPECT_EQ(game.Count("ad_parts"), 3);
}

TEST_F(MarketPageTest, DevicesThatAreTooSmallForAdsShowNone) {
  // The game has already started its ads with the usual memory, so the service is reset and both
  // are initialized again after the change.
  Device::Current().memory = 1000;
  const Ref<AdsService> ads = GetService<AdsService>();
  ads->ResetService();
  game.test.Await(ads->AsyncInit());
  game.test.Await(game.ads->AsyncInit());
  Open();
  Tap("CountedPrice_filmAd");
  EXPECT_FALSE(Has("CloseAd"));
  game.test.log.clear();  // it says that there are none
}

TEST_F(MarketPageTest, AWideWindowAlsoScrollsBesideTheOffers) {
  // Set before the page opens, so it is laid out for this width from the start.
  Device::Current().screen.SetSize(2560, 1440);
  Open();
  // The middle of the window and a point 100 from either edge, beside the offers. The first thing
  // hit there must lead to the list as the one that scrolls.
  for (const float x : {100.f, 1280.f, 2460.f}) {
    const std::vector<PointerHit> hits = EventSystem::Current().FindAt({x, 700});
    ASSERT_FALSE(hits.empty());
    const Ref<SceneObject> list = FindPointerHandler(hits[0].object, PointerEventKind::Scroll);
    EXPECT_TRUE(list && list->Name() == "Offers") << x;
  }
}

// Shows that a timer which has run out begins anew on an open page.
TEST_F(MarketPageTest, ASectionWithDailyGoodsCountsDownToTheNextDay) {
  Open();
  // A second or more has passed since the day began, so a little less than 24 hours are left, and
  // the text leaves out the seconds.
  EXPECT_TRUE(Shows("23h 59m"));
  game.Pass(std::chrono::hours(24));
  // The jump only moves the clock; the timers need some frames to notice and to draw the cards
  // again.
  game.test.Seconds(3);
  EXPECT_TRUE(Shows("23h 59m"));
}

// The price asks for less than one weekly key, so one purchase hides it until the week is over.
TEST_F(MarketPageTest, WhatIsSoldOncePerWeekComesBack) {
  Open();
  Tap("CountedPrice_keyGems");
  EXPECT_EQ(game.Count("currency.key_chest_rare"), 1);
  EXPECT_FALSE(Has("CountedPrice_keyGems"));
  EXPECT_TRUE(Shows("4d"));
  // Between 4 and 5 days were left, so 5 days surely reach the next week. The page stays open and
  // has to bring the price back by itself.
  game.Pass(std::chrono::hours(24 * 5));
  game.test.Seconds(3);
  EXPECT_TRUE(Has("CountedPrice_keyGems"));
}

// The offers change under an open page, which has to show the new section without being opened
// again.
TEST_F(MarketPageTest, FollowsTheOffers) {
  Open();
  EXPECT_FALSE(Has("Card_secret"));
  // The only offer in this section is the newcomer, and a section without offers isn't shown.
  EXPECT_FALSE(Has("Section_other"));
  game.requirements->InjectRequirement(StaticRequirementDto("late", 1));
  game.test.Seconds(0.5);
  EXPECT_TRUE(Has("Section_other"));
  // The shelf's own requirement is never met, so it appears with its lock.
  EXPECT_TRUE(Has("Shelf_second/Locked"));
  Tap("Card_crate/Info");  // once, though the card was drawn several times
  EXPECT_EQ(ui->GetPopupCount(), 1);
  EXPECT_TRUE(Shows("80%"));
}

TEST_F(MarketPageTest, FollowsTheOffersWhileItOpens) {
  // Not awaited yet, so the change below falls between the start of the page and its first full
  // drawing. A page that began to listen only after drawing would miss it.
  const Task<Ref<AUIView>> opening = ui->SetPageAsync(New<MarketPageConfig>());
  game.test.Frames(3);  // the templates are on their way
  game.requirements->InjectRequirement(StaticRequirementDto("late", 1));
  game.test.Await(opening);
  game.test.Seconds(1);
  EXPECT_TRUE(Has("Section_other"));
}

// Gear needs a service that isn't here.
TEST_F(MarketPageTest, AnOfferThatCantBeShownDoesntCloseTheShop) {
  // Registered before the page opens, so the first drawing already meets the offer that fails.
  game.market->RegisterOfferInjector("luggage", [] {
    const MarketOfferDto chest{
        .id = "chest", .subSectionId = "first", .ignoreSchedule = true, .viewPurchaseCardId = "card"};
    return MarketOffers{New<MarketOfferData>(chest, "", RequirementValidity(),
                                             std::vector<MarketOfferContentDto>{{.item = {"mythic_driver", 1}}},
                                             std::vector{New<MarketOfferPriceDto>()})};
  });
  Open();
  // The failure is written to the log, and the page opens all the same: the gift beside it can
  // still be taken.
  EXPECT_TRUE(game.test.Logged("EquipmentService"));
  Tap("CountedPrice_giftFree");
  EXPECT_EQ(game.Count("free_parts"), 1);
  game.test.log.clear();
}

// A tap on the card's price leads to the popup, and only the price in there asks the store.
TEST_F(MarketPageTest, AnOfferWithAPopupIsSoldThere) {
  Open();
  store->answer = PaymentAnswer::Cancel;
  Tap("CountedPrice_hamperStore");
  EXPECT_EQ(store->asked, 0);
  Tap("OfferPopup/Panel/Prices/CountedPrice_hamperStore");
  EXPECT_EQ(store->asked, 1);
  // A payment that was called off leaves the popup open, so the player can try again.
  EXPECT_EQ(ui->GetPopupCount(), 1);
  game.test.log.clear();  // which tells that he has changed his mind
  store->answer = PaymentAnswer::Buy;
  Tap("OfferPopup/Panel/Prices/CountedPrice_hamperStore");
  EXPECT_EQ(ui->GetPopupCount(), 0);
  // The hamper brings 100 gems on top of the 99 from the start.
  EXPECT_EQ(game.Count("currency.gems"), 199);
  game.test.Seconds(1);
  EXPECT_FALSE(ui->Popups().IsPopupShown());
}

// The popup has to wait for a slow payment, and to close once it has come through.
TEST_F(MarketPageTest, WhoTakesLongToPayIsNotOfferedTheSameAgain) {
  game.Arrive();
  Open();
  store->delay = 40;
  Tap("CountedPrice_hamperStore");
  Tap("OfferPopup/Panel/Prices/CountedPrice_hamperStore");
  // With the second that Tap waits this makes about 39 of the store's 40 seconds, so the answer is
  // still out. The 3 seconds after it go past the end.
  game.test.Seconds(38);
  EXPECT_EQ(ui->GetPopupCount(), 1);
  game.test.Seconds(3);
  EXPECT_EQ(game.Count("currency.gems"), 199);
  EXPECT_EQ(ui->GetPopupCount(), 0);
}

// A finger is faster than the popup that it has just closed.
TEST_F(MarketPageTest, APurchaseInALeavingPopupHoldsNoOtherPopups) {
  Open();
  Tap("CountedPrice_hamperStore");
  // The place is noted while the popup still stands, because the second touch comes only a frame
  // after the one that closes it.
  const Vector2 price = ScreenReader::Current().findElement("OfferPopup/Panel/Prices/CountedPrice_hamperStore").value();
  Touch(ScreenReader::Current().findElement("OfferPopup/Panel/Close").value());
  Touch(price);
  game.test.Seconds(1);
  // The touch still reached the store, so a purchase began in a popup that was going.
  EXPECT_EQ(store->asked, 1);
  // Another popup must open now. It wouldn't if that purchase went on holding popups back.
  Tap("Card_crate/Info");
  EXPECT_TRUE(ui->Popups().IsPopupShown());
}

TEST_F(MarketPageTest, AFingerThatComesTooLateBuysNothingThatHasGone) {
  Open();
  Tap("CountedPrice_hamperStore");
  const Vector2 price = ScreenReader::Current().findElement("OfferPopup/Panel/Prices/CountedPrice_hamperStore").value();
  // From here the test goes frame by frame until the goods arrive, and touches the same place at
  // once, before the popup has had time to leave.
  Touch(price);
  while (game.Count("stamps_small") == 0) game.test.Frames();
  Touch(price);
  game.test.Seconds(1);
  EXPECT_EQ(store->asked, 1);
}

// Fingers that tap on whatever there is, payments that take long, days that pass and pages that go: what was paid is
// what the player has, and no popup is stuck. For a longer search:
//   SEED=2 ROUNDS=60 shop_views_tests --gtest_filter='*TapsOnEverything'
TEST_F(MarketPageTest, WhoTapsOnEverythingHasWhatHePaidFor) {
  // The seed is 1 unless asked otherwise, so a usual run makes the same choices each time and a
  // failure can be repeated.
  Random random(static_cast<uint64_t>(Asked("SEED", 1)));
  // True once in so many calls on average: Range leaves out its upper end, so chance(5) draws from
  // 0 to 4.
  const auto chance = [&](int one) { return random.Range(0, one) == 0; };
  // The first number is the balance of gems to expect and starts with the 99 that the fixture
  // gives.
  int stamps = 99, shown = 0, seen = 0;  // stamps without those that the purchases brought and took
  RewardHelper::SetPopup([&](const Reward&) {
    ++shown;
    const auto see = [&] { ++seen; };
    // Both ways to leave the popup count as seen, so at the end the two counters differ only if a
    // popup was lost or is stuck.
    ui->EnqueuePopup(New<GenericPopupConfig>("Reward", "It is yours", "Fine", true, see, see));
  });
  constexpr const char* kPrices[] = {"CountedPrice_crateGems",   "CountedPrice_giftFree",
                                     "CountedPrice_keyGems",     "CountedPrice_filmAd",
                                     "CountedPrice_hamperStore", "OfferPopup/Panel/Prices/CountedPrice_hamperStore"};
  // The info button has to stay first, for the quiet phase below leaves out the first entry.
  constexpr const char* kOthers[] = {"Card_crate/Info", "Fine", "OfferPopup/Panel/Close", "Panel/Close", "CloseAd"};
  const auto touch = [&](const char* element) {
    // Unlike Tap, passes over what isn't there, since at a random moment most elements may be
    // missing.
    if (const auto place = ScreenReader::Current().findElement(element)) Touch(*place);
  };
  // Takes the hamper's stamp away so that it can be bought again. The 100 gems which it brought go
  // into the expected balance first, as the count is 0 afterwards.
  const auto sellAgain = [&](int& kept) {
    kept += 100 * game.Count("stamps_small");
    game.inventory->SetQuantity("stamps_small", 0);
  };
  game.Arrive();
  Open();
  for (int round = 0; round < Asked("ROUNDS", 4); ++round) {
    SCOPED_TRACE("round " + std::to_string(round));
    for (int step = 0; step < 400; ++step) {
      if (chance(30)) {
        // The store gets new random habits, but then stays reachable and delivers at least once,
        // so what was paid can arrive before the sums are checked.
        store->Misbehave(random);
        store->isReachable = true;
        store->deliveries = std::max(store->deliveries, 1);
        if (chance(4)) store->delay = random.Range(20, 45);
      }
      if (chance(5)) touch(kPrices[random.Range(0, static_cast<int>(std::size(kPrices)))]);
      if (chance(6)) touch(kOthers[random.Range(0, static_cast<int>(std::size(kOthers)))]);
      // Added on both sides, to the expected balance and to the inventory.
      if (chance(40)) stamps += 100, game.inventory->AddQuantity("currency.gems", 100);
      if (chance(60)) game.Pass(std::chrono::hours(random.Range(1, 50)));
      if (chance(50)) game.requirements->InjectRequirement(StaticRequirementDto("late", random.Range(0, 2)));
      if (chance(80)) sellAgain(stamps);
      // Half of these go to a page without a shop, and the others open the shop anew, perhaps in
      // the middle of a purchase.
      if (chance(120)) {
        ui->SetPageAsync(chance(2) ? Ptr<AAssetConfig>(New<GenericPageConfig>()) : New<MarketPageConfig>()).Forget();
      }
      game.test.Frames(random.Range(0, 8));
      ASSERT_LE(game.Count("stamps_small"), 1) << "there is one for each player";
    }
    // A quiet minute, longer than the 44 seconds that the delay above can reach. It buys nothing
    // and only closes ads and popups.
    for (int i = 0; i < 60; ++i) {
      game.test.Seconds(1);
      for (const char* element : kOthers) {
        // The info button would open a new popup each second, and the check below could find it
        // still open.
        if (element != kOthers[0]) touch(element);
      }
    }
    ASSERT_FALSE(ui->Popups().IsPopupShown());
    EXPECT_EQ(seen, shown);
    const int crates = game.Count("parts_crate");
    EXPECT_EQ(game.Count("iap.count"), ScriptedStore::CountPaid()["stamps_small"]);
    // With 299 expected, one stamp held, 2 crates and 1 key this is 299 + 100 - 200 - 1 = 198. The
    // stamp's 100 are added here because sellAgain hasn't counted them yet.
    EXPECT_EQ(game.Count("currency.gems"),
              stamps + 100 * game.Count("stamps_small") - 100 * crates - game.Count("currency.key_chest_rare"));
    // 2 crates, 2 gifts and 1 film make 300 + 50 + 40 = 390 parts.
    EXPECT_EQ(game.Count("currency.trainParts"),
              150 * crates + 25 * game.Count("free_parts") + 40 * game.Count("ad_parts"));
    // Payments fail on purpose here, so their messages are taken out. Others stay and fail the
    // test in the destructor.
    std::erase_if(game.test.log,
                  [](const LogEntry& entry) { return entry.text.find("[Purchase Failed") != std::string::npos; });
  }
  // Guards against a run in which hardly anything was bought, where the sums above would hold
  // without proving much.
  EXPECT_GT(shown, 8);
}

TEST_F(MarketPageTest, TheShowcaseHasAllWidgets) {
  game.test.Await(ui->SetPageAsync(New<ShopPageConfig>()));
  game.test.Seconds(1);
  EXPECT_TRUE(Shows("None for sale."));
  // The picture is for people to look at; nothing compares it.
  SavePng(testing::TempDir() + "shop_showcase.png", game.test.Await(Rendering::Current().TakePicture()));
}

// The store answers after the game has begun.
struct LateStoreTest : MarketPageTest {
  // The store is out of reach before the game starts, not only from the first line of the test.
  LateStoreTest() : MarketPageTest(false) {}
};

// While the store is away, the price has no text, a tap opens no popup and restoring fails. Once
// it is back, the page that is already open has to catch up.
TEST_F(LateStoreTest, PricesInMoneyComeAsSoonAsTheStoreHasThem) {
  Open();
  EXPECT_FALSE(Shows("$0.99"));
  Tap("CountedPrice_hamperStore");
  EXPECT_EQ(ui->GetPopupCount(), 0) << "it shakes its head";
  EXPECT_FALSE(game.test.Await(GetService<MarketService>()->RestorePurchases()));
  store->isReachable = true;
  // Leaves the game time to try the store again by itself, as nothing here tells it to.
  game.test.Seconds(20);
  EXPECT_TRUE(Shows("$0.99"));
  Tap("CountedPrice_hamperStore");
  Tap("OfferPopup/Panel/Prices/CountedPrice_hamperStore");
  EXPECT_EQ(game.Count("currency.gems"), 199);
  game.test.log.clear();  // of the store
}

// The button goes inactive while its request is under way, and must not come back locked.
TEST_F(MarketPageTest, WhoLeavesWhileTheStoreRestoresFindsTheButtonReadyAgain) {
  Device::Current().platform = "iOS";
  page = game.test.Await(ui->SetPageAsync(New<GenericPageConfig>()));
  // The component sits on the button itself, and \"#restore\" refers to that button by its id.
  const JsonDocument json(R"({"template": "ui/GameButton", "name": "Restore", "id": "restore",
    "rect": {"sizeDelta": [612, 120]}, "components": [
    {"type": "vantor.RestorePurchasesButton", "_button": "#restore", "_doneText": "Back", "_failedText": "No signal"}]})");
  const Ref<SceneObject> restore(TemplateReader("test").Read(json.Root()));
  restore->Transform().SetParent(&page->Transform(), false);
  const auto button = restore->Get<GameButton>();
  game.test.Seconds(1);
  button->OnClick.Raise();
  // The click locks the button until the store has answered.
  EXPECT_FALSE(button->Available());
  restore->SetActive(false);
  game.test.Seconds(1);
  restore->SetActive(true);
  EXPECT_TRUE(button->Available());
  // A second full round shows that the button works again and doesn't only look ready.
  Tap("Restore");
  EXPECT_TRUE(Shows("Back"));
}

// Draws the strip twice, first unseen and then for players, and follows a tap to the popup.
TEST_F(MarketPageTest, WidgetsOutsideTheShopLeadToThePopup) {
  page = game.test.Await(ui->SetPageAsync(New<GenericPageConfig>()));
  const JsonDocument json(R"({"name": "Strip", "rect": {}, "components": [
    {"type": "Zelkor.Market.MarketHomeWidgetsView", "offerWidgetsContainer": "#row"}],
    "children": [{"name": "Row", "id": "row", "active": false, "rect": {"sizeDelta": [600, 240]}}]})");
  const Ref<SceneObject> strip(TemplateReader("test").Read(json.Root()));
  strip->Transform().SetParent(&page->Transform(), false);
  const auto widgets = strip->Get<MarketHomeWidgetsView>();
  game.test.Await(widgets->Initialize(true));
  EXPECT_EQ(TakeCount("offer_impression"), 0);
  game.test.Await(widgets->Initialize(false));
  // The hamper is the only offer with a widget, so there is one impression, and the preload before
  // added none.
  EXPECT_EQ(TakeCount("offer_impression"), 1);
  Tap("Widget_hamper");
  EXPECT_TRUE(ui->Popups().IsPopupShown());
}

// A price as the store writes it, the same as a number, the discount in percent, and the text
// expected for the price before that discount.
struct PriceBefore {
  const char* storeText;
  double price;
  int discount;
  const char* before;
};
struct PriceBeforeTest : testing::TestWithParam<PriceBefore> {};
TEST_P(PriceBeforeTest, IsWrittenAsTheStoreDoes) {
  const auto& [storeText, price, discount, before] = GetParam();
  EXPECT_EQ(MarketNotDiscountedPriceDisplayer::PriceBefore(storeText, price, discount), before);
}
INSTANTIATE_TEST_SUITE_P(
    , PriceBeforeTest,
    testing::Values(PriceBefore{"$4.99", 4.99, 50, "$9.99"}, PriceBefore{"4,99 €", 4.99, 50, "9,99 €"},
                    PriceBefore{"$0.49", 0.49, 50, "$0.98"}, PriceBefore{"$1,299.00", 1299, 50, "$2,598.00"},
                    PriceBefore{"1.299,00 €", 1299, 50, "2.598,00 €"}, PriceBefore{"R$ 4,90", 4.9, 50, "R$ 9,99"},
                    PriceBefore{"¥1,500", 1500, 25, "¥2,000"}, PriceBefore{"$5", 5, 10, "$6"},
                    PriceBefore{"KWD 1.250", 1.25, 50, "KWD 2.49"}, PriceBefore{"Soon", 4.99, 50, "LOADING"},
                    PriceBefore{"$4.99", NAN, 50, "LOADING"}));

}  // namespace
}  // namespace vantor

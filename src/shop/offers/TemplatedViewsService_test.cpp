/*
 * Runs the service on small settings documents and looks at both the views it gives and the words
 * it logs. The first test covers lookups and injected views, the second faulty records among good
 * ones. The third feeds the content checks a document full of mistakes and compares what they
 * tell.
 */
#include "shop/offers/TemplatedViewsService.h"

#include <gtest/gtest.h>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/remote/SettingsDocument.h"
#include "configuration/remote/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"
#include "shop/offers/MarketViews.h"

namespace vantor {
namespace {

TEST(TemplatedViewsServiceTest, FindsViewsByIdAsWhatTheyAre) {
  engine::TestApp test;
  ServeDocument(test, R"({"view_templates": {"views": [
    {"id": "today", "type": "MARKET_SECTION", "prefabAddress": "shop/Section", "title": "On the House",
     "backgroundColor": "#57B65A80", "backgroundShadowColor": "leaf"},
    {"id": "gems", "type": "RESOURCE", "spriteAddress": "icons/Gems"}, {"id": "moon", "type": "MOON"}]}})");
  const auto views = Serve<TemplatedViewsService>(test);
  const auto today = views->TryGetView<MarketSectionViewDto>("today");
  ASSERT_TRUE(today);
  EXPECT_EQ(today->title, "On the House");
  // The digits are read in pairs as red, green, blue and alpha: 57 is 87, B6 is 182, 5A is 90 and
  // 80 is 128.
  EXPECT_EQ(today->backgroundColor.color, (engine::Color{87 / 255.f, 182 / 255.f, 90 / 255.f, 128 / 255.f}));
  // A text that is no color gives a clear one and a line in the log, and the rest of the view is
  // still read.
  EXPECT_EQ(today->backgroundShadowColor.color, engine::kClear);
  EXPECT_TRUE(test.Logged("Failed to parse color from string: leaf"));
  EXPECT_EQ(views->PrefabAddressOf("today"), "shop/Section");

  // Emptied so that the next check can show that asking for a view as the wrong type is silent:
  // FindView succeeds and only the cast gives null.
  test.log.clear();
  EXPECT_FALSE(views->TryGetView<MarketSectionViewDto>("gems"));
  EXPECT_TRUE(test.log.empty());
  for (const auto& [id, message] : std::map<std::string, std::string>{
           {"", "Provided null or empty view id"},
           {"sun", "Couldn't find view with id sun"},
           {"moon", "Couldn't find viewController with type MOON for view with id moon"}}) {
    // Asked for as the base type, which fits any view, so the null comes from FindView and not
    // from the cast.
    EXPECT_FALSE(views->TryGetView<TemplatedViewDto>(id));
    EXPECT_TRUE(test.Logged(message)) << message;
  }

  ResourceViewDto parts;
  parts.id = "parts";
  parts.type = "RESOURCE";
  views->InjectView(parts);
  EXPECT_TRUE(views->TryGetView<ResourceViewDto>("parts"));
  // The type now names another controller while the object is still a ResourceViewDto. InjectView
  // took a copy before, so the stored view doesn't change with this.
  parts.type = "MARKET_SECTION";
  views->InjectView(parts);
  EXPECT_TRUE(test.Logged("Invalid view type. Expected MarketSectionViewDto, but got ResourceViewDto"));
}

TEST(TemplatedViewsServiceTest, LeavesOutWhatIsWrongAndKeepsTheRest) {
  engine::TestApp test;
  // Of the four records the first has no id and the third repeats the id of the second. The last
  // one is good and shows that reading goes on after both faults.
  ServeDocument(test, R"({"view_templates": {"views": [
    {"type": "RESOURCE"}, {"id": "gems", "type": "RESOURCE", "spriteAddress": "icons/Gems"},
    {"id": "gems", "type": "RESOURCE"}, {"id": "parts", "type": "RESOURCE"}]}})");
  const auto views = Serve<TemplatedViewsService>(test);
  // Only the first gems has a sprite, so the address tells which of the two was kept.
  EXPECT_EQ(views->TryGetView<ResourceViewDto>("gems")->spriteAddress, "icons/Gems");
  EXPECT_TRUE(views->TryGetView<ResourceViewDto>("parts"));
  for (const char* fault : {"It has no id.", "There is another one with the id gems."}) {
    EXPECT_TRUE(test.Logged(fault)) << fault;
  }
}

TEST(MarketChecksTest, TellWhatCantBeShownPaidOrDelivered) {
  engine::TestApp test;
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  // Makes currency.gems a reward, so that it gets past the complaint that moon receives and meets
  // the one about its amount.
  GameConfigDTO::Instance()->economy.rewards.push_back(
      {.id = "currency.gems", .group = "Currency", .parameter1 = "gems", .parameter2 = "5"});
  std::string told;
  engine::ContentChecks::Current().Run(*SettingsDocument::Parse(R"({
    "view_templates": {"views": [
      {"id": "card", "type": "MARKET_OFFER_PURCHASE_CARD", "spriteAddress": "icons/Gems"},
      {"id": "icon", "type": "RESOURCE", "spriteAddress": "icons/Moon"}, {"id": "icon", "type": "MOON"}]},
    "market": {
      "offers": [{"id": "a", "subSectionId": "shelf", "viewPurchaseCardId": "icon", "displayRequirementId": "moon"}],
      "offerContent": [{"offerId": "a", "item": {"resourceId": "moon"}}, {"offerId": "a", "item": {"resourceId": "currency.gems"}}, {"offerId": "b", "item": {"resourceId": "toolbox"}}],
      "offerPrices": [{"priceId": "p", "offerId": "a", "paymentType": "IPA", "iapProductId": "moon", "prize": 1},
                      {"priceId": "q", "offerId": "a", "paymentType": "CURRENCY", "currency": {"resourceId": "sun"}}]}})"),
                                       [&](const std::string& message) { told += message + "\n"; });
  for (const char* mistake :
       {"view_templates.views card.spriteAddress: Nobody reads this", "icon needs an id of its own",
        "icon has a type that nobody knows", "icon.spriteAddress: There is no icons/Moon",
        "a has no subSectionId shelf", "a has no viewPurchaseCardId icon", "There is no requirement moon",
        "a brings moon, which is no reward", "a brings currency.gems without end", "b has no offerId b",
        "p can't be paid by IPA", "p has no iapProductId moon", "has no field prize",
        "q asks for sun, which has no picture"}) {
    EXPECT_NE(told.find(mistake), std::string::npos) << mistake;
  }
  // Each of the fourteen mistakes above takes one line, so a complaint too many fails here even
  // when all the expected ones are found.
  EXPECT_EQ(std::ranges::count(told, '\n'), 14) << told;
}

}  // namespace
}  // namespace vantor

/*
 * Builds a shop of 60 offers in memory, opens its page once and then hands it to the flick that is
 * measured. Document writes the game's JSON, OpenAndFlick sets up the game, screen and services,
 * and the time to open is reported as a counter of its own beside the time of the iterations.
 * Setting up the game counts towards neither.
 */
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "entities/simulation/SimulationService.h"
#include "progress/missions/Testing.h"
#include "shop/offers/Testing.h"
#include "shop/views/MarketPage.h"
#include "ui/lists/FlickBench.h"
#include "world/scenery/RenderingService.h"

// The shop with 60 offers: how long its page takes to open, and what the frames of a flick through all of them cost,
// but for the driver.
namespace vantor {
namespace {

// The views of the game's own offers, each on several.
std::string Document() {
  // The ids \"small\" and \"large\" with \"Card\" after them give the ids of the cards, which the
  // loop below relies on.
  const std::string views = R"("view_templates": {"views": [
    {"id": "gems", "type": "RESOURCE", "spriteAddress": "icons/Gems"},
    {"id": "section", "type": "MARKET_SECTION", "prefabAddress": "shop/Section", "title": "Goods"},
    {"id": "small", "type": "MARKET_SUB_SECTION", "prefabAddress": "shop/Shelf"},
    {"id": "large", "type": "MARKET_SUB_SECTION", "prefabAddress": "shop/ShelfOfOffers"},
    {"id": "price", "type": "MARKET_OFFER_PRICE", "prefabAddress": "shop/Price"},
    {"id": "smallCard", "type": "MARKET_OFFER_PURCHASE_CARD", "prefabAddress": "shop/Card", "title": "Crate of Parts",
     "mainSpriteAddress": "icons/TrainParts", "quantityTextTemplate": "150"},
    {"id": "largeCard", "type": "MARKET_OFFER_PURCHASE_CARD", "prefabAddress": "shop/OfferCard", "title": "Hamper",
     "subTitle": "Everything that a new crew forgets.", "mainSpriteAddress": "shop/Hamper", "subViews": [
       {"id": "a", "prefabAddress": "shop/Line", "title": "150", "mainSpriteAddress": "icons/Gems"},
       {"id": "b", "prefabAddress": "shop/Line", "title": "60", "mainSpriteAddress": "icons/TrainParts"},
       {"id": "c", "prefabAddress": "shop/Line", "title": "3", "mainSpriteAddress": "icons/KeyChestCommon"}]}]})";
  std::string subSections, offers, content, prices;
  // Puts the comma before every entry but the first: two calls with a and b leave {a}, {b}. The
  // brackets of the list are added at the end.
  const auto add = [](std::string& list, const std::string& entry) {
    list += (list.empty() ? "{" : ", {") + entry + "}";
  };
  for (int i = 0; i < 60; ++i) {
    // Of each 12 offers the first 9 are small and the last 3 large, which makes 45 small and 15
    // large ones on 10 shelves. Offer 21 has 21 % 12 = 9 and 21 / 12 = 1, so it is large and
    // stands on the shelf large1.
    const bool isLarge = i % 12 >= 9;
    const std::string size = isLarge ? "large" : "small", shelf = size + std::to_string(i / 12),
                      id = R"("offer)" + std::to_string(i) + "x\"";
    // A shelf is written once, with its first offer: at remainder 0 the small one, at 9 the large
    // one.
    if (i % 12 == 0 || i % 12 == 9) {
      add(subSections, R"("id": ")" + shelf + R"(", "sectionId": "goods", "viewId": ")" + size + "\"");
    }
    add(offers, R"("id": )" + id + R"(, "subSectionId": ")" + shelf +
                    R"(", "ignoreSchedule": true, "viewPurchaseCardId": ")" + size + "Card\"");
    add(content, R"("offerId": )" + id + R"(, "item": {"resourceId": "parts_crate", "quantity": 1})");
    add(prices, R"("priceId": "a", "paymentType": "CURRENCY", "viewId": "price", "offerId": )" + id +
                    R"(, "currency": {"resourceId": "currency.gems", "quantity": 50})");
  }
  // The lists hold only entries, so their brackets are closed here; a new list needs its own pair.
  return R"({"resources_catalogue": {"resources": [{"resourceId": "currency.gems", "viewId": "gems"}]}, )" + views +
         R"(, "market": {"sections": [{"id": "goods", "viewId": "section"}], "subSections": [)" + subSections +
         R"(], "offers": [)" + offers + R"(], "offerContent": [)" + content + R"(], "offerPrices": [)" + prices + "]}}";
}

void OpenAndFlick(benchmark::State& state) {
  const engine::TestFolder folder;
  ShopGame game(folder, Document());
  engine::Device::Current().screen.SetSize(1080, 1920);
  engine::Rendering::Current().SetDrawsForFeatures(false);
  Serve<SimulationService>(game.test);
  Serve<RenderingService>(game.test);
  // Taken after the game and its services stand, so only the work of the page and its first two
  // frames is counted.
  const double start = engine::WorkedMilliseconds();
  const auto page = game.test.Await(GetService<UIService>()->SetPageAsync(engine::New<MarketPageConfig>()));
  game.test.Frames(2);
  state.counters["open_ms"] = engine::WorkedMilliseconds() - start;
  // Lets what is left of the opening pass, so that it doesn't weigh on the first frames of the
  // flick.
  game.test.Seconds(1);

  Flick(state, game.test, *page, 9000);
}
// The number of iterations is fixed, so the library doesn't run the function again and again to
// find one, which would open a new shop each time.
BENCHMARK(OpenAndFlick)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor

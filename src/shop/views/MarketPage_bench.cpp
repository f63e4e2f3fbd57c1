#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/ScrollView.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "shop/offers/Testing.h"
#include "shop/views/MarketPage.h"

// The shop with 60 offers: how long its page takes to open, and what the frames of a flick through all of them cost,
// but for the driver.
namespace vantor {
namespace {

// Of this thread alone, since the machine may be busy.
double Milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// The views of the game's own offers, each on several.
std::string Document() {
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
  const auto add = [](std::string& list, const std::string& entry) {
    list += (list.empty() ? "{" : ", {") + entry + "}";
  };
  for (int i = 0; i < 60; ++i) {
    const bool isLarge = i % 12 >= 9;
    const std::string size = isLarge ? "large" : "small", shelf = size + std::to_string(i / 12),
                      id = R"("offer)" + std::to_string(i) + "x\"";
    if (i % 12 == 0 || i % 12 == 9) {
      add(subSections, R"("id": ")" + shelf + R"(", "sectionId": "goods", "viewId": ")" + size + "\"");
    }
    add(offers, R"("id": )" + id + R"(, "subSectionId": ")" + shelf +
                    R"(", "ignoreSchedule": true, "viewPurchaseCardId": ")" + size + "Card\"");
    add(content, R"("offerId": )" + id + R"(, "item": {"resourceId": "parts_crate", "quantity": 1})");
    add(prices, R"("priceId": "a", "paymentType": "CURRENCY", "viewId": "price", "offerId": )" + id +
                    R"(, "currency": {"resourceId": "currency.gems", "quantity": 50})");
  }
  return R"({"resources_catalogue": {"resources": [{"resourceId": "currency.gems", "viewId": "gems"}]}, )" + views +
         R"(, "market": {"sections": [{"id": "goods", "viewId": "section"}], "subSections": [)" + subSections +
         R"(], "offers": [)" + offers + R"(], "offerContent": [)" + content + R"(], "offerPrices": [)" + prices + "]}}";
}

void Flick(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / ("marketbench" + std::to_string(getpid()));
  {
    ShopGame game(folder, Document());
    engine::Device::Current().screen.SetSize(1080, 1920);
    engine::Rendering::Current().SetDrawsForFeatures(false);
    const double start = Milliseconds();
    const auto page = game.test.Await(GetService<UIService>()->SetPageAsync(engine::New<MarketPageConfig>()));
    game.test.Frames(2);
    state.counters["open_ms"] = Milliseconds() - start;
    game.test.Seconds(1);

    const auto view = page->Owner().GetInChildren<engine::ScrollView>();
    engine::CanvasDrawing drawing(*view->GetInParents<engine::Canvas>());
    drawing.Update();
    double worst = 0;
    float speed = -9000;
    for (auto _ : state) {
      if (view->Velocity() == engine::Vector2()) view->SetVelocity({0, speed = -speed});
      const double begin = Milliseconds();
      game.test.Frames();
      drawing.Update();
      worst = std::max(worst, Milliseconds() - begin);
    }
    state.counters["worst_ms"] = worst;
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(Flick)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor

#pragma once

#include <filesystem>
#include <map>

#include "configuration/remote/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "framework/analytics/AnalyticsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/DataCache.h"
#include "shop/purchases/IAPService.h"
#include "shop/purchases/TestStore.h"
#include "ui/buttons/Testing.h"

namespace vantor {

// The test store without its sheet: players answer as the test wants, and the world is as bad.
class ScriptedStore : public TestStore {
 public:
  bool IsReachable() const override { return isReachable; }

  // For the next purchase: everything goes wrong that can.
  void Misbehave(engine::Random& random) {
    isReachable = random.Range(0, 8) > 0;
    answer = random.Range(0, 4) > 0   ? PaymentAnswer::Buy
             : random.Range(0, 2) > 0 ? PaymentAnswer::Cancel
                                      : PaymentAnswer::Decline;
    delay = random.Range(0, 5) * 0.1;
    deliveries = random.Range(0, 8) > 0 ? random.Range(1, 4) : 0;
  }
  // How often each product was paid, in all starts.
  static std::map<std::string, int> CountPaid() {
    std::map<std::string, int> paid;
    for (const auto& payment : ReadBooks()) ++paid[payment.productId];
    return paid;
  }

  bool isReachable = true;
  PaymentAnswer answer = PaymentAnswer::Buy;
  double delay = 0;    // seconds until the player answers
  int deliveries = 1;  // of each payment; none leaves it to the next start
  int asked = 0;

 protected:
  engine::Task<PaymentAnswer> AskPlayer(std::string) override {
    ++asked;
    co_await engine::Delay(delay);
    co_return answer;
  }
  void Deliver(const Payment& payment) override {
    for (int i = 0; i < deliveries; ++i) TestStore::Deliver(payment);
  }
};

// What the maker sells, for tests that have no settings document.
inline constexpr const char* kSoldProducts = R"({"iap_manager": {"s2sAdjustRevenue": true, "products": [
  {"_id": "starter_pack", "_type": 1, "_androidBundleId": "android.starter_pack"},
  {"_id": "stamps_small", "_type": 0, "_androidBundleId": "android.stamps_small"},
  {"_id": "stamps_medium", "_type": 0}, {"_id": "stamps_large", "_type": 0}]}})";

// Starts the service of purchases, and those that it needs, over the data in a folder.
inline engine::Ref<IAPService> ServePurchases(engine::TestApp& test, const std::filesystem::path& folder,
                                              const std::string& document = kSoldProducts) {
  engine::Application::Current().SetDataFolder(folder);
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  ServeDocument(test, document);
  Serve<MainThreadExecutor>(test);
  Serve<DataCacheLocal>(test);
  Serve<DataCache>(test);
  Serve<AnalyticsService>(test);
  TestClock::Serve(test);
  Serve<PlayerInventoryService>(test);
  return Serve<IAPService>(test);
}

}  // namespace vantor

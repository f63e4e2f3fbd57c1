#pragma once

#include "engine/content/DataAsset.h"
#include "shop/purchases/IAPProduct.h"

namespace vantor {

class IRemoteSettings;

// Whose sheet the test store shows. Developers can also have their payment declined there.
ENGINE_ENUM(FakeStoreUIMode, Default, StandardUser, DeveloperUser);

// How the test store treats developers.
struct IAPEditorTester {
  static void Describe(engine::TypeBuilder& type);
  FakeStoreUIMode fakeStoreUIMode = FakeStoreUIMode::Default;
  float purchaseDelayedTime = 0;  // seconds until it delivers what was paid
};

// What is sold for money, and how it is reported. The settings document may replace all of it.
class IAPConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<IAPConfig> Instance();

  const std::vector<IAPProduct>& Products() const { return products; }
  const IAPProduct* GetProductById(std::string_view productId) const;
  int RetryFetchProductsInterval() const { return retryFetchProductsInterval; }  // seconds
  // A server tells the attribution partner what purchases bring, so the game doesn't.
  bool S2sAdjustRevenue() const { return s2sAdjustRevenue; }
  float RevenueMultiplierAdjustFirebase() const { return revenueMultiplierAdjustFirebase; }
  const IAPEditorTester& EditorTester() const { return editorTester; }

  // None change nothing.
  void InitializeFromRemoteSettings(const IRemoteSettings* remoteSettings);

 private:
  std::vector<IAPProduct> products;
  int retryFetchProductsInterval = 10;
  bool s2sAdjustRevenue = true;
  float revenueMultiplierAdjustFirebase = 1;
  IAPEditorTester editorTester;
};

}  // namespace vantor

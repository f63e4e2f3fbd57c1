/*
 * Fills labels with prices once the store's products are loaded. Enabling a label shows its
 * loading text and waits for the services; Initialize then fetches the purchase service and waits
 * for its products. ProductsLoaded calls the UpdatePrice of the derived class, which works out the
 * text and writes it with SetText. Disabling takes both callbacks off again.
 */
#include "shop/purchases/AIAPPriceGetter.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Label.h"
#include "engine/system/Region.h"
#include "engine/types/Describe.h"
#include "shop/purchases/IAPService.h"

namespace vantor {

// --- AIAPPriceLabel ---

void AIAPPriceLabel::Describe(engine::TypeBuilder& type) {
  type.Class<AIAPPriceLabel>("vantor.AIAPPriceLabel")
      .Base<Component>()
      .Field("_loadingText", &AIAPPriceLabel::_loadingText);
}

void AIAPPriceLabel::OnEnable() {
  SetText(_loadingText);
  ServicesManagerEvents::OnServicesInitialized().Add(this, &AIAPPriceLabel::Initialize);
}

void AIAPPriceLabel::OnDisable() {
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &AIAPPriceLabel::Initialize);
  // A label disabled before Initialize ran has no service yet and so nothing to take off there.
  if (_iapService) _iapService->Events()->RemoveOnProductsLoaded({this, &AIAPPriceLabel::ProductsLoaded});
}

void AIAPPriceLabel::Initialize() {
  _iapService = GetService<IAPService>();
  // Without the service the label keeps its loading text.
  if (!_iapService) return engine::LogInfo("[AIAPPriceGetter] IAPService is not initialized");
  _iapService->Events()->AddOnProductsLoaded({this, &AIAPPriceLabel::ProductsLoaded});
}

// The service is surely set here, since Initialize adds this callback only after finding it.
void AIAPPriceLabel::ProductsLoaded() { UpdatePrice(*_iapService); }

// --- AIAPPriceGetter ---

void AIAPPriceGetter::Describe(engine::TypeBuilder& type) {
  type.Class<AIAPPriceGetter>("Zelkor.IAP.AIAPPriceGetter")
      .Base<AIAPPriceLabel>()
      .Field("_productId", &AIAPPriceGetter::_productId);
}

void AIAPPriceGetter::UpdatePrice(const IAPService& iap) {
  if (_productId.empty()) return engine::LogError("[AIAPPriceGetter] Missing product id");
  const ProductMetadata* metadata = iap.GetProductMetaData(_productId);
  // An unknown product leaves both the label and Price as they were.
  if (metadata == nullptr) {
    return engine::LogError(engine::Format("[AIAPPriceGetter] Product with id: {0} not found", _productId));
  }
  Price = static_cast<float>(metadata->localizedPrice);
  std::string price = engine::Format("{0:F2}", Price);
  // The number is formatted with a point, which then gives way to the region's own sign: 2.5
  // becomes 2.50, and 2,50 where a comma is used.
  std::ranges::replace(price, '.', engine::Region::Current().decimalPoint);
  SetText(price + " " + metadata->isoCurrencyCode);
}

void TMPIAPPriceGetter::Describe(engine::TypeBuilder& type) {
  type.Class<TMPIAPPriceGetter>("Zelkor.IAP.BuiltIn.TMPIAPPriceGetter")
      .Base<AIAPPriceGetter>()
      .Requires<engine::Label>();
}
void TMPIAPPriceGetter::SetText(std::string text) { Get<engine::Label>()->SetText(std::move(text)); }

// --- IAPTextPriceGetter ---

void IAPTextPriceGetter::Describe(engine::TypeBuilder& type) {
  type.Class<IAPTextPriceGetter>("Zelkor.IAP.IAPTextPriceGetter")
      .Base<AIAPPriceLabel>()
      .Requires<engine::Label>()
      .Field("productIds", &IAPTextPriceGetter::productIds)
      .Field("errorText", &IAPTextPriceGetter::errorText)
      .Field("text", &IAPTextPriceGetter::text);
}

// Writes to the label set in the field, or to the one on its own object when the field is empty.
void IAPTextPriceGetter::SetText(std::string newText) {
  (text ? text : Get<engine::Label>())->SetText(std::move(newText));
}

void IAPTextPriceGetter::UpdatePrice(const IAPService& iap) {
  // A single product gets the service's ready text; only several have to be added up.
  if (productIds.size() == 1) return SetText(iap.GetLocalizedPriceString(productIds.front()));
  double sum = 0;
  std::string currency;
  for (const std::string& id : productIds) {
    const ProductMetadata* metadata = iap.GetProductMetaData(id);
    // Products without metadata are left out, and the sum covers the others.
    if (metadata == nullptr) continue;
    sum += metadata->localizedPrice;
    // The first code found stands for the whole sum, so the products have to share one currency.
    if (currency.empty()) currency = metadata->isoCurrencyCode;
  }
  // At most two decimals are written, and no needless zeros: 2.99 and 4.51 give 7.5. A sum of
  // zero, as with an empty list or no known product, shows the error text.
  SetText(sum > 0 ? engine::Format("{0:0.##} {1}", sum, currency) : errorText);
}

}  // namespace vantor

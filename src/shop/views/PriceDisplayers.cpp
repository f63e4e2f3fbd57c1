/*
 * Fills the labels that show an offer's price: in resources, in store money, as a percentage, and
 * as it would be without the discount. The displayers share two helpers. IsDiscount decides
 * whether there is a discount to show, and WithoutDiscount computes the earlier price from the
 * present one. Displayers that only make sense with a discount switch their own object off without
 * one. Subclasses change a part of the work through virtual methods, such as ShowAmount or
 * Initialize.
 */
#include "shop/views/PriceDisplayers.h"

#include <algorithm>
#include <cmath>

#include "core/log/ZelLog.h"
#include "core/objects/StringHelper.h"
#include "core/values/MathHelper.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "shop/offers/MarketModuleDto.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/purchases/IAPService.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

namespace {

// At a whole discount there is no price before it.
bool IsDiscount(int discount) { return discount > 0 && discount < 100; }
// The given price already has the discount taken off, so 75 at 25 percent gives 75 / 0.75 = 100.
// Check IsDiscount first, as a discount of 100 would divide by zero.
double WithoutDiscount(double price, int discount) { return price / (1 - discount / 100.0); }

}  // namespace

// --- so much of something ---

void MarketCurrencyPriceDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<MarketCurrencyPriceDisplayer>("Zelkor.Market.MarketCurrencyPriceDisplayer")
      .Base<Component>()
      .Field("priceResourceAmount", &MarketCurrencyPriceDisplayer::priceResourceAmount)
      .Option("Required")
      .Field("priceResourceIcon", &MarketCurrencyPriceDisplayer::priceResourceIcon)
      .Option("Required");
}

// Two lookups lead to the icon: the resource id finds the resource, and its viewId finds the view.
// If either fails, an error is logged, and amount and icon stay as they were.
void MarketCurrencyPriceDisplayer::Initialize(const ResourceItem& price) {
  const ResourceDto* resource = _inventoryService->Settings().FindResource(price.resourceId);
  if (resource == nullptr) {
    return ZelLog::Error("Resource with id " + price.resourceId + " not found in resources map", this);
  }
  const auto view = _templatedViewsService->TryGetView<ResourceViewDto>(resource->viewId);
  if (!view) return ZelLog::Error("ResourceView with id " + price.resourceId + " not found in views map", this);
  // Virtual, so a subclass can write the amount in its own way while the lookups and the icon stay
  // here.
  ShowAmount(price);
  priceResourceIcon->SetSprite(view->spriteAddress);
}

void MarketCurrencyPriceDisplayer::ShowAmount(const ResourceItem& price) { SetAmount(AmountText(price.quantity)); }
void MarketCurrencyPriceDisplayer::SetAmount(std::string text) { priceResourceAmount->SetText(std::move(text)); }

void CustomMarketCurrencyPriceDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketCurrencyPriceDisplayer>("Meta.Shop.UI.CustomMarketCurrencyPriceDisplayer")
      .Base<MarketCurrencyPriceDisplayer>()
      .Field("_showCurrentAmount", &CustomMarketCurrencyPriceDisplayer::_showCurrentAmount)
      .Field("_notEnoughColor", &CustomMarketCurrencyPriceDisplayer::_notEnoughColor);
}

void CustomMarketCurrencyPriceDisplayer::ShowAmount(const ResourceItem& price) {
  // Kept because later inventory changes call UpdateAmount without passing a price.
  _price = price;
  _changes =
      Inventory()->RegisterToItemChange(price.resourceId, {this, &CustomMarketCurrencyPriceDisplayer::OnOwnedChanged});
  UpdateAmount();
}

void CustomMarketCurrencyPriceDisplayer::UpdateAmount() {
  const int owned = Inventory()->GetQuantity(_price.resourceId);
  // Colours the text only while the player owns less than the price; owning exactly enough counts
  // as enough. With 30 owned and a price of 50, the label shows both numbers with the 30 coloured
  // if _showCurrentAmount is set, and otherwise just a coloured 50.
  const auto coloured = [&](int amount) {
    const std::string text = AmountText(amount);
    return owned < _price.quantity ? TextMeshProColor(_notEnoughColor, text) : text;
  };
  SetAmount(_showCurrentAmount ? coloured(owned) + " / " + AmountText(_price.quantity) : coloured(_price.quantity));
}

void MarketCurrencyPriceBefore::Describe(engine::TypeBuilder& type) {
  type.Class<MarketCurrencyPriceBefore>().Base<MarketCurrencyPriceDisplayer>();
}

// Handles only prices paid in a resource. A quantity of 50 at 30 percent off becomes 50 / 0.7 =
// 71.43, shown as 71, and goes through the inherited Initialize as if it were an ordinary price.
void MarketCurrencyPriceBefore::Initialize(const MarketOfferPriceDto& price) {
  const bool isReduced = price.PaymentType() == MarketOfferPriceType::CURRENCY && IsDiscount(price.discount);
  Owner().SetActive(isReduced);
  if (!isReduced) return;
  const ResourceItem& paid = price.currency;
  Initialize(ResourceItem{paid.resourceId, RoundToInt(WithoutDiscount(paid.quantity, price.discount))});
}

// --- money ---

void MarketIapPriceDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<MarketIapPriceDisplayer>("Zelkor.Market.MarketIapPriceDisplayer")
      .Base<Component>()
      .Field("text", &MarketIapPriceDisplayer::text)
      .Option("Required");
}

void MarketIapPriceDisplayer::Initialize(const std::string& productId) {
  const std::string price = _iapService->GetLocalizedPriceString(productId);
  text->SetText(price.empty() ? "..." : price);  // until the store opens
}

// --- discounts ---

void MarketDiscountPercentageDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<MarketDiscountPercentageDisplayer>("Zelkor.Market.MarketDiscountPercentageDisplayer")
      .Base<Component>()
      .Field("discountPercentageText", &MarketDiscountPercentageDisplayer::discountPercentageText)
      .Option("Required");
}

// In steps of 5.
void MarketDiscountPercentageDisplayer::Initialize(int discount, const std::string& templateString) {
  if (!IsDiscount(discount)) return Owner().SetActive(false);
  // Paying less is turned into getting more for the same money. At 50 percent off, 1 / 0.5 - 1 =
  // 1, times 20 is 20, times 5 gives 100. At 30 percent off, 0.4286 times 20 is 8.57, rounded to
  // 9, which gives 45.
  const int bonus = 5 * RoundToInt(20 * (1 / (1 - static_cast<float>(discount) / 100) - 1));
  ShowDiscount(discount, engine::Format(templateString, bonus));
}

void MarketDiscountPercentageDisplayer::ShowDiscount(int discount, const std::string& text) {
  // Checked here too, because the subclass below calls this without looking at the discount first.
  Owner().SetActive(IsDiscount(discount));
  discountPercentageText->SetText(text);
}

void CustomMarketDiscountPercentageDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketDiscountPercentageDisplayer>().Base<MarketDiscountPercentageDisplayer>();
}

// The template is ignored, so a discount of 30 reads "-30%" whatever the caller passes.
void CustomMarketDiscountPercentageDisplayer::Initialize(int discount, const std::string&) {
  ShowDiscount(discount, engine::Format("-{0}%", discount));
}

void MarketNotDiscountedPriceDisplayer::Describe(engine::TypeBuilder& type) {
  type.Class<MarketNotDiscountedPriceDisplayer>("Zelkor.Market.MarketNotDiscountedPriceDisplayer")
      .Base<Component>()
      .Field("notDiscountedPriceText", &MarketNotDiscountedPriceDisplayer::notDiscountedPriceText)
      .Option("Required");
}

void MarketNotDiscountedPriceDisplayer::Initialize(const std::string& productId, int discount) {
  // The store is asked only when there is a discount and a product. An empty answer from it hides
  // the object as well.
  const bool isSold = IsDiscount(discount) && !productId.empty();
  const std::string storeText = isSold ? _iapService->GetLocalizedPriceString(productId) : "";
  Owner().SetActive(!storeText.empty());
  if (storeText.empty()) return;
  notDiscountedPriceText->SetText(PriceBefore(storeText, _iapService->GetLocalizedPrice(productId), discount));
}

// Keeps whatever the store writes around the number, such as a currency sign, and replaces only
// the part from the first digit to the last. "4,99 €" with a store price of 4.99 and a discount of
// 50 becomes "9,99 €".
std::string MarketNotDiscountedPriceDisplayer::PriceBefore(const std::string& storeText, double storePrice,
                                                           int discount) {
  constexpr const char* kDigits = "0123456789";
  const size_t begin = storeText.find_first_of(kDigits), end = storeText.find_last_of(kDigits) + 1;
  double price = WithoutDiscount(storePrice, discount);
  // Without a digit, begin is npos and end has wrapped round to 0, so this must come before
  // substr, which throws for such a start. Writing the test as !(price > 0) also catches NaN.
  if (begin == std::string::npos || !(price > 0)) return "LOADING";
  // Stores write thousands in threes, so what ends otherwise has cents.
  const std::string written = storeText.substr(begin, end - begin);
  const size_t separator = written.find_last_of(".,");
  const bool hasSeparator = separator != std::string::npos;
  // A difference of 4 means three digits after the last separator. "1,299" at 1299 therefore has
  // no cents, while "4.99" has them. Three digits at a price below 1000 can't be thousands, so
  // they count as cents too.
  const bool hasCents = hasSeparator && (written.size() - separator != 4 || storePrice < 1000);
  // Moves the price to the nearest usual ending: 4.99 at 50 percent off gives 9.98, which lies
  // closest to 9.99. Prices below 1 are left alone, since an ending of 0 could make them free.
  if (const double whole = std::floor(price); hasCents && whole > 0) {
    constexpr double kEndings[] = {0, 0.49, 0.99};
    price =
        whole + *std::ranges::min_element(kEndings, {}, [&](double each) { return std::abs(price - whole - each); });
  }
  std::string number = engine::FormatNumber(price, hasCents ? "N2" : "N0");
  // FormatNumber writes commas for thousands and a dot for cents. The two are swapped when the
  // store does the opposite, which shows either as a last comma before cents or as a last dot
  // before thousands: "1.299" at 50 percent off gives "2,598" and then "2.598".
  if (hasSeparator && (written[separator] == ',') == hasCents) {
    for (char& letter : number) letter = letter == ',' ? '.' : letter == '.' ? ',' : letter;
  }
  return storeText.substr(0, begin) + number + storeText.substr(end);
}

}  // namespace vantor

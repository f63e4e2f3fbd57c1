/*
 * Plays a store without real money: prices come from TestStoreSettings, a sheet asks the player,
 * and payments are kept in a JSON file. Open loads products and payments, then delivers again
 * whatever is unconfirmed or kept for good. Sell checks the product, asks the player, writes the
 * payment down and hands it to Deliver, which confirms it once the listener answers Complete.
 * Because the file is written before the listener hears of a payment, a game that ends in between
 * gets it at the next start. Initialize has to come first, as Sell does nothing without products
 * and a listener.
 */
#include "shop/purchases/TestStore.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/base/Waits.h"
#include "engine/content/AssetLoader.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Region.h"
#include "engine/types/Describe.h"
#include "shop/purchases/IAPConfig.h"
#include "shop/purchases/TestStoreSheet.h"

namespace vantor {

using engine::Task;
using Payment = TestStore::Payment;

namespace {

struct Books {
  static void Describe(engine::TypeBuilder& type) { type.Class<Books>().Field("payments", &Books::payments); }
  std::vector<Payment> payments;
};

std::filesystem::path BooksFile() { return engine::Application::Current().DataFolder() / "test-store.json"; }

// The test store is built along with this holder, so Use replaces one that already exists.
struct StoreInUse {
  engine::Ptr<IStore> store = engine::New<TestStore>();
};

}  // namespace

const engine::Ptr<IStore>& IStore::Current() { return engine::App::Current().Static<StoreInUse>().store; }
void IStore::Use(engine::Ptr<IStore> store) { engine::App::Current().Static<StoreInUse>().store = std::move(store); }

// --- TestStoreSettings ---

void TestStoreSettings::Describe(engine::TypeBuilder& type) {
  type.Class<TestStoreSettings>("vantor.TestStoreSettings")
      .Base<DataAsset>()
      .Field("_currencies", &TestStoreSettings::_currencies)
      .Field("_products", &TestStoreSettings::_products);
}
void TestStoreSettings::Currency::Describe(engine::TypeBuilder& type) {
  type.Class<Currency>("vantor.TestStoreCurrency")
      .Field("code", &Currency::code)
      .Field("price", &Currency::price)
      .Field("hasDecimalComma", &Currency::hasDecimalComma);
}
void TestStoreSettings::Product::Describe(engine::TypeBuilder& type) {
  type.Class<Product>("vantor.TestStoreProduct")
      .Field("id", &Product::id)
      .Field("name", &Product::name)
      .Field("picture", &Product::picture)
      .Field("prices", &Product::prices);
}

engine::Ptr<TestStoreSettings> TestStoreSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<TestStoreSettings>("ZelkorServices/IAP", "TestStore");
}

std::string TestStoreSettings::Currency::ToText(double amount) const {
  std::string text = engine::Format(price, amount);
  // The replacement runs over the finished text, so a point that belongs to the pattern itself
  // becomes a comma too.
  if (hasDecimalComma) std::ranges::replace(text, '.', ',');
  return text;
}

const TestStoreSettings::Product* TestStoreSettings::Find(std::string_view productId) const {
  const auto found = std::ranges::find(_products, productId, &Product::id);
  return found != _products.end() ? &*found : nullptr;
}

std::optional<ProductMetadata> TestStoreSettings::FindPrice(std::string_view productId) const {
  const auto local = std::ranges::find(_currencies, engine::Region::Current().currency, &Currency::code);
  // A region whose currency isn't listed gets the first one, and the metadata then carries that
  // currency's code.
  const size_t place = local != _currencies.end() ? static_cast<size_t>(local - _currencies.begin()) : 0;
  const Product* product = Find(productId);
  // Prices are matched to currencies by position. With five currencies and a product that has
  // three prices, place 3 is refused because 3 >= min(3, 5). An empty currency list fails here as
  // well.
  if (product == nullptr || place >= std::min(product->prices.size(), _currencies.size())) return std::nullopt;
  const double price = product->prices[place];
  return ProductMetadata{_currencies[place].ToText(price), _currencies[place].code, price};
}

// --- books ---

void Payment::Describe(engine::TypeBuilder& type) {
  type.Class<Payment>("vantor.TestStorePayment")
      .Field("transactionId", &Payment::transactionId)
      .Field("orderId", &Payment::orderId)
      .Field("productId", &Payment::productId)
      .Field("isConfirmed", &Payment::isConfirmed);
}

// Whether it is confirmed isn't part of it: each delivery has the same.
std::string Payment::Receipt() const {
  Payment payment = *this;
  payment.isConfirmed = false;
  return engine::ToJson(payment);
}

std::string TestStore::GetOrderId(const std::string& receipt) const {
  // The receipt is the payment itself as JSON, so the order id can be read back without looking
  // into the books.
  return receipt.empty() ? "" : engine::FromJson<Payment>(receipt).orderId;
}

std::vector<Payment> TestStore::ReadBooks() {
  const auto text = engine::ReadText(BooksFile());
  if (!text) return {};
  try {
    return engine::FromJson<Books>(*text).payments;
  } catch (const engine::FormatError& error) {  // a store that never opens again would be worse
    // The unreadable file stays on disk until the next WriteBooks replaces it.
    ZelLog::Error("The books of the test store begin anew: " + error.Message());
    return {};
  }
}

void TestStore::WriteBooks() const { engine::WriteFile(BooksFile(), engine::ToJson(Books{_payments})); }

// --- the start ---

void TestStore::Initialize(std::vector<IAPProduct> products, engine::Ref<IStoreListener> listener) {
  Open(std::move(products), std::move(listener)).Forget();
}

Task<> TestStore::Open(std::vector<IAPProduct> products, engine::Ref<IStoreListener> listener) {
  // Thanks to this wait the listener is never called from within Initialize. It may be gone a
  // frame later, hence the check that follows.
  co_await engine::NextFrame();
  if (!listener) co_return;
  const auto settings = TestStoreSettings::Instance();
  if (!IsReachable() || !settings) {
    listener->OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable, "The test store is closed.");
    co_return;
  }
  // Everything is loaded from scratch, so a second Initialize after a failure doesn't double
  // products or payments.
  _payments = ReadBooks();
  _products.clear();
  for (const IAPProduct& product : products) {
    // A product without a price is left out of _products and can't be found or bought.
    if (auto price = settings->FindPrice(product.ProductId())) {
      _products.push_back({.id = product.ProductId(), .metadata = *std::move(price)});
    }
  }
  // Moved only after the loop has read it. _sold also keeps the products without a price, and
  // IsKept looks up types there.
  _sold = std::move(products);
  _listener = listener;
  if (_products.empty()) {
    listener->OnInitializeFailed(InitializationFailureReason::NoProductsAvailable, "It sells none of them.");
    co_return;
  }
  // The listener has to know that the store is open before the first payment arrives.
  listener->OnInitialized();
  // As on platforms where players can't ask for what they have bought on another device.
  for (const Payment& payment : std::vector(_payments)) {
    // A confirmed consumable is spent and stays away. Unconfirmed payments come again, and what is
    // kept comes at every start, confirmed or not.
    if (!payment.isConfirmed || IsKept(payment)) Deliver(payment);
  }
}

StoreProduct* TestStore::Find(std::string_view productId) {
  const auto found = std::ranges::find(_products, productId, &StoreProduct::id);
  return found != _products.end() ? &*found : nullptr;
}
const StoreProduct* TestStore::FindProduct(std::string_view productId) const {
  return const_cast<TestStore*>(this)->Find(productId);
}

bool TestStore::IsKept(const Payment& payment) const {
  const auto sold = std::ranges::find(_sold, payment.productId, &IAPProduct::ProductId);
  // A product that is no longer in the list counts as not kept, so its confirmed payments aren't
  // delivered again.
  return sold != _sold.end() && sold->Type() != ProductType::Consumable;
}

// --- payments ---

Task<> TestStore::Sell(std::string productId) {
  co_await engine::NextFrame();
  const StoreProduct* found = FindProduct(productId);
  if (found == nullptr || !_listener) co_return;
  // The copy outlives the waits below, during which Open could refill _products and leave the
  // pointer dangling.
  StoreProduct product = *found;
  const auto refuse = [&](PurchaseFailureReason reason, std::string why) {
    // The listener is checked at each refusal, since it can vanish while the player is deciding.
    if (_listener) _listener->OnPurchaseFailed(product, {reason, std::move(why)});
  };
  using Reason = PurchaseFailureReason;
  if (!IsReachable()) co_return refuse(Reason::PurchasingUnavailable, "The test store can't be reached.");
  // Searched from the back, because a consumable may have many payments and only the latest
  // counts. If that one is unconfirmed, a new sale is refused even when all earlier ones are
  // confirmed.
  const auto last = std::ranges::find(_payments.rbegin(), _payments.rend(), productId, &Payment::productId);
  if (last != _payments.rend()) {
    // The search can't miss, as each entry of _products was made from one in _sold.
    const auto type = std::ranges::find(_sold, productId, &IAPProduct::ProductId)->Type();
    if (!last->isConfirmed) co_return refuse(Reason::ExistingPurchasePending, "It is paid already.");
    if (type != ProductType::Consumable) {
      // Only the local copy gets the earlier payment, so that the listener can recognise it. The
      // store's own product stays as it was.
      product.transactionId = last->transactionId;
      product.receipt = last->Receipt();
      co_return refuse(Reason::DuplicateTransaction, "The player has it.");
    }
  }

  const PaymentAnswer answer = co_await AskPlayer(productId);
  if (answer == PaymentAnswer::Cancel) co_return refuse(Reason::UserCancelled, "The player has changed his mind.");
  if (answer == PaymentAnswer::Decline) co_return refuse(Reason::PaymentDeclined, "The bank refuses.");
  // Asked again because the connection may have gone while the sheet was open. Nothing has been
  // written yet, so refusing costs the player nothing.
  if (!IsReachable()) co_return refuse(Reason::PurchasingUnavailable, "The test store can't be reached.");
  _payments.push_back(
      {.transactionId = engine::NewUuid(), .orderId = "TEST-" + engine::NewUuid(), .productId = productId});
  // Written before the delay: if the game ends while waiting, Open finds the payment unconfirmed
  // and delivers it.
  WriteBooks();
  // A copy, since further sales during the delay may move the elements of _payments.
  const Payment payment = _payments.back();
  if (const float delay = IAPConfig::Instance()->EditorTester().purchaseDelayedTime; delay > 0) {
    co_await engine::RealSeconds(delay);
  }
  Deliver(payment);
}

Task<PaymentAnswer> TestStore::AskPlayer(std::string productId) {
  const auto sheet = co_await engine::AssetLoader::Current().Instantiate("TestStoreSheet");
  const bool canDecline = IAPConfig::Instance()->EditorTester().fakeStoreUIMode == FakeStoreUIMode::DeveloperUser;
  const PaymentAnswer answer =
      co_await sheet->Get<TestStoreSheet>()->Ask(*TestStoreSettings::Instance(), productId, canDecline);
  // The sheet must live until Ask has answered, so it is released only now.
  engine::AssetLoader::Current().ReleaseInstance(sheet);
  co_return answer;
}

// Without a matching product or a listener the payment simply stays unconfirmed in the books, to
// be delivered by a later Open.
void TestStore::Deliver(const Payment& payment) {
  StoreProduct* product = Find(payment.productId);
  if (product == nullptr || !_listener) return;
  // The transaction has to stand in the product before the listener is called, because
  // ConfirmPendingPurchase finds the payment through it.
  product->transactionId = payment.transactionId;
  product->receipt = payment.Receipt();
  // The listener gets a copy, so its data stays whole even if it confirms the payment during the
  // call and the fields here are cleared.
  if (_listener->ProcessPurchase(StoreProduct(*product)) == PurchaseProcessingResult::Complete) {
    ConfirmPendingPurchase(payment.productId);
  }
}

void TestStore::ConfirmPendingPurchase(const std::string& productId) {
  StoreProduct* product = Find(productId);
  if (product == nullptr || product->transactionId.empty()) return;
  // Taking the id out makes a second confirmation of the same delivery return early above.
  const std::string transactionId = std::exchange(product->transactionId, {});
  product->receipt.clear();
  std::ranges::find(_payments, transactionId, &Payment::transactionId)->isConfirmed = true;
  WriteBooks();
}

Task<std::string> TestStore::RestoreTransactions() {
  co_await engine::NextFrame();
  for (const Payment& payment : std::vector(_payments)) {
    // Consumables are passed over even when unconfirmed; those come back through Open.
    if (IsKept(payment)) Deliver(payment);
  }
  // Empty means that nothing failed. A listener that answers Pending doesn't change this.
  co_return "";
}

}  // namespace vantor

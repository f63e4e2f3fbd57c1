#pragma once

#include "engine/content/DataAsset.h"
#include "shop/purchases/IStore.h"

namespace vantor {

// What the test store shows and asks for.
class TestStoreSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<TestStoreSettings> Instance();

  struct Currency {
    static void Describe(engine::TypeBuilder& type);
    std::string ToText(double price) const;

    std::string code;
    std::string price;  // a template, such as "${0:F2}"
    bool hasDecimalComma = false;
  };
  struct Product {
    static void Describe(engine::TypeBuilder& type);
    std::string id, name, picture;
    std::vector<double> prices;  // in the order of the currencies
  };

  // None for what isn't sold in this region. One with a currency that isn't listed pays in the first.
  std::optional<ProductMetadata> FindPrice(std::string_view productId) const;
  const Product* Find(std::string_view productId) const;

 private:
  std::vector<Currency> _currencies;
  std::vector<Product> _products;
};

ENGINE_ENUM(PaymentAnswer, Buy, Cancel, Decline);

// Stands for the store of the platform. Players see its payment sheet, and no money moves. Like a real one on its
// servers it keeps books of its own: what was paid outlasts the game, and is delivered at each start until it is
// confirmed.
class TestStore : public IStore {
 public:
  struct Payment {
    static void Describe(engine::TypeBuilder& type);
    std::string Receipt() const;

    std::string transactionId, orderId, productId;
    bool isConfirmed = false;
  };

  bool IsReachable() const override { return true; }
  void Initialize(std::vector<IAPProduct> products, engine::Ref<IStoreListener> listener) override;
  const StoreProduct* FindProduct(std::string_view productId) const override;
  void InitiatePurchase(const std::string& productId) override { Sell(productId).Forget(); }
  void ConfirmPendingPurchase(const std::string& productId) override;
  engine::Task<std::string> RestoreTransactions() override;
  std::string GetOrderId(const std::string& receipt) const override;

  // Everything that was ever paid.
  static std::vector<Payment> ReadBooks();

 protected:
  virtual engine::Task<PaymentAnswer> AskPlayer(std::string productId);
  virtual void Deliver(const Payment& payment);

 private:
  engine::Task<> Open(std::vector<IAPProduct> products, engine::Ref<IStoreListener> listener);
  engine::Task<> Sell(std::string productId);
  StoreProduct* Find(std::string_view productId);
  bool IsKept(const Payment& payment) const;  // players have its goods for good
  void WriteBooks() const;

  engine::Ref<IStoreListener> _listener;
  std::vector<IAPProduct> _sold;
  std::vector<StoreProduct> _products;
  std::vector<Payment> _payments;
};

}  // namespace vantor

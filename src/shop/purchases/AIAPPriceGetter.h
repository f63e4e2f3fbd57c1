#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class IAPService;

// A label that waits until the store has told its prices. While it waits it shows its loading text.
class AIAPPriceLabel : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void SetText(std::string text) = 0;
  virtual void UpdatePrice(const IAPService& iap) = 0;

 private:
  void Initialize();
  void ProductsLoaded();

  std::string _loadingText;
  engine::Ref<IAPService> _iapService;
};

// The price of one product: 2.99 USD.
class AIAPPriceGetter : public AIAPPriceLabel {
 public:
  static void Describe(engine::TypeBuilder& type);
  float Price = 0;  // the last one shown

 protected:
  void UpdatePrice(const IAPService& iap) override;

 private:
  std::string _productId;
};

// In the label beside it.
class TMPIAPPriceGetter : public AIAPPriceGetter {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void SetText(std::string text) override;
};

// What several products cost together. Old screens have it; new ones take the other.
class IAPTextPriceGetter : public AIAPPriceLabel {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void SetText(std::string newText) override;
  void UpdatePrice(const IAPService& iap) override;

 private:
  std::vector<std::string> productIds;
  std::string errorText;
  engine::Ref<engine::Label> text;
};

}  // namespace vantor

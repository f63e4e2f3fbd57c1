#pragma once

#include <string>

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Stored as these numbers. One that isn't consumed is bought once, and the store remembers it for ever.
ENGINE_ENUM(ProductType, Consumable, NonConsumable, Subscription);

// Something that the game sells for money.
class IAPProduct {
 public:
  static void Describe(engine::TypeBuilder& type);
  IAPProduct() = default;
  explicit IAPProduct(std::string id, ProductType type = ProductType::Consumable);

  const std::string& ProductId() const { return _id; }
  ProductType Type() const { return _type; }
  void SetType(ProductType type) { _type = type; }
  const std::string& AndroidBundleId() const { return _androidBundleId; }
  const std::string& IosBundleId() const { return _iosBundleId; }
  // By which the store of this device knows it; empty where there is none.
  const std::string& BundleId() const;

 private:
  std::string _id;
  ProductType _type = ProductType::Consumable;
  std::string _androidBundleId, _iosBundleId;
};

}  // namespace vantor

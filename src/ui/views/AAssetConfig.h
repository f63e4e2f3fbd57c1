#pragma once

#include <string>

#include "engine/base/Event.h"

namespace vantor {
class AnalyticsContext;

// Says which view to show and what it shows. Each view has a configuration class of its own, with the data that it
// fills itself from; the object that a caller hands over goes on into the view.
class AAssetConfig : public engine::Shared {
 public:
  // Raised by the view around its animations.
  engine::Event<void()> OnShowStarted, OnShowEnded, OnHideStarted, OnHideEnded;

  virtual std::string PrefabAddress() const = 0;
  // Whether the view stays after it was hidden, for the next configuration with its key.
  virtual bool IsReusable() const = 0;
  // Tells views apart that share an address.
  virtual std::string ConfigId() const { return {}; }
  // The identity of the view.
  std::string Key() const;

  // The view's name in analytics events, and what its own events tell besides.
  virtual std::string AnalyticsId() const { return Key(); }
  virtual void AppendAnalyticsContext(AnalyticsContext& parameters) const {}
};

// For views that need no data.
class GenericAssetConfig : public AAssetConfig {
 public:
  explicit GenericAssetConfig(std::string prefabAddress, bool isReusable = false, std::string itemId = {})
      : _prefabAddress(std::move(prefabAddress)), _isReusable(isReusable), _itemId(std::move(itemId)) {}

  std::string PrefabAddress() const override { return _prefabAddress; }
  bool IsReusable() const override { return _isReusable; }
  std::string ConfigId() const override { return _itemId; }
  const std::string& ItemId() const noexcept { return _itemId; }

 private:
  std::string _prefabAddress;
  bool _isReusable;
  std::string _itemId;
};

}  // namespace vantor

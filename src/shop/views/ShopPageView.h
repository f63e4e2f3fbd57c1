#pragma once

#include "ui/views/Views.h"

namespace vantor {

struct ShopPageConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "ShopPageView"; }
  bool IsReusable() const override { return false; }
};

// A page for the widgets of the shop, without one of its offers.
class ShopPageView : public ZelTweenAnimatedPageView<ShopPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor

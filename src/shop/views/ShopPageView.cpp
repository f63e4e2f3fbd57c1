/*
 * Describes the shop page to the type system, with IPage as base.
 */
#include "shop/views/ShopPageView.h"

#include "engine/types/Describe.h"

namespace vantor {

void ShopPageView::Describe(engine::TypeBuilder& type) {
  type.Class<ShopPageView>("Meta.Shop.UI.ShopPageView").Base<IPage>();
}

}  // namespace vantor

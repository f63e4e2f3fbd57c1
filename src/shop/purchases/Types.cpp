/*
 * Adds the components, settings and converters of the shop's purchases to the engine's type
 * registry in one call, which has to come before anything looks them up there.
 */
#include "shop/purchases/AIAPPriceGetter.h"
#include "shop/purchases/AIAPPurchaseButton.h"
#include "shop/purchases/IAPDeviseConverter.h"
#include "shop/purchases/IAPManagerDebug.h"
#include "shop/purchases/IAPService.h"
#include "shop/purchases/TestStore.h"
#include "shop/purchases/TestStoreSheet.h"

namespace vantor {

void RegisterShopPurchasesTypes() {
  engine::TypeRegistry::Current()
      .Add<IAPService, IAPConfig, IAPDeviseConverter, IAPManagerDebug, TMPIAPButton, TMPIAPPriceGetter,
           IAPTextPriceGetter, TestStoreSettings, TestStoreSheet>();
}

}  // namespace vantor

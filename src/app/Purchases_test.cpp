/*
 * Buys a product in the running game through a page of prices that is laid over it, with the test
 * store in place of a real one. The page is tapped like a player would, up to the sheet that
 * confirms the payment.
 */
#include "app/Testing.h"
#include "engine/interface/Canvas.h"
#include "engine/types/Records.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "shop/purchases/IAPService.h"

namespace vantor {
namespace {

using namespace engine;

class PurchasesTest : public PlayedGame {};

TEST_F(PurchasesTest, TheRunningGameSells) {
  // The products have to be in the config before Start(), as the services read it then.
  FromJsonOver(R"({"products": [{"_id": "starter_pack"}, {"_id": "stamps_small"}, {"_id": "stamps_medium"},
                                {"_id": "stamps_large"}]})",
               *Content::Current().Load<IAPConfig>("ZelkorServices/IAP/IAP"));
  Start();
  AwaitElement("AbilityButton");
  Canvas& canvas = SceneObject::CreateRect("Shop")->Add<Canvas>();
  // Puts the page above the game's own screens, so that the taps reach it.
  canvas.SetSortingOrder(500);
  Content::Current().Load<Template>("showcase/Prices")->Instantiate(&canvas.Transform());
  Await([] { return Shows("$0.99"); });
  Tap("stamps_small/Buy");
  Await([] { return Shows("Test store: no money moves"); });
  Tap("TestStoreSheet/Sheet/Buy");
  Await([] { return Get<PlayerInventoryService>()->GetQuantity("iap.count") == 1; });
  // Paid but not handed out yet, so exactly one purchase is waiting.
  EXPECT_EQ(Get<IAPService>()->ProcessPendingPurchases().size(), 1u);
}

}  // namespace
}  // namespace vantor

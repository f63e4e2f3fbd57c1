// When the game asks for a rating. The picture is saved where tests keep theirs, as rating.png.
#include "app/StationTesting.h"
#include "inventory/requirements/ComparatorRequirementDto.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "meta/prompts/RatingPopUpService.h"

namespace vantor {
namespace {

using RatingTest = StationTest;

TEST_F(RatingTest, IsAskedForAfterTheVictoryThatMakesItsRequirementValid) {
  engine::Content::Current().Load<RatingSettings>(RatingSettings::ADDRESS)->storeHost = "store.example";
  // Makes the requirement valid from stage 1 on, so a single victory is enough. Injected during
  // the run, before that victory.
  Get<RequirementsService>()->InjectRequirement(IntComparatorRequirementDto(
      "rating_popup", "inventory", "", ResourceKeys::currentStage, Comparator::GREATER_THAN_OR_EQUAL, 1));
  test.Seconds(1);
  EXPECT_FALSE(HasElement("Remind"));
  EXPECT_EQ(Get<PlayerInventoryService>()->GetQuantity("rating_popup_times_shown"), 1);
  // Tests needn't draw everything; this is turned on before the popup comes, so that the picture
  // shows it as a player sees it.
  engine::Rendering::Current().SetDrawsForFeatures(true);
  // The train can't be lost, so the run ends with the victory that the popup waits for.
  Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  AwaitElement("Remind");
  test.Seconds(1);
  TakePicture("rating");
  // The popup has to be answered before the way home is free.
  Tap("Remind");
  GoHome();
}

}  // namespace
}  // namespace vantor

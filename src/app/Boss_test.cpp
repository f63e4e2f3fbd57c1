// Old Tangle, whom the player meets at the end of a chapter.
#include "app/Testing.h"

namespace vantor {
namespace {

using P = EntityParameters;

// Expects the boss to keep within 8 units of the train for as long as he is watched.
class BossTest : public PlayedGame {
 protected:
  // Searches the enemies anew on each call and returns null while he isn't among them, so check
  // the result before using it.
  static EntityController* Boss() {
    for (EntityController& burr : Get<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
      if (burr.Id() == "oldTangle") return &burr;
    }
    return nullptr;
  }
};

TEST_F(BossTest, StaysWithTheLocomotive) {
  config->level_design.stages[0].stagePools = {"tiles/Start", "tiles/Light", "tiles/Boss",
                                               "tiles/Full",  "tiles/Full",  "tiles/Station"};
  config->level_design.stages[0].enemyLevel = 13;  // he lives longer than it takes
  Start();
  AwaitElement("Pause");
  // The train has to outlast the 1 + 5 + 15 seconds that follow.
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  Await([] { return Boss() != nullptr; }, "the boss");
  test.Seconds(1);
  EXPECT_TRUE(Shows("Old Tangle is on the line."));
  test.Seconds(5);
  TakePicture("boss");
  for (int second = 0; second < 15; ++second) {
    // ASSERT ends the test here, before the next line could follow a null pointer.
    ASSERT_NE(Boss(), nullptr);
    const engine::Vector3 way = Boss()->TargetPosition() - Train()->TargetPosition();
    EXPECT_LT(way.Length(), 8) << "after " << second << " s";
    test.Seconds(1);
  }
}

}  // namespace
}  // namespace vantor

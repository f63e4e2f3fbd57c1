/*
 * Starts the game with spoilt settings and checks that the player still gets something to play.
 * Each test does the damage first and calls Start() after it, as the game reads its settings on
 * the way up. One expects a normal run in spite of wrong values from the server; the other expects
 * an offer to retry, which works once the cause is gone.
 */
#include "app/Testing.h"
#include "assets/pools/PoolServiceConfig.h"
#include "configuration/remote/RemoteSettingsConfig.h"

namespace vantor {
namespace {

class SettingsTest : public PlayedGame {
 protected:
  // Runs before the destructor of the base class, which thus finds an empty log.
  ~SettingsTest() override { test.log.clear(); }  // each mistake is told there
};

// What only one reader minds costs the player nothing else.
TEST_F(SettingsTest, WrongValuesOfTheServerLeaveAGameToPlay) {
  // Wrong entries of several sorts: text where an object belongs, a group that contains itself,
  // unknown units, negative amounts, and numbers that can be read but are far too large for a
  // date.
  RemoteSettingsConfig::Instance()->defaultBaselineData = SettingsDocument::Parse(R"({
    "requirements": {
      "requirements": ["x", null, {"requirementId": "a", "requirementType": "calendar", "comparator": "<",
        "startDate": "9999-12-31", "cycle": {"unit": "years", "quantity": 2000000000}}],
      "requirementGroups": ["x", {"groupId": "g", "subItems": ["g"]}]},
    "scheduler": {
      "segments": ["x"], "schedules": ["x", {"id": "e", "frequency": {"unit": "weeks", "quantity": -1}}],
      "abTests": ["x", {"abTestId": "t", "abGroupId": "g", "weight": -3}]},
    "periodic_resources": {"resources": ["x",
      {"resourceId": "chest", "frequency": {"unit": "fortnights", "quantity": 1}},
      {"resourceId": "key", "frequency": {"unit": "days", "quantity": 2000000000}}]},
    "resources_catalogue": {"resources": ["x", {"resourceId": "gold", "initialQuantity": "many"}]},
    "launch_heartbeat": {"configs": [{"secondsBetweenHeartbeats": 0}, "x"]},
    "iap_manager": {"products": "x"},
    "economy": {"currencies": ["x"], "scheduledResetParameters": ["x"],
                "rewards": ["x", {"id": "r", "group": "Currency", "parameter1": "gems", "parameter2": "one"}]},
    "combat": {"common": {"initialEntities": "x"}, "gameplayInitialConditions": [{"id": "x", "initialValue": 1}]},
    "level_design": {"chapters": []},
    "equipment": 7})");
  Start();
  AwaitElement("AbilityButton");
  // Also those whose own section is wrong must come up.
  for (const auto& service : ServicesManager::Instance().Services()) {
    EXPECT_EQ(service->Status(), ServiceStatus::SUCCESS) << service->Name();
  }
}

TEST_F(SettingsTest, WhoseRunCantBeginIsOfferedAnotherStart) {
  auto& pools = PoolServiceConfig::Instance()->PoolConfigs;
  pools.push_back(pools.front());  // which can't be told apart
  Start();
  Await([] { return Shows("Red signal!"); }, "the offer");
  // Before the tap, so the second start finds pools that can be told apart. It also leaves the
  // shared config as it was.
  pools.pop_back();
  test.Seconds(1);
  Tap("Retry");
  AwaitElement("Play");
  EXPECT_FALSE(test.Logged("absent reference"));
}

}  // namespace
}  // namespace vantor

/*
 * Checks what a change of health brings about: feedback, camera impulses, sparks, the health bar
 * and the numbers over the entity's head. The fixture mounts small templates and a pool
 * configuration, builds the entity from them and gives it 100 of 100 health. The tests then change
 * that health, let frames or seconds pass where needed, and look at the scene.
 */
#include "entities/look/DamageListener.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableVFX.h"
#include "engine/cameras/CameraImpulse.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "entities/look/DamageLabel.h"
#include "entities/look/ProceduralFillView.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"
#include "framework/managers/Managers.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// The sparks need a loss of at least 0.2 of the maximum, so 30 of 100 brings them and 5 doesn't.
// The scale feedback lasts 0.1 s, short enough for a test to wait until it is over. No fraction
// for full intensity is given, so the 0.1 from the header holds.
constexpr const char* kBurr = R"({"name": "Burr", "components": [
    {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "burr"}},
    {"type": "engine.FeedbackPlayer", "feedbacks": [{"type": "engine.PropertyFeedback", "property": "scale", "duration": 0.1},
                                                          {"type": "engine.CameraImpulse", "velocity": [0, 4, 0]}]},
    {"type": "vantor.DamageListener", "_damageFeedback": "#", "_damageLabelPrefab": "Numbers", "_damageLabelParent": "#",
     "_damageFeedbackRanges": [{"healthFractionRange": [0.2, 1], "vfx": {"_prefab": "Spark"}}]}],
  "children": [{"name": "Bar", "id": "bar", "rect": {}, "components": [{"type": "engine.CanvasGroup"},
    {"type": "vantor.ProceduralFillView", "_canvasGroup": "#bar", "_foreground": "#bar/Fill", "_hideWhenFull": true,
     "_parameter": {"Name": "CURRENT_HEALTH"}, "_maxParameter": {"Name": "MAX_HEALTH"}}],
    "children": [{"name": "Fill", "rect": {}, "components": [{"type": "engine.Image"}]}]}]})";
// There is a heal type but no default one: damage without a type then runs under null and healing
// under a real type, which keeps their numbers apart. Lanes are 2 apart.
constexpr const char* kNumbers = R"({"name": "Numbers", "id": "numbers", "rect": {}, "components": [
    {"type": "vantor.DamageLabelContainer", "_healType": {}, "_damageLabelAddressable": {"_prefab": "Number"}, "_labelParent": "#numbers", "_laneHeight": 2}]})";
// Rises for 0.5 s and fades for 0.2 s; the test of the numbers picks its moment by that.
constexpr const char* kNumber = R"({"name": "Number", "id": "number", "rect": {}, "components": [
    {"type": "engine.CanvasGroup"},
    {"type": "vantor.DamageLabel", "_text": "#text", "_canvasGroup": "#number", "_initialTextAnchor": "#number",
     "_finalTextAnchor": "#end", "_textMoveDuration": 0.5, "_disappearingDuration": 0.2}],
  "children": [{"name": "End", "id": "end", "rect": {"anchoredPosition": [0, 50]}},
               {"name": "Text", "id": "text", "rect": {}, "components": [{"type": "engine.Label"}]}]})";

class DamageListenerTest : public testing::Test {
 protected:
  DamageListenerTest() {
    test.Put("Burr.template.json", std::string(kBurr));
    test.Put("Numbers.template.json", kNumbers);
    test.Put("Number.template.json", kNumber);
    test.Put("Spark.template.json", R"({"name": "Spark", "components": [{"type": "PoolingSystem.PoolableVFX"}]})");
    test.Put("PoolServiceConfig.asset.json",
             R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [
                 {"prefab": "Number", "maxSize": 10}, {"prefab": "Spark", "maxSize": 10}]})");
    test.Mount();
    Serve<ManagersLocatorService>(test);
    SceneObject::Create("Pools")->Add<ObjectPoolingManager>();
    const auto object = Content::Current().Load<Template>("Burr")->Instantiate();
    EXPECT_EQ(test.TakeLog(), std::vector<std::string>{});
    burr = &object->Get<EntityView>()->Controller();
    // Service changes show no feedback, so filling up the health leaves neither a heal number nor
    // a running player.
    burr->SetParameter(P::MAX_HEALTH, 100, ParameterChangeInfo::Service());
    burr->SetParameter(P::CURRENT_HEALTH, 100, ParameterChangeInfo::Service());
  }
  void Hit(float damage) { burr->AddParameter(P::CURRENT_HEALTH, -damage); }

  TestEntities test;
  EntityController* burr = nullptr;
};

TEST_F(DamageListenerTest, HitsAreFeltAndTheBarFollows) {
  test.Frames(2);
  const auto player = burr->View()->Owner().Get<FeedbackPlayer>();
  const auto bar = SceneWorld::Current().FindByName("Bar")->Get<CanvasGroup>();
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(bar->Alpha(), 0);
  Hit(5);
  EXPECT_TRUE(player->IsPlaying());
  // 5 of 100 is 0.05, half of the 0.1 that plays at full.
  EXPECT_FLOAT_EQ(player->Intensity(), 0.5f);
  test.Seconds(0.5);
  EXPECT_EQ(bar->Alpha(), 1);

  burr->AddParameter(P::CURRENT_HEALTH, -5, ParameterChangeInfo::Service());
  // The first play ended during the wait, so a player running now would have been started by the
  // service change.
  EXPECT_FALSE(player->IsPlaying());

  // Cameras are pushed the way of the hit, as strongly as ever. What comes from nowhere takes nothing from that.
  const auto impulse = player->Find<CameraImpulse>()[0];
  // The zero way in the middle must leave (4, 0, 0) as it is; were it written, the last hit would
  // find no strength and use 1 instead of 4.
  for (const Vector3 way : {Vector3(1, 0, 0), kZero, Vector3(0, 0, -1)}) {
    burr->AddParameter(P::CURRENT_HEALTH, -5, ParameterChangeInfo().HitRay({}, way));
    EXPECT_NEAR(impulse->velocity.Length(), 4, 1e-4f);
  }
  EXPECT_LT(impulse->velocity.z, -3.9f);
  burr->EventDispatcher()->Raise(DoResetEntityEvent{});
  test.Frames(2);
}

TEST_F(DamageListenerTest, SparksFlyFromWhereItWasHit) {
  burr->Transforms().root->SetPosition({7, 0, 0});
  const struct {
    // The second case has no direction, so its point is ignored and the sparks appear at the
    // entity's own position.
    Vector3 point, way, sparks;
  } cases[] = {{{6, 1, 0}, {1, 0, 0}, {6, 1, 0}}, {{}, {}, {7, 0, 0}}};  // a shot, and a fire
  for (const auto& [point, way, sparks] : cases) {
    burr->AddParameter(P::CURRENT_HEALTH, -30, ParameterChangeInfo().HitRay(point, way));
    test.Frames(2);
    const auto spark = SceneWorld::Current().FindFirst<PoolableVFX>();
    ASSERT_TRUE(spark);
    EXPECT_EQ(spark->Transform().Position(), sparks);
  }
}

TEST_F(DamageListenerTest, ABarFromThePoolNeverShowsSomebodyElse) {
  const auto bar = SceneWorld::Current().FindByName("Bar")->Get<ProceduralFillView>();
  Hit(50);
  test.Frames(2);
  EXPECT_EQ(bar->Get<CanvasGroup>()->Alpha(), 1);
  // The bar goes back at half health and comes out at full: its alpha of 1 from before must not be
  // seen, not even until the next frame.
  bar->OnRelease();
  burr->SetParameter(P::CURRENT_HEALTH, 100, ParameterChangeInfo::Service());
  bar->OnGet();
  EXPECT_EQ(bar->Get<CanvasGroup>()->Alpha(), 0) << "before its first frame";
  burr->EventDispatcher()->Raise(DoResetEntityEvent{});
  test.Frames(2);
}

TEST_F(DamageListenerTest, ANumberSumsUpWhatComesWhileItRises) {
  const auto numbers = [] {
    std::vector<std::string> texts;
    for (const auto& label : SceneWorld::Current().FindAll<DamageLabel>()) {
      // Labels that wait in the pool may still be found in the scene, so only those in use count.
      if (label->IsHandedOut()) texts.push_back(label->GetInChildren<Label>()->Text());
    }
    std::ranges::sort(texts);
    return texts;
  };
  using Texts = std::vector<std::string>;
  Hit(12);
  Hit(7.5f);
  burr->AddParameter(P::CURRENT_HEALTH, -9, ParameterChangeInfo::Service());
  test.Frames(2);
  // 12 + 7.5 is 19.5, shown without its fraction, and the service change of 9 adds nothing.
  EXPECT_EQ(numbers(), Texts{"19"});
  Hit(-5);
  test.Frames(2);
  // The texts are sorted as strings, where a plus sign stands before the digits.
  EXPECT_EQ(numbers(), (Texts{"+5", "19"}));
  std::set<float> places;
  for (const auto& label : SceneWorld::Current().FindAll<DamageLabel>()) {
    if (label->IsHandedOut()) places.insert(label->Transform().LocalPosition().y);
  }
  EXPECT_EQ(places, (std::set<float>{0, 2})) << "one over the other can't be read";

  // Past the 0.5 s of rising but still within the 0.2 s of fading. Fading numbers take no more, so
  // the 1 gets a label of its own.
  test.Seconds(0.55);
  Hit(1);  // while the others fade
  test.Frames(2);
  EXPECT_EQ(numbers(), (Texts{"+5", "1", "19"}));
  burr->EventDispatcher()->Raise(DoResetEntityEvent{});
  test.Frames(2);
  EXPECT_EQ(numbers(), Texts());
}

}  // namespace
}  // namespace vantor

/*
 * Runs the radar from a template written as text, on a straight track. Lay sets the length of the
 * track, Mark spawns something for the config to find, and Slots reads the strip back as a short
 * string. One test checks where markers and waypoints go, the other the percentage and the
 * movement of the strip.
 */
#include "screens/hud/GameplayProgressBarRadar.h"

#include <gtest/gtest.h>

#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/interface/Label.h"
#include "entities/model/Testing.h"
#include "world/level/LevelEvents.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// The names after "#" are the ids of the children below. _scaleFactor keeps its default of 1, so x
// on the strip equals metres of track. The config looks for the UPGRADE group, which is what Mark
// spawns.
constexpr const char* kStrip = R"({"name": "Way", "rect": {}, "components": [
    {"type": "Zelkor.UI.GameplayProgressBarRadar", "_progressText": "#text", "_progressContent": "#strip",
     "_markerPrefab": "Marker", "_defaultWaypointPrefab": "Waypoint", "_config": {
       "type": "Zelkor.UI.GameplayProgressBarConfigSO", "_distanceBetweenDefaultWaypoints": 100,
       "_defaultWaypointAfterFinishCount": 2, "_markersData": [
         {"targetBehaviour": {"_targetBehaviours": [{"type": "vantor.GroupTargetBehaviourSO", "_groups": ["UPGRADE"]}]}}]}}],
  "children": [{"name": "Text", "id": "text", "rect": {}, "components": [{"type": "engine.Label"}]},
               {"name": "Strip", "id": "strip", "rect": {}}]})";

// 300 m of track, and a strip with a slot for every 100 of them.
struct RadarTest : testing::Test {
  RadarTest() {
    test.Put("Way.template.json", kStrip);
    for (const std::string name : {"Marker", "Waypoint"}) {
      test.Put(name + ".template.json",
               R"({"name": ")" + name + R"(", "rect": {}, "components": [{"type": "engine.Image"}]})");
    }
    test.Mount();
    SceneObject::Create("Railways")->Add<RailwaysController>();
    way = Content::Current().Load<Template>("Way")->Instantiate();
    // Anything logged while the template loads fails the test at once.
    EXPECT_EQ(test.TakeLog(), std::vector<std::string>{});
  }
  void Lay(float length) {
    const Vector3 tangent{0, 0, length / 3};
    test.bus->Raise(RailwaysUpdated{
        RailwaysData({{{}, {{{{}, -tangent, tangent, {}}, {{0, 0, length}, -tangent, tangent, {}}}, false}}})});
  }
  // Stands 3 to the side of the track, so it is found by the nearest point on it. The strip shows
  // it only after the next LevelTilesActualized.
  void Mark(float position) {
    test.Spawn<>(test.Config("suitcase", EEntityGroup::UPGRADE)).View()->Transform().SetPosition({3, 0, position});
  }
  // Such as "W0 M100": a waypoint at 0, then a marker.
  std::string Slots() const {
    // Children are read in the order in which they were placed, so the string checks that order as
    // well.
    std::string slots;
    for (const Transform* slot : way->Transform().Find("Strip")->Children()) {
      const float x = slot->Owner().RectTransform()->AnchoredPosition().x;
      slots += Format("{0}{1} ", slot->Owner().Name().substr(0, 1), static_cast<int>(x));
    }
    return slots;
  }

  TestEntities test;
  Ref<SceneObject> way;
};

TEST_F(RadarTest, MarksWhatWaitsInTheNearestSlot) {
  Lay(300);
  // The finish is slot 3, and the two waypoints from there on are 300 and 400.
  EXPECT_EQ(Slots(), "W0 W100 W200 W300 W400 ");
  Mark(240);
  Mark(900);  // beyond the end
  test.bus->Raise(LevelTilesActualized{});
  // 240 goes to slot 2, and 900 is clamped to 300, slot 3.
  EXPECT_EQ(Slots(), "W0 W100 M200 M300 W400 ");
  Mark(210);
  test.bus->Raise(LevelTilesActualized{});
  // 210 and 240 share slot 2; the second marker neither pushes the first aside nor adds a
  // waypoint.
  EXPECT_EQ(Slots(), "W0 W100 M200 M200 M300 W400 ");
}

TEST_F(RadarTest, TellsTheWayFromWhereTheTrainBegan) {
  Lay(300);
  EntityController& train = test.Spawn<>(test.Config("train", EEntityGroup::PLAYER));
  test.entities->SetPlayerEntity(&train);
  // The first case sets the start at 50, which leaves 250 to go. 40 lies behind it and gives 0,
  // 175 is halfway, 299.9 is 99.96 percent, and the full 100 at 300 is capped to 99.
  const struct {
    float position;
    const char* text;
  } cases[] = {{50, "00%"}, {40, "00%"}, {175, "50%"}, {299.9f, "99%"}, {300, "99%"}};
  for (const auto& [position, text] : cases) {
    train.SetParameter(P::CURRENT_POSITION, position);
    test.Frames();
    EXPECT_EQ(way->Transform().Find("Text")->Get<Label>()->Text(), text) << position;
    // The strip follows the position itself, also at 40, where the percentage is clamped.
    EXPECT_EQ(way->Transform().Find("Strip")->Owner().RectTransform()->AnchoredPosition().x, -position);
  }
}

}  // namespace
}  // namespace vantor

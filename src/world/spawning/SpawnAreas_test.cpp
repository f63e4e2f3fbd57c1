/*
 * Checks where the three spawn areas put their points. Points fills an area from JSON, as content
 * would, and asks it for positions below a real spawner object; Text turns these into a short
 * string that exact layouts are compared with. Spiral, rings, lines and anchors have fixed
 * results, while random points are only checked against the bounds of their sector. The last test
 * counts what Validate tells.
 */
#include "world/spawning/SpawnAreas.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using namespace engine;

// Fields that the JSON leaves out keep the defaults of the class, so "{}" tests the area as it is
// declared.
template <class Area>
std::vector<Vector3> Points(const char* fields, int amount, const SceneObject& spawner) {
  Area area;
  RecordFromJson(TypeInfoOf<Area>(), &area, fields);
  return area.GetLocalSpawnPositions(amount, spawner.Transform());
}

// x and z in hundredths.
std::string Text(const std::vector<Vector3>& points) {
  std::string text;
  for (const Vector3& point : points) {
    // Rounding to whole hundredths hides float noise, and a small negative value prints as 0
    // instead of -0.
    text += (text.empty() ? "" : " ") + std::to_string(std::lround(point.x * 100)) + "," +
            std::to_string(std::lround(point.z * 100));
  }
  return text;
}

TEST(SpawnAreasTest, PlacePointsInOrder) {
  TestApp app;
  const Ref<SceneObject> spawner = SceneObject::Create("spawner");
  const auto circle = [&](const char* fields, int amount) {
    return Text(Points<EntitySpawnerCircleArea>(fields, amount, *spawner));
  };
  const auto grid = [&](const char* fields, int amount) {
    return Text(Points<EntitySpawnerRectArea>(fields, amount, *spawner));
  };
  // 354 is 5 * sqrt(0.5): a single point lies on the radius that halves the disc's area, not at
  // half the radius.
  EXPECT_EQ(circle(R"({"_distributionMode": "DeterministicFibonacci"})", 1), "0,-354");
  // Equal radii leave one ring. Four points stand in the middles of four steps of 90 degrees, at
  // -135, -45, 45 and 135, and 3 * sin(45) is 2.12. Negative angles come first and lie to the
  // right, at positive x.
  EXPECT_EQ(circle(R"({"_innerRadius": 3, "_outerRadius": 3, "_distributionMode": "DeterministicPolarGrid"})", 4),
            "212,-212 212,212 -212,212 -212,-212");
  EXPECT_EQ(circle(R"({"_angleRange": [0, 90], "_innerRadius": 3, "_outerRadius": 3,
                       "_distributionMode": "DeterministicFibonacci"})",
                   1),
            "-212,212");
  EXPECT_EQ(circle("{}", 0), "");
  // 7 is none of the modes, and gives no points instead of a fallback.
  EXPECT_EQ(circle(R"({"_distributionMode": 7})", 3), "");

  // Five fill the first line; the other two are centred at -0.5 and 0.5. The two lines lie half a
  // unit before and behind the spawner.
  EXPECT_EQ(grid("{}", 7), "-200,-50 -100,-50 0,-50 100,-50 200,-50 -50,50 50,50");
  EXPECT_EQ(grid(R"({"_byRow": false, "_useTwoDistances": true, "_secondaryDistanceBetweenEntities": 2})", 7),
            "-100,-200 -100,-100 -100,0 -100,100 -100,200 100,-50 100,50");
  EXPECT_EQ(grid("{}", 2), "-50,0 50,0");
  EXPECT_EQ(grid("{}", 0), "");
}

TEST(SpawnAreasTest, RingsAreAsDenseEverywhere) {
  TestApp app;
  const Ref<SceneObject> spawner = SceneObject::Create("spawner");
  const char* disc = R"({"_outerRadius": 2, "_distributionMode": "DeterministicPolarGrid"})";
  std::vector<float> radii;
  for (const Vector3& point : Points<EntitySpawnerCircleArea>(disc, 7, *spawner)) radii.push_back(point.Length());
  ASSERT_EQ(radii.size(), 7u);
  // Two rings of width 1 have their middles at 0.5 and 1.5; one point goes to the inner ring and
  // six to the outer.
  EXPECT_NEAR(radii.front(), 0.5f, 1e-4);
  for (size_t i = 1; i < radii.size(); ++i) EXPECT_NEAR(radii[i], 1.5f, 1e-4);

  // Every amount is kept, whatever the area and the spacing are.
  for (const char* area : {R"({"_distributionMode": 2})", R"({"_distributionMode": 2, "_minSpacing": 3})",
                           R"({"_distributionMode": 2, "_innerRadius": 4.9, "_angleRange": [-20, 45]})"}) {
    for (int amount = 1; amount < 60; ++amount) {
      EXPECT_EQ(Points<EntitySpawnerCircleArea>(area, amount, *spawner).size(), static_cast<size_t>(amount));
    }
  }
}

TEST(SpawnAreasTest, RandomPointsStayInTheirSector) {
  TestApp app;
  const Ref<SceneObject> spawner = SceneObject::Create("spawner");
  const char* sector = R"({"_innerRadius": 2, "_outerRadius": 4, "_angleRange": [-90, 0]})";
  for (const Vector3& point : Points<EntitySpawnerCircleArea>(sector, 200, *spawner)) {
    // From -90 to 0 degrees is the quarter in front and to the right, so neither x nor z may be
    // negative beyond rounding.
    EXPECT_TRUE(point.x > -1e-4 && point.z > -1e-4 && point.Length() > 1.999f && point.Length() < 4.001f);
  }
}

TEST(SpawnAreasTest, AnchorsAreTheLeavesOfTheTree) {
  TestApp app;
  const Ref<SceneObject> spawner = SceneObject::Create("spawner");
  // The spawner is moved and turned so that world positions returned by mistake would differ from
  // the local ones expected below.
  spawner->Transform().SetPose({10, 0, 0}, Quaternion::FromEuler({0, 90, 0}));
  EXPECT_EQ(Text(Points<EntitySpawnerAnchorsArea>("{}", 5, *spawner)), "0,0");
  const Ref<SceneObject> first = SceneObject::Create("first", &spawner->Transform());
  first->Transform().SetLocalPosition({0, 0, 4});
  SceneObject::Create("second", &spawner->Transform())->Transform().SetLocalPosition({3, 0, 0});
  for (const float x : {1.f, 2.f}) {
    SceneObject::Create("below", &first->Transform())->Transform().SetLocalPosition({x, 0, 0});
  }
  // "first" has children, so only these count, with its own z of 4 added. The requested amount of
  // 5 doesn't matter: there are three leaves.
  EXPECT_EQ(Text(Points<EntitySpawnerAnchorsArea>("{}", 5, *spawner)), "100,400 200,400 300,0");
}

TEST(SpawnAreasTest, WhatCannotBeMeantIsTold) {
  // The area is taken by value, so each call starts from the defaults.
  const auto mistakes = [](auto area, const char* fields) {
    int count = 0;
    RecordFromJson(TypeInfoOf<decltype(area)>(), &area, fields);
    area.Validate([&](const std::string&) { ++count; });
    return count;
  };
  EXPECT_EQ(mistakes(EntitySpawnerCircleArea(), R"({"_innerRadius": 5, "_outerRadius": 5})"), 0);
  // The inner radius of 6 exceeds the default outer one of 5, and the negative spacing is the
  // second mistake.
  EXPECT_EQ(mistakes(EntitySpawnerCircleArea(), R"({"_innerRadius": 6, "_minSpacing": -1})"), 2);
  EXPECT_EQ(mistakes(EntitySpawnerRectArea(), "{}"), 0);
  EXPECT_EQ(mistakes(EntitySpawnerRectArea(), R"({"_entitiesPerRow": 0, "_distanceBetweenEntities": 0})"), 2);
}

}  // namespace
}  // namespace vantor

/*
 * Wakes a Scatter read from JSON and checks where its copies end up. Place goes through
 * TemplateReader and Instantiate, keeps the object in `field` for closer looks and returns its
 * children's local positions. It relies on SetUp having mounted the folder with the one template.
 */
#include "engine/content/Scatter.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/TemplateReader.h"
#include "engine/scene/Transform.h"
#include "engine/system/Testing.h"
#include "engine/types/Json.h"

namespace engine {
namespace {

class ScatterTest : public testing::Test {
 protected:
  // Where copies of this lie below a new object.
  std::vector<Vector3> Place(const std::string& fields) {
    const JsonDocument tree(R"({"components": [{"type": "engine.Scatter", "area": [60, 40], "templates": ["Plant"], )" +
                            fields + "}]}");
    // The tree that was read sleeps; only its copy wakes and places something.
    field = SceneObject::Instantiate(*TemplateReader("test").Read(tree.Root()));
    std::vector<Vector3> places;
    for (const Transform* child : field->Transform().Children()) places.push_back(child->LocalPosition());
    return places;
  }
  void SetUp() override {
    // Height 1 must survive, x and z are replaced, and scale 2 times 0.5 to 1 must give 1 to 2.
    std::ofstream(folder / "Plant.template.json") << R"({"transform": {"position": [5, 1, 5], "scale": [2, 2, 2]}})";
    Content::Current().Mount(folder);
  }

  TestApp test;
  const TestFolder folder;
  Ref<SceneObject> field;
};

TEST_F(ScatterTest, PlacesBesideTheCorridorWithRoomBetween) {
  const auto places = Place(R"("count": 100, "corridor": 9, "distance": 2, "scale": [0.5, 1], "seed": 3)");
  EXPECT_GT(places.size(), 90u);
  int left = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    const Vector3 place = places[i];
    EXPECT_TRUE(std::abs(place.x) >= 9 && std::abs(place.x) <= 30 && std::abs(place.z) <= 20 && place.y == 1);
    for (size_t k = 0; k < i; ++k) EXPECT_GE(Distance(place, places[k]), 2);
    left += place.x < 0;
    const float scale = field->Transform().Children()[i]->LocalScale().y;
    EXPECT_TRUE(scale >= 1 && scale <= 2);
  }
  EXPECT_NEAR(left, 50, 20);
}

TEST_F(ScatterTest, ClearingsStayFree) {
  const auto places = Place(R"("count": 100, "clearings": [[-15, 0, 12], [20, 10, 8]])");
  EXPECT_GT(places.size(), 90u);
  for (const Vector3 place : places) {
    // The clearing's second number is z. Height 1 is that of the copies, so the distance is
    // measured flat.
    EXPECT_GE(Distance(place, {-15, 1, 0}), 12);
    EXPECT_GE(Distance(place, {20, 1, 10}), 8);
  }
}

TEST_F(ScatterTest, TheSeedTellsAll) {
  const auto places = Place(R"("count": 20, "seed": 3)");
  EXPECT_EQ(Place(R"("count": 20, "seed": 3)"), places);
  EXPECT_NE(Place(R"("count": 20, "seed": 4)"), places);
}

TEST_F(ScatterTest, StopsWhereThereIsNoRoom) {
  // Circles of radius 5 around the places don't overlap and lie within 70 by 50, so at most 3500 /
  // 78.5, about 44, fit.
  EXPECT_LT(Place(R"("count": 300, "distance": 10)").size(), 60u);
  EXPECT_TRUE(Place(R"("count": 300, "corridor": 31)").empty());
}

TEST_F(ScatterTest, CopiesOfAnAwakeOneHaveNoMore) {
  Place(R"("count": 20)");
  // Placing again would make 40.
  EXPECT_EQ(SceneObject::Instantiate(*field)->Transform().Children().size(), 20u);
}

}  // namespace
}  // namespace engine

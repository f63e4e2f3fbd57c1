/*
 * Builds a track from templates written in JSON, lets frames pass and checks the meshes that hang
 * below it. Make sets up the scene for either mesh type, and Meshes reads the children afresh at
 * each call, so that a test sees a rebuild. Checked are the shape of the band, the splitting and
 * reuse of tile meshes, and the change of biome.
 */
#include <gtest/gtest.h>

#include "assets/address/Testing.h"
#include "core/log/Testing.h"
#include "world/biomes/BiomeMeshReplacer.h"
#include "world/track/SplineDeformedMesh.h"
#include "world/track/SplineTilesMesh.h"

namespace vantor {
namespace {

// Ten metres of straight track to the north, made of planks of 2 x 1 m.
struct SplineMeshTest : testing::Test {
  SplineMeshTest() {
    LogEverything();
    test.Put("BiomeDebugConfig.asset.json", R"({"type": "vantor.BiomeDebugConfigSO"})");
    for (const char* name : {"Wood", "Stone"}) {
      test.Put(std::string(name) + ".template.json", R"({"components": [{"type": "engine.MeshRenderer",
        "mesh": {"parts": [{"size": [2, 0.2, 1]}]}}]})");
    }
  }
  // With fields of the spline mesh.
  ASplineMesh& Make(const std::string& type, const std::string& fields) {
    // The fields come last, after a comma, so at least one is needed. DESERT is listed twice to
    // show that the first entry wins, and the child Old must not be left over, as the tests count
    // children.
    test.Put("Track.template.json", R"({"id": "track", "children": [{"name": "Old"}], "components": [
      {"type": "engine.SplineContainer", "spline": {"knots": [
        {"tangentOut": [0, 0, 3]}, {"position": [0, 0, 10], "tangentIn": [0, 0, -3]}]}},
      {"type": "vantor.BiomeMeshReplacer", "_biomeMeshContainers": [
        {"biome": "DESERT", "mesh": "Wood"}, {"biome": "DESERT", "mesh": "Stone"}, {"biome": "ICE", "mesh": "Stone"}]},
      {"type": "vantor.)" + type + R"(", "_container": "#track", "_meshReplacer": "#track", )" +
                                        fields + "}]}");
    test.Mount();
    track = engine::SceneObject::Instantiate(engine::Content::Current().Load<engine::Template>("Track")->Root());
    test.Frames(2);
    return *track->Get<ASplineMesh>();
  }
  std::vector<engine::Ptr<engine::Mesh>> Meshes() const {
    std::vector<engine::Ptr<engine::Mesh>> meshes;
    for (engine::Transform* child : track->Transform().Children()) {
      meshes.push_back(child->Get<engine::MeshRenderer>()->GetMesh());
    }
    return meshes;
  }

  // Declared before the track, so that it is destroyed after it.
  TestAssets test;
  engine::Ref<engine::SceneObject> track;
};

// Vertices of one plank, by which the tests tell how many pieces a mesh holds.
constexpr size_t kBox = 24;

TEST_F(SplineMeshTest, AStraightBandIsOnePieceFromEndToEnd) {
  // 10 m with one point a metre are ten points, but without a bend only the last is kept: the
  // plank of 2 m is stretched to 10.
  Make("SplineDeformedMesh", R"("_addPointAngleThreshold": 1, "_offset": 3, "_verticalOffset": 1)");
  ASSERT_EQ(Meshes().size(), 1u);
  EXPECT_EQ(Meshes()[0]->Vertices().size(), kBox);
  const engine::Bounds& bounds = Meshes()[0]->LocalBounds();
  EXPECT_NEAR(bounds.Min().z, 0, 1e-3f);
  EXPECT_NEAR(bounds.Max().z, 10, 1e-3f);
  EXPECT_NEAR(std::abs(bounds.center.x), 3, 1e-3f);
  EXPECT_NEAR(bounds.center.y, 1, 1e-3f);
  EXPECT_NEAR(bounds.Size().x, 1, 1e-3f);
  // Its front sides still look outwards.
  const engine::Mesh& mesh = *Meshes()[0];
  for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
    const auto corner = [&](size_t at) { return mesh.Vertices()[static_cast<size_t>(mesh.Triangles()[i + at])]; };
    // The cross product follows the order of the corners, so it would point against the normal if
    // a matrix had mirrored the piece.
    const engine::Vector3 front = Cross(corner(1) - corner(0), corner(2) - corner(0));
    EXPECT_GT(Dot(front, mesh.Normals()[static_cast<size_t>(mesh.Triangles()[i])]), 0);
  }
}

TEST_F(SplineMeshTest, TilesComeAtEvenDistancesInMeshesOfLimitedSize) {
  // Ten tiles stand at z = 0 to 9. Two planks have 48 vertices and a third would pass 50, hence
  // five meshes. The last plank is 0.2 m long and reaches 0.1 m beyond 9.
  ASplineMesh& mesh = Make("SplineTilesMesh", R"("_scale": [0.1, 1, 1], "_maxVerticesPerMesh": 50)");
  ASSERT_EQ(Meshes().size(), 5u);
  for (const auto& part : Meshes()) EXPECT_EQ(part->Vertices().size(), 2 * kBox);
  EXPECT_NEAR(Meshes()[4]->LocalBounds().Max().z, 9.1f, 0.01f);

  // A shorter track: the same objects, as far as they are needed.
  const engine::Transform* first = track->Transform().Children()[0];
  mesh.SetRebuildFrequency(0);
  EXPECT_EQ(mesh.RebuildFrequency(), 1);
  mesh.SetRebuildOnSplineChange(true);
  track->Get<engine::SplineContainer>()->SetSpline({{{}, {{0, 0, 4}}}});
  track->Get<engine::SplineContainer>()->SetSpline({{{}, {{0, 0, 3}}}});
  // Three tiles make one mesh of two planks and one of a single plank.
  test.Seconds(1.1);
  ASSERT_EQ(Meshes().size(), 2u);
  EXPECT_EQ(track->Transform().Children()[0], first);

  const auto copy = engine::SceneObject::Instantiate(*track);
  test.Frames();
  EXPECT_EQ(copy->Transform().Children().back()->Get<engine::MeshRenderer>()->GetMesh(), Meshes()[1]) << "is shared";
}

TEST_F(SplineMeshTest, AnotherBiomeHasItsOwnTrack) {
  Make("SplineTilesMesh", R"("_maxTiles": 3, "_maxVerticesPerMesh": 10)");
  EXPECT_EQ(Meshes().size(), 1u) << "pieces that are too large stay together";
  const auto replacer = track->Get<BiomeMeshReplacer>();
  EXPECT_EQ(replacer->GetBiomeMesh(),
            engine::Content::Current().Load<engine::Template>("Wood")->Root().Get<engine::MeshRenderer>());
  // Ids tell the objects apart even if a new one got the address of a destroyed one.
  const auto before = track->Transform().Children()[0]->InstanceId();
  replacer->ReplaceBiome(EBiome::ICE);
  test.Frames();
  ASSERT_EQ(Meshes().size(), 1u);
  EXPECT_NE(track->Transform().Children()[0]->InstanceId(), before);

  replacer->ReplaceBiome(EBiome::SWAMP);
  test.Frames();
  EXPECT_TRUE(Meshes().empty());
  EXPECT_TRUE(test.Logged("Biome mesh is not set or missing. Please assign a valid mesh.", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor

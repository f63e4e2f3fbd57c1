/*
 * Tests navigation as a game uses it: questions about the ground, agents, links, obstacles, and
 * surfaces that come and go. A test lays floors, awaits a build and then runs frames of a TestApp
 * until something holds or its time is up. Floors and links count only once a build has taken them
 * in, so the order of these steps matters. Several tests take things away in the middle of a
 * build, a walk or a jump, and check that the rest goes on.
 */
#include "engine/navigation/Navigation.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/collision/Collider.h"
#include "engine/content/Content.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationModifier.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

// The surface takes colliders as ground, so that tests need no meshes unless they ask for drawn
// ones.
class NavigationTest : public testing::Test {
 protected:
  // A box whose top is at the position's height.
  NavigationTest() { surface->SetGeometry(NavigationGeometry::Colliders); }
  static BoxCollider& Floor(Vector3 position, Vector3 size) {
    BoxCollider& box = SceneObject::Create("floor")->Add<BoxCollider>();
    // The middle goes down by half the height. A floor at {0, 3, 0} of size {20, 3, 1} is thus a
    // wall from height 0 to 3.
    box.Transform().SetPosition(position - kUp * (size.y / 2));
    box.SetSize(size);
    return box;
  }
  static NavigationAgent& Walker(Vector3 position) {
    const Ref<SceneObject> object = SceneObject::Create("walker");
    // The place is set before the agent is added, so that it looks for ground there: on built
    // ground it stands at once, without a frame.
    object->Transform().SetPosition(position);
    return object->Add<NavigationAgent>();
  }
  static NavigationLink& Link(Vector3 start, Vector3 end) {
    NavigationLink& link = SceneObject::Create("link")->Add<NavigationLink>();
    link.SetStartPoint(start);
    link.SetEndPoint(end);
    return link;
  }
  void Build() { test.Await(surface->Build(4)); }
  // Frames until the condition holds, for at most so many seconds.
  template <class F>
  bool Until(double seconds, F condition) {
    // This is the app's time, not the clock's. The condition is asked before the first frame, but
    // no more after the last one.
    for (const double end = Time().time + seconds; Time().time < end; test.Frames()) {
      if (condition()) return true;
    }
    return false;
  }
  // A new destination leaves the path pending at first, so an earlier arrival can't count for it.
  // The velocity has to be zero, so that nobody who only passes by has arrived.
  static bool HasArrived(const NavigationAgent& agent) {
    return !agent.IsPathPending() && agent.IsOnGround() &&
           agent.RemainingDistance() <= agent.StoppingDistance() + 0.2f && agent.Velocity() == kZero;
  }

  // Comes before the surface, whose initializer already creates an object in this app.
  TestApp test{1.0 / 60};
  Ref<NavigationSurface> surface = Ref(&SceneObject::Create("surface")->Add<NavigationSurface>());
};

// Where the ground is, and what a straight line meets on it.
TEST_F(NavigationTest, GroundIsAskedForPointsAndStraightWays) {
  Floor({0, 0, 0}, {40, 1, 40});
  // Stands from z 4 to 6, across the straight way that is asked for below.
  Floor({0, 3, 5}, {10, 3, 2});  // a wall
  const Ref<SceneObject> grass = SceneObject::Create("grass");
  grass->Add<NavigationModifier>().SetArea(3);
  // From x 20 to 40, so that it joins the first floor without a gap. The modifier on its parent
  // makes it area 3.
  BoxCollider& meadow = Floor({30, 0, 0}, {20, 1, 40});
  meadow.Transform().SetParent(&grass->Transform());
  Build();

  // The point is 1.5 above the ground and the radius is 2. From 2.5 above, the same radius finds
  // nothing.
  const auto on = NearestGround({-10, 1.5f, 0}, 2);
  ASSERT_TRUE(on);
  EXPECT_LT(Distance(*on, {-10, 0, 0}), 0.15f);
  EXPECT_FALSE(NearestGround({-10, 2.5f, 0}, 2));
  // A box without width still finds what lies right below. This form has no limit on the distance,
  // only the box.
  EXPECT_TRUE(NearestGround({-10, 50, 0}, Vector3{0, 1000, 0}));
  // The floor ends at x -20. From -25, an extent of 4 reaches -21 and finds nothing, while 6
  // reaches -19. The ground that is found begins at -19.5, an agent's radius inside the edge.
  EXPECT_FALSE(NearestGround({-25, 50, 0}, Vector3{4, 1000, 4}));
  const auto beside = NearestGround({-25, 50, 0}, Vector3{6, 1000, 6});
  ASSERT_TRUE(beside);
  EXPECT_NEAR(beside->x, -19.5f, 0.3f);
  // Some 70 away, so this is found only when the reach has grown from 2 over 8 and 32 to 100.
  EXPECT_TRUE(NearestGround({-90, 0, 0}, 100));

  // First the agent type, where -1 takes any, then the areas as bits. The lawn filter leaves out
  // area 3, and the last one asks for a type that this surface doesn't have.
  NavigationFilter all, lawn{-1, ~(1 << 3)}, others{5, -1};
  EXPECT_TRUE(IsStraightWalkable({-10, 0, -10}, {30, 0, -10}, all));
  EXPECT_FALSE(IsStraightWalkable({-10, 0, -10}, {30, 0, -10}, lawn));
  EXPECT_FALSE(IsStraightWalkable({-10, 0, -10}, {10, 0, -10}, others));
  EXPECT_FALSE(IsStraightWalkable({0, 0, 0}, {0, 0, 10}));
  // One end off the ground is enough for a no, whichever end it is.
  EXPECT_FALSE(IsStraightWalkable({-10, 0, -10}, {-30, 0, -10}));
  EXPECT_FALSE(IsStraightWalkable({-30, 0, -10}, {-10, 0, -10}));
  // All within 3 of this point is area 3, which the filter leaves out.
  EXPECT_FALSE(NearestGround({30, 0, 0}, 3, lawn));
}

TEST_F(NavigationTest, NobodyStandsInsideABox) {
  Floor({0, 0, 0}, {40, 1, 40});
  BoxCollider& hill = Floor({0, 5, 0}, {12, 5, 8});
  hill.Transform().SetRotation(Quaternion::FromEuler({0, 30, 0}));
  Build();
  // The box reaches only 1 up and down, so the top of the hill at 5 isn't in it. The hill's
  // nearest side is 4 from the middle; anything closer would be floor inside the box.
  const auto beside = NearestGround({0, 0, 0}, Vector3{10, 1, 10});
  ASSERT_TRUE(beside);
  EXPECT_GT(beside->Length(), 4);
  const auto above = NearestGround({0, 5, 0}, 1);
  ASSERT_TRUE(above);
  EXPECT_NEAR(above->y, 5, 0.1f);
}

TEST_F(NavigationTest, DrawnMeshesAreGroundUnlessTheirLayerOrModifierSaysNo) {
  const auto mesh = New<Mesh>();
  // A square of 10 by 10 without thickness, facing up.
  mesh->SetVertices({{-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5}});
  mesh->SetTriangles({0, 1, 2, 0, 2, 3});
  const auto show = [&](Vector3 position, Vector3 scale = kOne) {
    const Ref<SceneObject> object = SceneObject::Create("ground");
    object->Transform().SetPosition(position);
    object->Transform().SetLocalScale(scale);
    object->Add<MeshRenderer>().SetMesh(mesh);
    return object;
  };
  show({0, 0, 0});
  // The negative scale turns the order of the corners around. The square still has to count as
  // facing up.
  show({20, 0, 0}, {-1, 1, 1});  // mirrored
  show({40, 0, 0})->SetLayer(4);
  show({60, 0, 0})->Add<NavigationModifier>().SetIgnored(true);
  // An agent's own mesh is no ground, or it would walk on itself.
  show({80, 0, 0})->Add<NavigationAgent>();
  surface->SetGeometry(NavigationGeometry::DrawnMeshes);
  surface->SetLayers({1});
  Build();
  // The squares lie 20 apart, so that a radius of 1 can't find a neighbour's ground.
  for (const auto& [x, expected] : {std::pair{0.0f, true}, {20, true}, {40, false}, {60, false}, {80, false}}) {
    EXPECT_EQ(NearestGround({x, 0, 0}, 1).has_value(), expected) << x;
  }
}

TEST_F(NavigationTest, AgentsWalkAroundWallsAndStopAtTheirDistance) {
  Floor({0, 0, 0}, {40, 1, 40});
  // From x -10 to 10 and right between start and goal, which are 10 apart in a straight line.
  Floor({0, 3, 0}, {20, 3, 1});
  Build();
  NavigationAgent& agent = Walker({0, 0, -5});
  agent.SetBaseOffset(1);
  agent.SetStoppingDistance(2);
  EXPECT_TRUE(agent.IsOnGround());
  EXPECT_FALSE(agent.HasPath());
  EXPECT_TRUE(agent.SetDestination({0, 0, 5}));
  // The destination is only noted here; the path comes in the frames that follow.
  EXPECT_TRUE(agent.IsPathPending());
  test.Frames(3);
  EXPECT_TRUE(agent.HasPath() && !agent.IsPathPending());
  // Around an end of the wall it is about 11 out and 11 back. The path has at least a start, two
  // corners at the wall and an end.
  EXPECT_GT(agent.RemainingDistance(), 20);
  EXPECT_GE(agent.Path().corners.size(), 4u);
  EXPECT_GT(agent.Velocity().Length(), 0);

  // Stopping keeps the path, so that the agent can go on later without a new destination.
  agent.SetStopped(true);
  test.Seconds(1);
  const Vector3 stood = agent.Transform().Position();
  EXPECT_EQ(agent.Velocity(), kZero);
  EXPECT_TRUE(agent.HasPath());
  test.Seconds(1);
  EXPECT_EQ(agent.Transform().Position(), stood);

  agent.SetStopped(false);
  EXPECT_TRUE(Until(12, [&] { return HasArrived(agent); }));
  const Vector3 at = agent.Transform().Position();
  // The stopping distance of 2 is measured from the goal. The base offset of 1 lifts the transform
  // above the ground, so the goal is lifted here too.
  EXPECT_NEAR(Distance(at, {0, 1, 5}), 2, 0.3f);
  EXPECT_NEAR(at.y, 1, 0.1f);
  EXPECT_EQ(agent.NextPosition(), at);

  agent.SetDestination({10, 0, 5});  // away from it again
  // It stops about 2 before x 10, so x has to be beyond 7; that shows that it has really set out
  // again.
  EXPECT_TRUE(Until(6, [&] { return agent.Transform().Position().x > 7 && HasArrived(agent); }));
}

TEST_F(NavigationTest, DestinationsOffTheGroundStandForTheNearestPoint) {
  Floor({0, 0, 0}, {20, 1, 20});
  Build();
  NavigationAgent& agent = Walker({0, 0, 0});
  agent.SetDestination({20, 0, 0});
  EXPECT_TRUE(Until(8, [&] { return HasArrived(agent); }));
  // The floor ends at 10, and the radius of the agent keeps it at about 9.5.
  EXPECT_NEAR(agent.Transform().Position().x, 9.4f, 0.4f);

  // New ground comes nearer to it.
  Floor({20, 0, 0}, {20, 1, 20});
  Build();
  // No new destination is set: the agent remembers the one at 20, not the point that stood for it,
  // and walks on when the ground gets there.
  EXPECT_TRUE(Until(8, [&] { return agent.Transform().Position().x > 19.5f; }));

  // Near enough to be a place by IsPlace(), but no ground is close enough to stand for it. There
  // is no path then, and the distance is infinite.
  agent.SetDestination({5000, 0, 0});
  test.Frames(3);
  EXPECT_FALSE(agent.HasPath() || agent.IsPathPending());
  EXPECT_EQ(agent.RemainingDistance(), INFINITY);
}

TEST_F(NavigationTest, AgentsWithoutGroundWaitForIt) {
  NavigationAgent& agent = Walker({0, 3, 0});
  // False means that there is no ground yet. The calls after it must be harmless in this state.
  EXPECT_FALSE(agent.SetDestination({5, 0, 0}));
  agent.SetVelocity({1, 0, 0});
  agent.SetNextPosition({1, 0, 0});
  agent.CompleteLink();
  // Also false, but the transform is moved all the same, as the check below shows.
  EXPECT_FALSE(agent.Warp({0, 2, 0}));
  test.Frames(3);
  EXPECT_EQ(agent.Transform().Position(), Vector3(0, 2, 0));
  EXPECT_FALSE(agent.IsOnGround() || agent.HasPath());
  EXPECT_EQ(agent.Velocity(), kZero);

  // Set before there is any ground. It is kept, and the agent starts by itself once the floor is
  // built.
  agent.SetDestination({5, 0, 0});
  Floor({0, 0, 0}, {20, 1, 20});
  Build();
  EXPECT_TRUE(Until(5, [&] { return HasArrived(agent); }));
  EXPECT_LT(Distance(agent.Transform().Position(), {5, 0, 0}), 0.3f);
}

TEST_F(NavigationTest, AnInactiveAgentIsWarpedAndWalksOnFromThere) {
  Floor({0, 0, 0}, {40, 1, 40});
  Build();
  NavigationAgent& agent = Walker({0, 0, 0});
  agent.SetDestination({10, 0, 0});
  test.Frames(30);
  agent.Owner().SetActive(false);
  EXPECT_FALSE(agent.IsOnGround());
  // Ground is found even for an agent that is switched off, and it is put down from height 1 onto
  // it. It only stands there officially when it's active again.
  EXPECT_TRUE(agent.Warp({-10, 1, -10}));
  EXPECT_LT(Distance(agent.Transform().Position(), {-10, 0, -10}), 0.15f);
  EXPECT_FALSE(agent.IsOnGround());
  agent.Owner().SetActive(true);
  EXPECT_TRUE(agent.IsOnGround());
  test.Frames(60);
  EXPECT_LT(Distance(agent.Transform().Position(), {-10, 0, -10}), 0.15f);  // the old destination is forgotten
  agent.SetDestination({-5, 0, -10});
  EXPECT_TRUE(Until(4, [&] { return HasArrived(agent); }));
}

TEST_F(NavigationTest, APathIsTakenUpAgainAfterAPause) {
  Floor({0, 0, 0}, {40, 1, 40});
  Floor({0, 3, 0}, {20, 3, 1});
  Build();
  NavigationAgent& agent = Walker({0, 0, -5});
  agent.SetDestination({0, 0, 5});
  test.Frames(60);
  // All that is needed to go on later is copied before the agent is switched off.
  const Vector3 velocity = agent.Velocity(), position = agent.NextPosition();
  const NavigationPath path = agent.Path();
  agent.SetEnabled(false);
  test.Frames(10);
  EXPECT_EQ(agent.Transform().Position(), position);
  agent.SetEnabled(true);
  // The order matters. The destination alone would leave a path pending; the saved path then takes
  // its place, so no search is needed, and position and velocity come last.
  agent.SetDestination({0, 0, 5});
  agent.SetPath(path);
  agent.SetNextPosition(position);
  agent.SetVelocity(velocity);
  EXPECT_TRUE(agent.HasPath() && !agent.IsPathPending());
  EXPECT_EQ(agent.Velocity(), velocity);
  EXPECT_EQ(agent.Path().polygons, path.polygons);
  EXPECT_TRUE(Until(12, [&] { return HasArrived(agent); }));
  EXPECT_LT(Distance(agent.Transform().Position(), {0, 0, 5}), 0.3f);
}

// Two floors with a gap between them, which lies on the seam of two tiles.
class LinkTest : public NavigationTest {
 protected:
  // The floors end at z 6 and begin again at 10. Tiles are 16 long with their middles at multiples
  // of 16, so a seam lies at 8. The link's ends are at 5.5 and 10.5, where the ground ends for a
  // radius of 0.5.
  LinkTest() {
    Floor({0, 0, -2}, {20, 1, 16});
    Floor({0, 0, 18}, {20, 1, 16});
    link = Ref(&Link({0, 0, 5.5f}, {0, 0, 10.5f}));
    Build();
    // Comes after the build, so that it stands on ground when it gets its destination.
    agent = Ref(&Walker({0, 0, 2}));
    agent->SetDestination({0, 0, 16});
  }
  Ref<NavigationLink> link;
  Ref<NavigationAgent> agent;
};

TEST_F(LinkTest, LinksAreCrossedByThemselves) {
  EXPECT_TRUE(Until(10, [&] { return HasArrived(*agent); }));
  EXPECT_LT(Distance(agent->Transform().Position(), {0, 0, 16}), 0.3f);
  // Without the link there is no way back.
  link->SetEnabled(false);
  // The ground has to be built again before the agent is sent back, so that the link is gone from
  // it.
  test.Await(surface->Build());
  agent->SetDestination({0, 0, 0});
  test.Seconds(8);
  // It may come as far as the edge at 10.5, but not over the gap.
  EXPECT_GT(agent->Transform().Position().z, 10);
}

TEST_F(LinkTest, AScriptCrossesTheLinkWhateverHappensToTheGround) {
  // The agent now waits at the link with CurrentLink() set until CompleteLink() is called.
  agent->SetCrossesLinks(false);
  ASSERT_TRUE(Until(5, [&] { return agent->CurrentLink().has_value(); }));
  EXPECT_EQ(agent->CurrentLink()->link, link);
  EXPECT_LT(Distance(agent->CurrentLink()->end, {0, 0, 10.5f}), 0.5f);
  EXPECT_TRUE(agent->IsOnGround());
  // While it is on the link the transform belongs to the script: the frames must not pull it back
  // to the ground.
  agent->Transform().SetPosition({0, 3, 8});
  test.Frames(5);
  EXPECT_EQ(agent->Transform().Position(), Vector3(0, 3, 8));

  // The ground below it is another one meanwhile, and the link has gone.
  Floor({5, 0, 0}, {2, 1, 40});
  // The agent still is on the link, but its reference to the component is empty from now on.
  DestroyNow(Ref(&link->Owner()));
  Build();
  EXPECT_EQ(agent->Transform().Position(), Vector3(0, 3, 8));
  EXPECT_FALSE(agent->CurrentLink()->link);
  // The far end was remembered when the link began, so it is reached although the component is
  // gone. The old destination still holds after that.
  agent->CompleteLink();
  EXPECT_FALSE(agent->CurrentLink());
  EXPECT_LT(Distance(agent->Transform().Position(), {0, 0, 10.5f}), 0.5f);
  EXPECT_TRUE(Until(5, [&] { return HasArrived(*agent); }));
}

TEST_F(LinkTest, WhoComesWhileAnotherOneCrossesStaysWhereHeIs) {
  agent->SetCrossesLinks(false);
  ASSERT_TRUE(Until(5, [&] { return agent->CurrentLink().has_value(); }));
  // It has no destination, so whatever moves it within these 60 frames would be a mistake in how
  // the crossing one is handled.
  const NavigationAgent& other = Walker({5, 0, -6});
  for (int i = 0; i < 60; ++i) {
    test.Frames();
    ASSERT_LT(Distance(other.Transform().Position(), {5, 0, -6}), 0.1f) << i;
  }
}

TEST_F(LinkTest, SwitchedOffInTheMiddleOfAJumpItGoesOnFromTheNearestGround) {
  agent->SetCrossesLinks(false);
  ASSERT_TRUE(Until(5, [&] { return agent->CurrentLink().has_value(); }));
  // High above the gap, 2 along z from the far ground and 3 from the near one.
  agent->Transform().SetPosition({0, 5, 8.5f});
  // Switching off ends the jump. The agent then looks for ground anew and needs a new destination.
  agent->SetEnabled(false);
  EXPECT_FALSE(agent->CurrentLink() || agent->IsOnGround());
  agent->SetEnabled(true);
  EXPECT_TRUE(agent->IsOnGround());
  agent->SetDestination({0, 0, 16});
  EXPECT_TRUE(Until(5, [&] { return HasArrived(*agent); }));
}

TEST_F(LinkTest, TheSurfaceGoesWhileAnAgentIsOnALink) {
  agent->SetCrossesLinks(false);
  ASSERT_TRUE(Until(5, [&] { return agent->CurrentLink().has_value(); }));
  DestroyNow(Ref(&surface->Owner()));
  test.Frames(2);
  // The link's ground has gone with the surface, so there is nothing to land on. The call must
  // still do no harm.
  agent->CompleteLink();
  test.Frames(2);
  EXPECT_FALSE(agent->IsOnGround());
}

TEST_F(NavigationTest, GroundIsBuiltUnderWalkersAndDroppedBehindThem) {
  const auto tile = [](int number) {
    // Tile 0 reaches from z -25 to 25, and each one joins the next.
    return Ref(&Floor({0, 0, static_cast<float>(number) * 50}, {60, 1, 50}).Owner());
  };
  std::deque<Ref<SceneObject>> tiles{tile(0), tile(1)};
  Build();
  std::vector<Ref<NavigationAgent>> agents;
  for (int i = 0; i < 200; ++i) {  // more than a crowd has room for at first
    const auto x = static_cast<float>(i % 20 - 10), z = static_cast<float>(i / 20 - 20);
    agents.push_back(Ref(&Walker({x * 1.2f, 0, z})));
    // Faster than the goal, which moves with 12, so that walkers can catch up.
    agents.back()->SetSpeed(15);
    agents.back()->SetAcceleration(40);
  }
  for (int frame = 0; frame < 20 * 60; ++frame) {
    // Moves 0.2 in a frame, so it is at 50 after 250 frames, as far as one tile is long.
    const float train = static_cast<float>(frame) * 12 / 60;
    for (const auto& agent : agents) agent->SetDestination({0, 0, train + 10});
    if (frame % 250 == 0) {
      // Laid two tiles ahead of the train. From frame 500 on, the oldest one goes each time: at
      // the end, tiles 3 to 6 are left.
      tiles.push_back(tile(frame / 250 + 2));
      if (tiles.size() > 4) {
        Destroy(tiles.front());
        tiles.pop_front();
      }
      // Not awaited: the walkers go on while the tiles below them are exchanged.
      surface->Build(Bounds{{0, 0, train}, {100, 20, 100}}).Forget();
    }
    test.Frames();
  }
  for (const auto& agent : agents) {
    EXPECT_TRUE(agent->IsOnGround());
    EXPECT_GT(agent->Transform().Position().z, 200);
  }
  // The floor there was destroyed at frame 500, and its ground has to go too.
  EXPECT_FALSE(NearestGround({0, 0, 0}, 5));
}

TEST_F(NavigationTest, SurfacesGoWhileTheyAreBuilt) {
  Floor({0, 0, 0}, {100, 1, 100});
  const Task<> build = surface->Build(4);
  // One frame must not be enough for this floor, or the surface wouldn't go in the middle of the
  // build.
  test.Frames();
  EXPECT_TRUE(surface->IsBuilding());
  DestroyNow(Ref(&surface->Owner()));
  EXPECT_TRUE(build.IsCancelled());
  // Time for work that was already under way to end. None of it may bring ground back.
  test.Frames(20);
  EXPECT_FALSE(NearestGround({0, 0, 0}, 5));

  // One that is switched off is built all the same, and is there when it's switched on.
  NavigationSurface& other = SceneObject::Create("other")->Add<NavigationSurface>();
  other.SetGeometry(NavigationGeometry::Colliders);
  NavigationAgent& agent = Walker({0, 0, 0});
  const Task<> second = other.Build();
  other.SetEnabled(false);
  test.Await(second);
  test.Frames(2);
  // The tiles are there, but a surface that is off is neither asked nor walked on.
  EXPECT_FALSE(NearestGround({0, 0, 0}, 5) || agent.IsOnGround());
  other.SetEnabled(true);
  EXPECT_TRUE(NearestGround({0, 0, 0}, 5));
  // A waiting agent needs a frame to notice new ground. It loses ground at once, as the last check
  // shows without a frame.
  test.Frames();
  EXPECT_TRUE(agent.IsOnGround());
  other.SetEnabled(false);
  EXPECT_FALSE(agent.IsOnGround());
}

// Everything comes, goes and is switched on and off at random while tiles are built.
TEST_F(NavigationTest, NothingMindsWhatElseGoes) {
  Random random(7);
  const auto place = [&] { return Vector3{random.Range(-25.0f, 25.0f), 0, random.Range(-25.0f, 25.0f)}; };
  std::vector<Ref<Component>> all;
  for (int frame = 0; frame < 500; ++frame) {
    // The upper end doesn't count, so kinds are 0 to 8: 4 to 6 make agents, 7 and 8 add nothing.
    const int kind = random.Range(0, 9);
    if (kind == 0) {
      NavigationSurface& added = SceneObject::Create("surface")->Add<NavigationSurface>();
      added.SetGeometry(NavigationGeometry::Colliders);
      added.SetAgentType(random.Range(0, 2));
      all.push_back(Ref<Component>(&added));
    } else if (kind == 1) {
      all.push_back(Ref<Component>(&Floor(place(), {20, 1, 20})));
    } else if (kind == 2) {
      all.push_back(Ref<Component>(&Link(place(), place())));
    } else if (kind == 3) {
      NavigationObstacle& obstacle = SceneObject::Create("obstacle")->Add<NavigationObstacle>();
      obstacle.SetSize({4, 4, 4});
      all.push_back(Ref<Component>(&obstacle));
    } else if (kind < 7) {
      NavigationAgent& agent = Walker(place());
      agent.SetAgentType(random.Range(0, 2));
      agent.SetCrossesLinks(random.Value() < 0.5f);
      all.push_back(Ref<Component>(&agent));
    }
    for (int i = 0; i < 4 && !all.empty(); ++i) {
      const size_t index = static_cast<size_t>(random.Range(0, static_cast<int>(all.size())));
      const Ref<Component> one = all[index];
      const float chance = random.Value();
      // Nothing is taken away until more than 60 are there. Before that, chances below 0.2 fall
      // through to the next branch and switch something on or off instead.
      if (chance < 0.2f && all.size() > 60) {
        // Either the whole object goes at once, or only the component by way of Destroy().
        chance < 0.1f ? DestroyNow(Ref(&one->Owner())) : Destroy(one);
        all.erase(all.begin() + static_cast<ptrdiff_t>(index));
      } else if (chance < 0.4f) {
        one->SetEnabled(!one->IsEnabled());
      } else if (auto* agent = dynamic_cast<NavigationAgent*>(one.Get())) {
        // The chance is at least 0.4 here. Below 0.5 the agent is warped and completes a link
        // right after it, below 0.6 it only completes one, and above 0.9 it gets its own path
        // back.
        if (chance < 0.5f) agent->Warp(place());
        if (chance < 0.6f) agent->CompleteLink();
        if (chance > 0.9f) agent->SetPath(agent->Path());
        agent->SetDestination(place());
      } else if (auto* ground = dynamic_cast<NavigationSurface*>(one.Get())) {
        ground->Build(Bounds{place(), {20, 20, 20}}, 2).Forget();
      } else {
        one->Transform().SetPosition(place());
      }
    }
    test.Frames();
    for (const Ref<Component>& one : all) {
      const Vector3 at = one->Transform().Position();
      // Places are drawn within 25, so 100 is only passed when something runs away. NaN fails as
      // well, since no comparison with it is true.
      ASSERT_TRUE(std::abs(at.x) < 100 && std::abs(at.y) < 100 && std::abs(at.z) < 100);
    }
  }
  // Exceptions that NavigationWorld catches from agents end up in the log, so they fail the test
  // here. The first entry is read only on failure, when there is one.
  EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
}

// Two wagons, as close to each other as the walker is wide, pass through where he stands.
TEST_F(NavigationTest, ObstaclesPushWalkersAside) {
  Floor({0, 0, 0}, {40, 1, 60});
  Build();
  const Ref<SceneObject> train = SceneObject::Create("train");
  train->Transform().SetPosition({0, 1, -20});
  // Each wagon is 5 long and their middles are 5.9 apart, which leaves a gap of 0.9.
  for (const float z : {0.0f, -5.9f}) {
    NavigationObstacle& wagon = SceneObject::Create("wagon")->Add<NavigationObstacle>();
    wagon.SetSize({2, 3, 5});
    wagon.Transform().SetParent(&train->Transform(), false);
    wagon.Transform().SetLocalPosition({0, 0, z});
  }
  NavigationAgent& before = Walker({0.1f, 0, 0});
  // The middle of the gap: the wagons' ends are at -22.5 and -23.4 when the train stands at -20.
  NavigationAgent& between = Walker({-0.1f, 0, -22.95f});
  NavigationAgent& large = Walker({0.1f, 0, -8});
  large.SetRadiusForObstacles(1.8f);
  test.Frames();
  for (int i = 0; i < 240; ++i) {
    // 24 in all, from z -20 to 4. The second wagon then still reaches from -4.4 to 0.6, beside
    // where the first walker stood.
    train->Transform().Translate({0, 0, 0.1f});
    test.Frames();
  }
  // Half the wagon's width and a radius of 0.5. The large one has 1.8 instead, which makes 2.8.
  EXPECT_NEAR(before.Transform().Position().x, 1.5f, 0.1f);
  EXPECT_LT(before.Transform().Position().z, 2);
  EXPECT_NEAR(between.Transform().Position().x, -1.5f, 0.1f);
  // It was pushed out to the side and not carried along in the gap.
  EXPECT_LT(between.Transform().Position().z, -20);
  EXPECT_NEAR(large.Transform().Position().x, 2.8f, 0.1f);
}

TEST_F(NavigationTest, WhatIsNoPlaceHarmsNobody) {
  Floor({}, {20, 1, 20});
  const auto mesh = New<Mesh>();
  // Each of the two triangles has a corner beyond kFarthestGround or without a number. The floor
  // must be built in spite of them.
  mesh->SetVertices({{0, 0, 0}, {0, 0, 1e30f}, {1e30f, 0, 0}, {NAN, 0, 0}});
  mesh->SetTriangles({0, 1, 2, 0, 1, 3});
  SceneObject::Create("odd")->Add<MeshCollider>().SetMesh(mesh);
  Link({-2, 0, 0}, {NAN, 0, 0}).SetWidth(INFINITY);
  test.Await(surface->Build(Bounds{{}, {20, 20, 20}}, 4));
  for (const float odd : {NAN, INFINITY, 1e30f}) {
    // The infinite radius has to come to an end too: the reach grows by 4 times until it is
    // infinite itself.
    EXPECT_FALSE(NearestGround({odd, 0, 0}, INFINITY));
    EXPECT_FALSE(IsStraightWalkable({}, {odd, 0, 0}));
    // Ground is found in the first box, with a reach of 2, so the huge radius is never used for a
    // box. NaN isn't above 0 and takes 1 instead.
    EXPECT_TRUE(NearestGround({1, 0, 1}, odd > 0 ? odd : 1));  // without a look at each place in the box

    // The second one gets the odd numbers and stands 1 beside the first, whose walk they must not
    // spoil.
    NavigationAgent &walker = Walker({-4, 0, 0}), &other = Walker({-4, 0, 1});
    other.SetRadius(odd);
    other.SetSpeed(odd);
    other.SetVelocity({odd, 0, 0});
    other.SetNextPosition({odd, 0, 0});
    // An odd destination comes first, so that the proper one after it shows that nothing of it has
    // stayed.
    walker.SetDestination({odd, 0, 0});
    test.Frames(2);
    walker.SetDestination({4, 0, 0});
    EXPECT_TRUE(Until(10, [&] { return HasArrived(walker); })) << odd;
    // Both go, so that the next number starts on an empty floor.
    DestroyNow(Ref(&walker.Owner()));
    DestroyNow(Ref(&other.Owner()));
  }
}

TEST_F(NavigationTest, LevelsAreAuthored) {
  const TestFolder folder;
  // Surface and walker share agent type 2, or the walker would find no ground. The names and
  // values have to pass Validate() below.
  std::ofstream(folder / "Level.template.json") << R"({"name": "Level", "components": [
      {"type": "engine.NavigationSurface", "agentType": 2, "layers": [0], "geometry": "Colliders",
       "settings": {"agentRadius": 0.4, "maxSlope": 50}}], "children": [
      {"name": "Ground", "components": [{"type": "engine.BoxCollider", "size": [20, 1, 20]},
                                        {"type": "engine.NavigationModifier", "area": 4}]},
      {"name": "Link", "components": [{"type": "engine.NavigationLink", "endPoint": [0, 0, 20], "width": 3}]},
      {"name": "Walker", "components": [{"type": "engine.NavigationAgent", "agentType": 2, "speed": 5}]}]})";
  Content::Current().Mount(folder);
  for (const ContentProblem& problem : Content::Current().Validate()) ADD_FAILURE() << problem.Text();
  const Ref<SceneObject> level = Content::Current().Load<Template>("Level")->Instantiate();
  test.Frames();
  test.Await(level->Get<NavigationSurface>()->Build());
  // The walker was there before the ground and needs a frame to come onto it.
  test.Frames();
  EXPECT_TRUE(level->GetInChildren<NavigationAgent>()->IsOnGround());
  // Only area 4 is let in, then only area 0. Together they show that the modifier's area was read
  // and used.
  EXPECT_TRUE(NearestGround({0, 0, 0}, 1, {2, 1 << 4}));
  EXPECT_FALSE(NearestGround({0, 0, 0}, 1, {2, 1 << 0}));
}

}  // namespace
}  // namespace engine

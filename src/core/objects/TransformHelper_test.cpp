/*
 * Checks the helpers for transforms and scene objects, including actions that run later. Most
 * tests start from the small tree drawn below, where the names A and B each occur twice, so that
 * searches have to choose. Changes that wait for a frame, such as destroying, show only after
 * test.Frames has run.
 */
#include "core/objects/TransformHelper.h"

#include <gtest/gtest.h>

#include "core/objects/GameObjectExtensions.h"
#include "core/objects/RecordableCursor.h"
#include "engine/base/Testing.h"

using namespace engine;

namespace vantor {
namespace {

using engine::Ref, engine::SceneObject, engine::Transform, engine::Vector2, engine::Vector3;

// Leaves room for the rounding that turning brings, and prints the value on failure.
void ExpectNear(Vector3 value, Vector3 expected) {
  EXPECT_LT(engine::Distance(value, expected), 1e-3f) << value.x << " " << value.y << " " << value.z;
}

// root
//   A
//     B
//       C
//   B
//     A
class TreeTest : public testing::Test {
 protected:
  static Ref<SceneObject> Add(const char* name, const Ref<SceneObject>& parent) {
    return SceneObject::Create(name, &parent->Transform());
  }
  // Members are made in the order of their declaration: the app before the first object, and each
  // object before its children.
  engine::TestApp test{0.1};
  Ref<SceneObject> root = SceneObject::Create("root");
  Ref<SceneObject> a = Add("A", root), ab = Add("B", a), abc = Add("C", ab), b = Add("B", root), ba = Add("A", b);
};

using GameObjectExtensionsTest = TreeTest;
using TransformHelperTest = TreeTest;

TEST_F(TransformHelperTest, ReplacesSingleNumbers) {
  Transform& parent = a->Transform();
  Transform& child = ab->Transform();
  // Turned by 90 degrees, so that world and local angles of the child differ.
  parent.SetPose({1, 2, 3}, engine::Quaternion::FromEuler({0, 90, 0}));
  SetPosition(parent, kKept, 5);
  ExpectNear(parent.Position(), {1, 5, 3});
  SetLocalPosition(child, 1, kKept, 2);
  ExpectNear(child.LocalPosition(), {1, 0, 2});
  child.SetLocalEulerAngles({10, 20, 30});
  SetLocalRotation(child, kKept, 50);
  ExpectNear(child.LocalEulerAngles(), {10, 50, 30});
  SetRotation(child, 0, 0, 0);
  // Unturned in the world under a parent at 90 degrees means -90 locally, which is read back as
  // 270.
  ExpectNear(child.LocalEulerAngles(), {0, 270, 0});
  // Without any numbers this changes nothing, so x is still 1 below.
  SetScale(child);
  SetScaleY(child, 4);
  SetScaleZ(child, 3);
  ExpectNear(child.LocalScale(), {1, 4, 3});
  ApplyFrom(parent, child);
  ExpectNear(parent.LocalScale(), {1, 4, 3});
  ResetTransform(child);
  ExpectNear(child.Position(), {});
  EXPECT_NEAR(ToAngle({-1, 1}), 135, 1e-4);
}

TEST_F(TransformHelperTest, FindsByName) {
  Transform& top = root->Transform();
  EXPECT_EQ(FindChildWithName(top, "root"), &top);
  EXPECT_EQ(FindChildWithName(top, "B"), &b->Transform());  // a direct child before a deeper one
  EXPECT_EQ(FindChildWithName(top, "C"), &abc->Transform());
  // Upper and lower case matter.
  EXPECT_EQ(FindChildWithName(top, "c"), nullptr);
  EXPECT_EQ(FindChildrenWithName(top, "A"), (std::vector{&a->Transform(), &ba->Transform()}));
  // The search includes the transform that it starts from.
  EXPECT_EQ(FindChildrenWithName(a->Transform(), "A").size(), 1u);
}

TEST_F(TransformHelperTest, VisitsAndDestroysTheChildrenOfThisMoment) {
  std::string visited;
  ForAllChildren(root->Transform(), [&](Transform& child) {
    visited += child.Name();
    // The tree changes during the walk: A moves below B, and each of the two calls adds a child to
    // the root. The walk still visits just A and B, and B with the two new ones makes 3.
    a->Transform().SetParent(&b->Transform());
    Add("new", root);
  });
  EXPECT_EQ(visited, "AB");
  EXPECT_EQ(root->Transform().ChildCount(), 3u);
  DestroyAllChildren(root->Transform());
  // Destroyed objects stay in the tree until the frame has run.
  EXPECT_EQ(root->Transform().ChildCount(), 3u);
  test.Frames();
  EXPECT_EQ(root->Transform().ChildCount(), 0u);
}

TEST_F(TransformHelperTest, RescalesAndDraws) {
  engine::RectTransform& rect = *SceneObject::CreateRect("rect")->RectTransform();
  rect.SetSizeDelta({100, 50});
  Rescale(rect, 200, 200);
  EXPECT_EQ(rect.SizeDelta(), (Vector2{200, 100}));
  // From 200 by 100 the factors are 2 and 4; COVER takes 4.
  Rescale(rect, 400, 400, RESCALE_MODE::COVER);
  EXPECT_EQ(rect.SizeDelta(), (Vector2{800, 400}));
  // No factor can be worked out from a size of zero, so it has to stay zero.
  rect.SetSizeDelta({});
  Rescale(rect, 200, 200);
  EXPECT_EQ(rect.SizeDelta(), Vector2());
  for (int i = 0; i < 100; ++i) {
    const Vector3 point = RandomPointInside({2, 0, 6});
    // The limits are half of each length, and a flat box gives 0 for y.
    EXPECT_TRUE(std::abs(point.x) <= 1 && point.y == 0 && std::abs(point.z) <= 3);
  }
}

TEST_F(GameObjectExtensionsTest, TellsAboutObjects) {
  EXPECT_EQ(GetHierarchyName(*root), "root");
  EXPECT_EQ(GetHierarchyName(*abc), "root/A/B/C");
  EXPECT_EQ(GetChildren(*root), (std::vector{a, b}));
  SetLayerToAllChildren(*a, 5);
  // 5 for A, 5 for C two levels below and 0 for the root, which is not touched.
  EXPECT_EQ(abc->Layer() + a->Layer() + root->Layer(), 10);
  SetActiveIfNeeded(a, false);
  SetActiveIfNeeded({}, false);
  EXPECT_FALSE(a->IsActiveSelf());

  EXPECT_TRUE(IsSceneObject(a));
  EXPECT_FALSE(IsSceneObject(SceneObject::CreateAsleep("template")) || IsSceneObject({}));
  // The flags count as a whole value: 8 rules the object out, but 9, which contains the same bit,
  // does not.
  for (const auto& [flags, isSceneObject] : {std::pair{8, false}, {61, false}, {9, true}, {1, true}}) {
    a->SetHideFlags(static_cast<engine::HideFlags>(flags));
    EXPECT_EQ(IsSceneObject(a), isSceneObject) << flags;
  }
  a->Add<RecordableCursor>();
  EXPECT_TRUE(HasComponent<RecordableCursor>(*a));
  // Only the object itself is asked; the component on its parent doesn't count.
  EXPECT_FALSE(HasComponent<RecordableCursor>(ab->Transform()));
}

TEST_F(GameObjectExtensionsTest, RunsActionsLater) {
  std::string done;
  bool ready = false;
  engine::Component& host = a->Add<RecordableCursor>();
  // A delay of 0 and a condition that already holds both run within the call, before any frame.
  ExecuteWithDelay(host, 0, [&] { done += "now "; });
  ExecuteWhen(host, [&] { return !ready; }, [&] { done += "so "; });
  EXPECT_EQ(done, "now so ");
  // With game time stopped, only the delay that was asked to run in real time comes to its end.
  test.app.Time().timeScale = 0;
  ExecuteWithDelay(host, 0.25f, [&] { done += "game "; });
  ExecuteWithDelay(host, 0.25f, [&] { done += "real "; }, true);
  ExecuteWhen(host, [&] { return ready; }, [&] { done += "ready "; });
  test.Frames(5);
  EXPECT_EQ(done, "now so real ");
  ready = true;
  test.app.Time().timeScale = 1;
  test.Frames();
  // One frame is enough for the condition, but not for the 0.25 of game time that starts to pass
  // only now.
  EXPECT_EQ(done, "now so real ready ");
  // Switching off the host also stops what waits on it: "game" doesn't come, though as many frames
  // were enough for "real".
  a->SetActive(false);
  test.Frames(5);
  EXPECT_EQ(done, "now so real ready ");
}

TEST_F(TransformHelperTest, ResetsAndStretches) {
  const auto panel = SceneObject::CreateRect("panel", &root->Transform());
  const auto rect = SceneObject::CreateRect("rect", &panel->Transform())->RectTransform();
  rect->SetPose({7, 8, 9}, engine::Quaternion::FromEuler({0, 90, 0}));
  rect->SetAnchoredPosition({5, 6});
  ResetRectTransform(*rect);
  ExpectNear(rect->LocalPosition(), {});
  EXPECT_EQ(rect->LocalRotation(), engine::Quaternion());
  // Moves the pivot to a corner to show that stretching doesn't depend on it.
  rect->SetPivot({0, 1});
  StretchToParent(rect);
  EXPECT_EQ(rect->Size(), panel->RectTransform()->Size());
  StretchToParent({});

  ab->Transform().SetPosition({1, 2, 3});
  // Not an interface element, so its place must stay.
  ResetRectTransform(ab->Transform());
  ExpectNear(ab->Transform().Position(), {1, 2, 3});
  a->Transform().SetPosition({1, 1, 1});
  ResetLocalTransform(ab->Transform());
  // The local origin is the place of the parent.
  ExpectNear(ab->Transform().Position(), {1, 1, 1});
}

TEST_F(TransformHelperTest, KnowsTheTree) {
  const Ref<Transform> top(&root->Transform()), leaf(&abc->Transform());
  EXPECT_TRUE(IsChildOfRecursively(leaf, top) && IsChildOfRecursively(top, top));
  EXPECT_FALSE(IsChildOfRecursively(top, leaf) || IsChildOfRecursively(top, {}));

  // Begins with three empty entries, which the call has to clear away.
  std::vector<Ref<RecordableCursor>> found(3);
  const Ref<RecordableCursor> deep(&abc->Add<RecordableCursor>()), second(&b->Add<RecordableCursor>());
  // Lies below B, which has the component too, so it must not be listed.
  ba->Add<RecordableCursor>();
  GetDirectComponentsInChildren(*root, found);
  EXPECT_EQ(found, (std::vector{deep, second}));
  // Now the root has one itself, and the search ends there.
  const Ref<RecordableCursor> first(&root->Add<RecordableCursor>());
  GetDirectComponentsInChildren(*root, found);
  EXPECT_EQ(found, std::vector{first});
}

}  // namespace
}  // namespace vantor

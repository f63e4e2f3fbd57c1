/*
 * Checks the mask as players meet it: buttons with holes are put on the page, points are tapped,
 * and a string collects the names of the buttons that were clicked. The first test goes through
 * touches, overlaps and the coming and going of the HUD. The other two hold back its load to see
 * what follows when it fails or when it ends with no hole left.
 */
#include <gtest/gtest.h>

#include "engine/content/Testing.h"
#include "engine/interface/CanvasGroup.h"
#include "ui/components/ButtonView.h"
#include "ui/popups/OverlayFullscreenMaskHudView.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct OverlayFullscreenMask : testing::Test {
  OverlayFullscreenMask() { service = Serve<OverlayFullscreenMaskService>(test); }
  // A button on the page with a hole for it.
  Ref<OverlayMaskHole> AddHole(Vector2 place, float intensity, const std::string& name) {
    const Ref<SceneObject> object = SceneObject::CreateRect(name, test.root->PagesHolder().Get());
    object->RectTransform()->SetSizeDelta({200, 200});
    object->RectTransform()->SetAnchoredPosition(place);
    object->Add<Image>();
    object->Add<ButtonView>().OnClick.Add([this, name] { heard += name + " "; });
    object->Add<CanvasGroup>().SetAlpha(intensity);
    const Ref<OverlayMaskHole> hole(&object->Add<OverlayMaskHole>());
    // Time for the HUD to load and for the mask to take on the intensity.
    test.Seconds(0.3);
    return hole;
  }
  std::string Tap(Vector2 place) {
    const Vector2 point = test.root->Transform().TransformPoint({place.x, place.y, 0}).XY();
    Input::Current().PressPointer(0, point);
    test.Frames();
    Input::Current().ReleasePointer(0, point);
    test.Frames();
    // Hands out the names and clears them, so each tap is judged alone.
    return std::exchange(heard, {});
  }
  Ref<OverlayFullscreenMaskHudView> Hud() const {
    return test.root->Owner().GetInChildren<OverlayFullscreenMaskHudView>(true);
  }
  TestUi test;
  Ref<OverlayFullscreenMaskService> service;
  std::string heard;
};

TEST_F(OverlayFullscreenMask, OnlyHolesCanBeTouched) {
  // Each is 200 wide, so they cover -100 to 100 and 0 to 200: the point 50 lies in both, 150 only
  // in the second.
  const auto first = AddHole({0, 0}, 0.3f, "first"), second = AddHole({100, 0}, 0.8f, "second");
  const Ref<SceneObject> other = SceneObject::CreateRect("Other", test.root->PagesHolder().Get());
  other->RectTransform()->SetAnchoredPosition({0, 500});
  other->Add<Image>();
  other->Add<ButtonView>().OnClick.Add([this] { heard += "other "; });
  test.Frames();
  const Ref<CanvasGroup> mask = Hud()->Transform().Child(0).Get<CanvasGroup>();
  EXPECT_FLOAT_EQ(mask->Alpha(), 0.8f);
  EXPECT_EQ(Tap({50, 0}), "first ");  // it came first
  EXPECT_EQ(Tap({150, 0}), "second ");
  EXPECT_EQ(Tap({0, 500}), "");
  // The hole stays registered but no longer counts as open, so the touch goes on to the next.
  first->SetIntensity(0);
  EXPECT_EQ(Tap({50, 0}), "second ");
  second->SetIntensity(0);
  // The mask stops blocking only in its next OnFrame.
  test.Frames();
  EXPECT_EQ(Tap({0, 500}), "other ");

  service->Register(first);
  // Registering a hole again changes nothing.
  EXPECT_EQ(service->Holes().size(), 2u);
  first->SetEnabled(false);
  EXPECT_TRUE(Hud());
  // Destroying the object disables its hole, the last one left, and so the HUD must go.
  Destroy(Ref(&second->Owner()));
  test.Seconds(0.5);
  EXPECT_FALSE(Hud());
  first->SetEnabled(true);
  test.Seconds(0.5);
  EXPECT_TRUE(Hud());
}

TEST_F(OverlayFullscreenMask, ComesAgainAfterAFailedLoad) {
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  AddHole({0, 0}, 1, "first");
  ASSERT_EQ(gate->Waiting().size(), 1u);
  gate->Fail(gate->Waiting()[0]);
  test.Seconds(0.5);
  EXPECT_FALSE(Hud());
  // The first hole is still there, but only a new registration starts another load.
  AddHole({0, 300}, 1, "second");
  gate->Release(gate->Waiting()[0]);
  test.Seconds(0.5);
  EXPECT_TRUE(Hud());
}

TEST_F(OverlayFullscreenMask, GoesWhenItComesTooLate) {
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  // The hole leaves while the load is held, when there is no view to hide yet. ShowHud must do it
  // on arrival.
  AddHole({0, 0}, 1, "hole")->SetEnabled(false);
  ASSERT_EQ(gate->Waiting().size(), 1u);
  gate->Release(gate->Waiting()[0]);
  test.Seconds(0.5);
  EXPECT_FALSE(Hud());
}

}  // namespace
}  // namespace vantor

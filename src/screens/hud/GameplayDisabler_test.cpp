/*
 * Fades nested canvas groups and checks after each step whether the simulation is paused.
 */
#include "screens/hud/GameplayDisabler.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasGroup.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(GameplayDisablerTest, StopsTheRunOnlyWhileNothingShinesThrough) {
  TestEntities test;
  Serve<RenderingService>(test);
  CanvasGroup& root = SceneObject::CreateRect("Root")->Add<CanvasGroup>();
  CanvasGroup& page = SceneObject::CreateRect("Page", &root.Transform())->Add<CanvasGroup>();
  page.SetAlpha(0.5f);
  const auto screen = SceneObject::CreateRect("Screen", &page.Transform());
  screen->Add<GameplayDisabler>();
  const auto isPaused = [&] {
    test.Frames();
    return test.simulation->IsPaused();
  };
  EXPECT_FALSE(isPaused());
  page.SetAlpha(1);
  EXPECT_TRUE(isPaused());
  // The page's 1 times the root's 0.9 is 0.9, so the run goes on.
  root.SetAlpha(0.9f);
  EXPECT_FALSE(isPaused());
  // Now the root's 0.9 is left out and the page's 1 stands alone.
  page.SetIgnoresParents(true);
  EXPECT_TRUE(isPaused());
  // The opacity is still 1 here; it is OnDisable that gives the tokens back.
  screen->SetActive(false);
  EXPECT_FALSE(isPaused());
}

}  // namespace
}  // namespace vantor

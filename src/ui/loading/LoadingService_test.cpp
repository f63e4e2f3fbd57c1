/*
 * Runs the loading service on a test UI and checks the HUD's state and alpha as time passes. The
 * tests cover overlapping tokens, tokens that change during an animation, scene switches behind
 * the cover, and a HUD destroyed halfway. TestScenes stands in as the source of scenes and checks
 * at the moment of loading that the screen is covered.
 */
#include "ui/loading/LoadingService.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasGroup.h"
#include "framework/scenes/ScenesService.h"
#include "ui/components/InputBlockerService.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Hud() searches the world on each call, so it also notices a HUD that was destroyed or replaced.
class LoadingServiceTest : public testing::Test {
 public:
  LoadingServiceTest() { loading = Serve<LoadingService>(test); }
  static Ref<LoadingHudView> Hud() { return SceneWorld::Current().FindFirst<LoadingHudView>(); }
  static bool IsShown() { return Hud() && Hud()->isShown; }
  static float Alpha() { return Hud()->Get<CanvasGroup>()->Alpha(); }

  TestUi test;
  Ref<LoadingService> loading;
};

TEST_F(LoadingServiceTest, CoversTheScreenAsLongAsAnybodyLoads) {
  const auto first = loading->ShowLoading(), second = loading->ShowLoading();
  test.Seconds(1);
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(Alpha(), 1);
  // The new sibling takes the last place, and the HUD's next late frame has to win it back.
  SceneObject::CreateRect("Another HUD", Hud()->Transform().Parent());
  test.Frames();
  EXPECT_EQ(Hud()->Transform().Parent()->Children().back(), &Hud()->Transform());
  first->Dispose();
  test.Seconds(1);
  EXPECT_TRUE(IsShown() && loading->IsLoading());
  second->Dispose();
  EXPECT_FALSE(loading->IsLoading());
  test.Seconds(1);
  EXPECT_FALSE(IsShown());
  EXPECT_EQ(Alpha(), 0);
}

TEST_F(LoadingServiceTest, EndsEachAnimationBeforeTheNextBegins) {
  // Both tokens are gone at once, but the first has already started the HUD's way in, which runs
  // to its end before the HUD hides.
  for (int i = 0; i < 2; ++i) loading->ShowLoading()->Dispose();
  test.Frames(10);
  EXPECT_TRUE(IsShown());  // on its way in, though nobody loads any more
  EXPECT_LT(Alpha(), 1);
  while (Alpha() < 1) {
    test.Frames();
    ASSERT_TRUE(IsShown());
  }
  while (IsShown()) test.Frames();

  const Ref<LoadingHudView> hud = Hud();
  // The HUD is fading out by now. The new token must wait for alpha 0 before the same view is
  // shown again.
  const auto token = loading->ShowLoading();
  while (Alpha() > 0) {
    EXPECT_FALSE(IsShown());
    test.Frames();
  }
  test.Seconds(1);
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(Hud(), hud);
}

struct TestScenes : SceneSource {
  std::vector<std::string> Names() override { return {"Run"}; }
  Task<std::vector<Ref<SceneObject>>> Load(std::string) override {
    // A scene may only be loaded when the HUD is fully opaque.
    EXPECT_EQ(LoadingServiceTest::Alpha(), 1);
    ++loads;
    return Task<std::vector<Ref<SceneObject>>>::From({SceneObject::CreateAsleep("Train")});
  }
  int loads = 0;
};
TEST_F(LoadingServiceTest, ScenesAreSwitchedWhereNobodySeesIt) {
  const auto source = New<TestScenes>();
  SceneWorld::Current().SetSource(source);
  Serve<InputBlockerService>(test);
  Serve<ScenesService>(test)->SetPersistentScene(SceneWorld::Current().Active()->Name());
  // Both calls are made before either is awaited, so the second finds the first one's flag and
  // answers false.
  const Task<bool> first = loading->SwitchScene("Run"), second = loading->SwitchScene("Run");
  EXPECT_FALSE(test.Await(second));
  EXPECT_TRUE(test.Await(first));
  EXPECT_EQ(SceneWorld::Current().Active()->Name(), "Run");
  EXPECT_TRUE(test.Await(loading->SwitchScene("Run"))) << "anew";
  EXPECT_EQ(source->loads, 2);

  const Task<bool> overtaken = loading->SwitchScene("Run");
  // The switch still waits for the HUD here. The reset ends that wait before a scene is loaded, so
  // the count stays at 2.
  loading->ResetService();
  EXPECT_FALSE(test.Await(overtaken)) << "the game begins anew, elsewhere";
  EXPECT_EQ(source->loads, 2);
}

TEST_F(LoadingServiceTest, GoesOnWhenTheHudIsDestroyed) {
  const auto token = loading->ShowLoading();
  test.Frames(10);
  // The HUD goes while ShowHud waits for its animation. That wait must end, or the next token
  // would find the service busy and bring up no HUD.
  DestroyNow(&Hud()->Owner());
  token->Dispose();
  test.Frames(2);
  const auto next = loading->ShowLoading();
  test.Seconds(1);
  EXPECT_TRUE(IsShown());
}

}  // namespace
}  // namespace vantor

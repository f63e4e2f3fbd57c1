#include "ui/loading/LoadingService.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasGroup.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class LoadingServiceTest : public testing::Test {
 protected:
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
  const auto token = loading->ShowLoading();
  while (Alpha() > 0) {
    EXPECT_FALSE(IsShown());
    test.Frames();
  }
  test.Seconds(1);
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(Hud(), hud);
}

TEST_F(LoadingServiceTest, GoesOnWhenTheHudIsDestroyed) {
  const auto token = loading->ShowLoading();
  test.Frames(10);
  DestroyNow(&Hud()->Owner());
  token->Dispose();
  test.Frames(2);
  const auto next = loading->ShowLoading();
  test.Seconds(1);
  EXPECT_TRUE(IsShown());
}

}  // namespace
}  // namespace vantor

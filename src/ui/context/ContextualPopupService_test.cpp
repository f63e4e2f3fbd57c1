/*
 * Runs the popup service together with a real GameContextService on a test interface. Titles
 * closes whatever popups appear and joins their titles, so one string tells both which popups came
 * and in what order.
 */
#include "ui/context/ContextualPopupService.h"

#include <gtest/gtest.h>

#include "ui/views/GenericPopupView.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using enum EGameContext;

class ContextualPopupServiceTest : public testing::Test {
 protected:
  ContextualPopupServiceTest() {
    // The popup service depends on the context service, so that one is served first. Its start
    // sets the context to META.
    context = Serve<GameContextService>(test);
    popups = Serve<ContextualPopupService>(test);
  }
  void Enqueue(EGameContext when, std::string title, int priority) {
    popups->EnqueuePopupForContext(when, New<GenericPopupConfig>(std::move(title), "", "", false), priority);
  }
  // Closes one popup after another, and tells the titles of those that were seen.
  std::string Titles() {
    std::string titles;
    // Five rounds of a second each give a popup time to appear after the one before it was closed.
    for (int i = 0; i < 5; ++i) {
      test.Seconds(1);
      for (const auto& popup : SceneWorld::Current().FindAll<GenericPopupView>()) {
        if (!popup->isShown) continue;
        titles += popup->config->Title;
        popup->Close();
      }
    }
    return titles;
  }

  TestUi test;
  Ref<GameContextService> context;
  Ref<ContextualPopupService> popups;
};

TEST_F(ContextualPopupServiceTest, ShowsPopupsWhenTheirContextIsSetAgain) {
  EXPECT_EQ(context->GetContext(), META);
  Enqueue(META, "a", 0);
  Enqueue(META, "b", 5);
  Enqueue(GAMEPLAY, "c", 9);
  popups->EnqueuePopupForContext(META, nullptr);
  // The context is META already, but popups wait until it is set anew.
  EXPECT_EQ(Titles(), "");
  context->SetContext(META);
  // Priority 5 comes before 0, hence "ba". The request without a configuration left nothing
  // behind, and "c" waits for GAMEPLAY.
  EXPECT_EQ(Titles(), "ba");
  context->SetContext(META);
  // The requests were taken out the first time, so setting the context again shows nothing.
  EXPECT_EQ(Titles(), "");
  context->SetContext(GAMEPLAY);
  EXPECT_EQ(Titles(), "c");
}

TEST_F(ContextualPopupServiceTest, ForgetsAllWhenItIsReset) {
  Enqueue(META, "a", 0);
  popups->ResetService();
  // The reset drops "a" and also stops listening, so "b" isn't shown either although it is added
  // later.
  Enqueue(META, "b", 0);
  context->SetContext(META);
  EXPECT_EQ(Titles(), "");
}

TEST_F(ContextualPopupServiceTest, ListenersHearOfEachCall) {
  std::vector<EGameContext> heard;
  const GameContextService::Listener listener([&](EGameContext now) { heard.push_back(now); });
  context->RegisterToContextChange(listener);
  for (const EGameContext now : {GAMEPLAY, GAMEPLAY}) context->SetContext(now);
  // A reset doesn't remove listeners: this one hears NONE, and misses SHOP only because it was
  // unregistered.
  context->ResetService();
  context->UnregisterFromContextChange(listener);
  context->SetContext(SHOP);
  EXPECT_EQ(heard, (std::vector{GAMEPLAY, GAMEPLAY, NONE}));
}

}  // namespace
}  // namespace vantor

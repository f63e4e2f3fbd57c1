/*
 * Plays through the four ways to leave the rating popup, each in a fresh TestUi. Every case first
 * asks without a store page, then with one, touches the popup, and checks answer, opened link and
 * report. After that it asks twice more: in the same session, and in a new one.
 */
#include "meta/prompts/RatingPopUpService.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/input/ScreenReader.h"
#include "engine/system/Application.h"
#include "session/reports/NavigationEventsService.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

TEST(RatingPopUpServiceTest, AsksOnceInASessionAndNeverAgainWhoHasAnswered) {
  const struct {
    const char* button;  // none: a touch beside the popup
    MESSAGE_STATE answer;
    bool opensStore, asksAgain;
  } cases[] = {{"Rate", MESSAGE_STATE::RATED, true, false},
               {"Remind", MESSAGE_STATE::REMIND, false, true},
               {"Declined", MESSAGE_STATE::DECLINED, false, false},
               {"", MESSAGE_STATE::CLOSED, false, true}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.button);
    TestUi test;
    Serve<NavigationEventsService>(test);
    const auto rating = Serve<RatingPopUpService>(test);
    EXPECT_EQ(test.Await(rating->ShowRatePopUp("test")), MESSAGE_STATE::NOT_SHOWN) << "there is no page to rate it on";
    // The call without a page has already used up the session.
    rating->ResetService();
    test.TakeEvents();
    // Works because the service loads its settings from the same address and gets this very
    // object.
    engine::Content::Current().Load<RatingSettings>(RatingSettings::ADDRESS)->storeHost = "store.example";
    // Not awaited yet: the task ends only once the popup closes, and the touch for that is still
    // to come.
    const auto answer = rating->ShowRatePopUp("test");
    test.Seconds(1);
    EXPECT_TRUE(engine::ScreenReader::Current().showsText("Like the Game?"));
    const auto button = engine::ScreenReader::Current().findElement(each.button);
    // Where no element is found, the touch goes to (540, 60), outside the popup.
    const engine::Vector2 point = button.value_or(engine::Vector2{540, 60});
    engine::Input::Current().PressPointer(0, point);
    test.Frames();
    engine::Input::Current().ReleasePointer(0, point);
    EXPECT_EQ(test.Await(answer), each.answer);
    const auto& links = engine::Application::Current().OpenedLinks();
    ASSERT_EQ(links.size(), each.opensStore ? 1u : 0u);
    const std::string page = "https://store.example/store/apps/details?id=";
    if (each.opensStore) EXPECT_EQ(links[0], page + std::string(engine::Application::Identifier()));
    EXPECT_EQ(test.TakeEvents().front(), "show_popup");

    EXPECT_EQ(test.Await(rating->ShowRatePopUp("test")), MESSAGE_STATE::NOT_SHOWN);
    // The session flag stops the call before anything is reported.
    EXPECT_TRUE(test.TakeEvents().empty());
    rating->ResetService();  // another session
    const auto second = rating->ShowRatePopUp("test");
    test.Seconds(1);
    // A task that is still open after a second means that the popup waits for an answer. After
    // RATED or DECLINED it has already ended with NOT_SHOWN.
    EXPECT_EQ(second.IsCompleted(), !each.asksAgain);
    // Expected in all four cases, since the report comes before the look at the remembered answer.
    EXPECT_EQ(test.TakeEvents().front(), "show_popup");
  }
}

}  // namespace
}  // namespace vantor

/*
 * Plays the game against a scripted server and checks which analytics events reach it. The fixture
 * notes in told what the AnalyticsService raises, and the first test compares that with the
 * published batches, by content and order. The second checks that nothing is sent until the player
 * has accepted.
 */
#include <set>

#include "analytics/inhouse/Testing.h"
#include "app/Testing.h"
#include "backend/online/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/scenes/ScenesCommands.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// A played game whose events go to a server.
class AnalyticsTest : public PlayedGame {
 protected:
  // The server is connected before Start, so that requests made while starting already go to it.
  // The listener can be added only once the service exists; what was raised earlier is not in
  // told.
  explicit AnalyticsTest(bool isAsked = false) {
    if (isAsked) RemoteSettingsHandler::SetConfig({});
    ConnectTo(server);
    ConnectAnalyticsTo(server);
    Start();
    Await([] { return static_cast<bool>(TryGetService<AnalyticsService>()); });
    Get<AnalyticsService>()->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { told.push_back(event); });
  }
  // Gives told.size() when no noted event has this id, which the caller must rule out before it
  // uses the place as an index.
  size_t PlaceOf(const Published& event) const {
    const auto isIt = [id = event.data["id"].Value()](const auto& sent) { return sent->Id() == id; };
    return static_cast<size_t>(std::ranges::find_if(told, isIt) - told.begin());
  }

  engine::ScriptedServer server;
  std::vector<engine::Ptr<UserEvent>> told;
};

// As "key=value", in the order in which they were given.
Texts ParametersOf(const UserEvent& event) {
  Texts texts;
  for (const auto& [key, value] : event.Parameters()) {
    // Empty values are left out, so the size of this list counts the filled parameters alone.
    if (!value.empty()) texts.push_back(key + "=" + value);
  }
  return texts;
}
Texts ParametersOf(const Published& event, size_t count) {
  Texts texts;
  const Texts keys = event.data.AsObject().Keys();
  // Walks the keys from the last one back and stops after count of them: from a, b, c with a count
  // of 2 come c and b. The comparison thus expects an event's own parameters at the end of the
  // object, last one first.
  for (size_t k = keys.size(); texts.size() < count && k-- > 0;) {
    texts.push_back(keys[k] + "=" + event.data[keys[k]].Value());
  }
  return texts;
}

TEST_F(AnalyticsTest, WhatHappensInARunArrivesExactlyAndInOrder) {
  AwaitElement("AbilityButton");
  Tap("AbilityButton");
  test.Seconds(8);
  size_t count = 0;
  for (const PublishedBatch& batch : PublishedTo(server)) {
    std::optional<size_t> next;  // within a batch events follow one another as they were told
    for (const Published& event : batch) {
      const std::string name = event.data["name"].Value();
      // These events are neither compared nor counted, so the equality at the end holds only if
      // told has none of them.
      if (name == "temporary_user_id_attribution" || event.data["is_early_event"] != nullptr) continue;
      if (!next) next = PlaceOf(event);
      ASSERT_LT(*next, told.size()) << name;
      EXPECT_EQ(name, told[*next]->Key());
      const Texts sent = ParametersOf(*told[(*next)++]);
      ASSERT_EQ(ParametersOf(event, sent.size()), sent) << name;
      ++count;
    }
  }
  // Each counted event matched one in told, so a differing number would mean that some were lost
  // or sent twice.
  EXPECT_EQ(count, told.size());
  EXPECT_GT(count, 40u);
}

struct ConsentTest : AnalyticsTest {
  ConsentTest() : AnalyticsTest(true) {}
};

TEST_F(ConsentTest, NothingLeavesTheDeviceBeforeThePlayerHasAnswered) {
  // The second round runs after a restart without an answer: the question has to come back, and
  // still nothing may be sent. Losing and regaining focus must not set off a send either.
  for (const bool isAskedAgain : {false, true}) {
    AwaitElement("Accept all");
    test.Seconds(20);
    test.app.SetFocus(false);
    test.app.SetFocus(true);
    test.Seconds(5);
    EXPECT_EQ(server.Requests("token").size() + PublishedTo(server).size(), 0u);
    if (!isAskedAgain) ScenesCommands::RestartGame();
    test.Frames(3);
  }
  Tap("Accept all");
  test.Seconds(10);
  std::set<std::string> names;
  for (const PublishedBatch& batch : PublishedTo(server)) {
    for (const Published& event : batch) names.insert(event.data["name"].Value());
  }
  for (const char* name : {"temporary_user_id_attribution", "session_start", "display_cmp_popup"}) {
    EXPECT_TRUE(names.contains(name)) << name;
  }
}

}  // namespace
}  // namespace vantor

#include "analytics/inhouse/Testing.h"
#include "app/Testing.h"
#include "backend/online/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// A played game whose events go to a server.
class AnalyticsTest : public PlayedGame {
 protected:
  AnalyticsTest() {
    ConnectTo(server);
    ConnectAnalyticsTo(server);
    Start();
    Await([] { return static_cast<bool>(TryGetService<AnalyticsService>()); });
    Get<AnalyticsService>()->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { told.push_back(event); });
  }
  // User events without the early copies, in the order in which they came.
  std::vector<Published> Arrived() const {
    std::vector<Published> events;
    for (const PublishedBatch& batch : PublishedTo(server)) {
      for (const Published& event : batch) {
        const bool isFirst = event.data["name"] == "temporary_user_id_attribution";
        if (!isFirst && event.data["is_early_event"] == nullptr) events.push_back(event);
      }
    }
    return events;
  }

  engine::ScriptedServer server;
  std::vector<engine::Ptr<UserEvent>> told;
};

TEST_F(AnalyticsTest, WhatHappensInARunArrivesExactlyAndInOrder) {
  AwaitElement("AbilityButton");
  Tap("AbilityButton");
  test.Seconds(8);
  const std::vector<Published> arrived = Arrived();
  ASSERT_GT(arrived.size(), 20u);
  for (size_t i = 0; i < arrived.size(); ++i) {
    Texts sent, came = {"name=" + arrived[i].data["name"].Value()};
    const std::vector<std::string> keys = arrived[i].data.AsObject().Keys();
    for (const auto& [key, value] : told.at(i)->Parameters()) {
      if (!value.empty()) sent.push_back(key + "=" + value);
    }
    for (size_t k = keys.size(); came.size() <= sent.size() && k-- > 0;) {
      came.push_back(keys[k] + "=" + arrived[i].data[keys[k]].Value());
    }
    sent.insert(sent.begin(), "name=" + told[i]->Key());
    EXPECT_EQ(came, sent);
  }
}

}  // namespace
}  // namespace vantor

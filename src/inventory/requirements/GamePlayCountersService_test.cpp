/*
 * Checks that a listener may reset the whole service while a finished game is still being
 * announced.
 */
#include "inventory/requirements/GamePlayCountersService.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

TEST(GamePlayCountersServiceTest, ListenersMayChangeTheCounters) {
  engine::TestApp test;
  const auto counters = engine::New<GamePlayCountersService>();
  for (const char* id : {"a", "b"}) counters->RegisterCounter(id);
  int calls = 0;
  counters->RegisterToGameCounterChanged("a", [&] { ++calls, counters->ResetService(); });
  counters->RegisterToGameCounterChanged("b", [&] { ++calls; });
  counters->FinishGame(true);
  // The first listener removes both, so "b", though still on the list of ids, finds nobody to
  // call.
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(test.log.empty());
}

}  // namespace
}  // namespace vantor

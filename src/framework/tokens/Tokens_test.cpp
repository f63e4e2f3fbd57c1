/*
 * Checks that overlapping tokens switch a state once on and once off, that flags are reported as
 * differences, and that a failing listener can't keep a state on.
 */
#include "framework/tokens/Tokens.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(TokensTest, StateIsOnWhileATokenLives) {
  std::vector<bool> states;
  TokenFactory factory([&](bool on) { states.push_back(on); });
  const auto a = factory.RequestToken(), b = factory.RequestToken();
  a->Dispose();
  EXPECT_TRUE(factory.IsStateActive());
  b->Dispose();
  // Disposing again must not report a second time.
  b->Dispose();
  EXPECT_EQ(states, (std::vector{true, false}));

  enum Flags { One = 1, Two = 2 };
  std::vector<int> changes;
  FlagsTokenFactory<Flags> flags([&](const auto& change) {
    changes.insert(changes.end(), {change.currentFlags, change.addedFlags, change.removedFlags});
  });
  const auto one = flags.RequestToken(One);
  TokenContainer container({one, flags.RequestToken(Two)});
  EXPECT_TRUE(flags.HasFlags(Flags(One | Two)));
  container.Dispose();
  EXPECT_TRUE(container.IsEmpty());
  // Three numbers for each change: current, added, removed. One and then Two are claimed (1, 1, 0
  // and 3, 2, 0), then the container releases them in the same order (2, 0, 1 and 0, 0, 2).
  EXPECT_EQ(changes, (std::vector<int>{1, 1, 0, 3, 2, 0, 2, 0, 1, 0, 0, 2}));
}

TEST(TokensTest, AListenerThatFailsLeavesNoStateOn) {
  TestApp test;
  bool fails = true;
  TokenFactory factory([&](bool) {
    if (fails) throw Error("no");
  });
  // The error comes out of RequestToken itself, so no TokenHold is ever made; the request has to
  // undo its own claim.
  EXPECT_THROW(TokenHold(factory.RequestToken()), Error);
  EXPECT_FALSE(factory.IsStateActive());
  fails = false;
  {
    const TokenHold hold(factory.RequestToken());
    // Now the listener fails during the release. The destructor of the hold logs that error
    // instead of letting it out.
    fails = true;
  }
  EXPECT_FALSE(factory.IsStateActive());
  EXPECT_TRUE(test.Logged("no", LogKind::Exception));
}

}  // namespace
}  // namespace vantor

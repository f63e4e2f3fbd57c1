/*
 * Checks that input stays off while any token is held, and returns after a dispose, an exception
 * or a reset.
 */
#include "ui/components/InputBlockerService.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/input/Input.h"

namespace vantor {
namespace {

using namespace engine;

TEST(InputBlockerServiceTest, BlocksUntilTheLastTokenIsGone) {
  TestApp test;
  const auto service = Serve<InputBlockerService>(test);
  // Finds out by a key press whether input gets through, and releases the key so that the next
  // probe starts afresh.
  const auto isOn = [&] {
    Input::Current().PressKey(Key::A);
    test.Frames();
    const bool pressed = Input::Current().WasPressed(Key::A);
    Input::Current().ReleaseKey(Key::A);
    test.Frames();
    return pressed;
  };
  EXPECT_TRUE(isOn());
  const auto first = service->Block(), second = service->Block();
  // One of two holders is left, so input must stay off.
  first->Dispose();
  EXPECT_FALSE(isOn());
  second->Dispose();
  EXPECT_TRUE(isOn());
  try {
    const TokenHold hold(service->Block());
    EXPECT_FALSE(isOn());
    throw InvalidOperationError("Out of here.");
  } catch (const InvalidOperationError&) {
  }
  EXPECT_TRUE(isOn());
  // Never disposed here; the reset alone has to bring input back.
  const auto forgotten = service->Block();
  service->ResetService();
  EXPECT_TRUE(isOn());
}

}  // namespace
}  // namespace vantor

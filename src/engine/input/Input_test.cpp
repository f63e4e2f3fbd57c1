/*
 * Reports input as a window would, runs frames of a test app, and checks what Input and
 * InputAction make of it. Reports wait until the next call of Frames, so each reading belongs to
 * the frame that ran last. The action tests build on the same fixture and compare a log of the
 * events raised, which shows their order as well.
 */
#include "engine/input/Input.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/input/InputAction.h"

namespace engine {
namespace {

class InputTest : public testing::Test {
 protected:
  // The phases of a finger's frames, until it is gone.
  std::vector<PointerPhase> PhasesOf(int finger) {
    std::vector<PointerPhase> phases;
    // Runs at least one frame and ends only when the finger is gone from Pointers, so the finger
    // must be about to end: one that stays down would keep this going forever.
    while (true) {
      test.Frames();
      const Pointer* found = nullptr;
      for (const Pointer& pointer : input.Pointers()) {
        if (pointer.finger == finger) found = &pointer;
      }
      if (found == nullptr) return phases;
      phases.push_back(found->phase);
    }
  }

  // Declared before input, as members are initialised in this order and the app has to be there
  // when Input is looked up.
  TestApp test;
  Input& input = Input::Current();
};

TEST_F(InputTest, FastTapIsSeenWholeAndWhereItWas) {
  input.PressPointer(0, {10, 10});
  input.MovePointer(0, {50, 10});
  input.MovePointer(0, {80, 10});
  input.ReleasePointer(0, {90, 10});
  // Only the press is applied here; both moves and the release wait, so the tap begins where the
  // finger came down.
  test.Frames();
  EXPECT_EQ(input.CurrentPointer().phase, PointerPhase::Began);
  EXPECT_EQ(input.CurrentPointer().position, Vector2(10, 10));
  test.Frames();
  EXPECT_EQ(input.CurrentPointer().phase, PointerPhase::Ended);
  EXPECT_EQ(input.CurrentPointer().position, Vector2(90, 10));
  // The waiting reports are applied together, so the delta spans all of them: 90 - 10 = 80.
  EXPECT_EQ(input.CurrentPointer().delta, Vector2(80, 0));
  test.Frames();
  EXPECT_TRUE(input.Pointers().empty());
  EXPECT_EQ(input.CurrentPointer().position, Vector2(90, 10));
  EXPECT_FALSE(input.CurrentPointer().IsPressed());
}

TEST_F(InputTest, SecondFingerIsItsOwnPointer) {
  input.PressPointer(3, {10, 10});
  input.PressPointer(4, {200, 10});
  input.MovePointer(4, {220, 10});
  // Both fingers begin in the first frame. The move of finger 4 waits for the second, in which
  // finger 3 has nothing to report and is stationary.
  test.Frames(2);
  ASSERT_EQ(input.Pointers().size(), 2u);
  EXPECT_EQ(input.Pointers()[0].phase, PointerPhase::Stationary);
  EXPECT_EQ(input.Pointers()[1].phase, PointerPhase::Moved);
  EXPECT_EQ(input.CurrentPointer().finger, 3);
  // The first one lifts in the frame in which a third comes down: neither is missed.
  input.ReleasePointer(3, {10, 10});
  // This press waits one frame behind the release. Finger 4 is still down then, yet finger 5
  // becomes the current pointer, because finger 3 has ended.
  input.PressPointer(5, {30, 30});
  test.Frames();
  EXPECT_EQ(input.CurrentPointer().phase, PointerPhase::Ended);
  test.Frames();
  EXPECT_EQ(input.CurrentPointer().finger, 5);
  EXPECT_EQ(input.CurrentPointer().phase, PointerPhase::Began);
}

TEST_F(InputTest, KeysChangeOnceAFrame) {
  input.PressKey(Key::A);
  input.PressKey(Key::A);
  input.TypeText("aa");
  // A has changed already in this frame, so its release waits for the second frame and the press
  // after it for the third. The repeat and the text before it don't count as changes.
  input.ReleaseKey(Key::A);
  input.PressKey(Key::A);
  test.Frames();
  EXPECT_TRUE(input.WasPressed(Key::A) && input.IsHeld(Key::A) && !input.WasReleased(Key::A));
  EXPECT_EQ(input.TypedText(), "aa");
  test.Frames();
  EXPECT_TRUE(input.WasReleased(Key::A) && !input.IsHeld(Key::A));
  EXPECT_EQ(input.TypedText(), "");
  test.Frames();
  EXPECT_TRUE(input.WasPressed(Key::A));
  // A is still held from the frame before, so this is a repeat: typed, but not pressed.
  input.PressKey(Key::A);
  test.Frames();
  EXPECT_TRUE(input.WasTyped(Key::A) && !input.WasPressed(Key::A));
}

TEST_F(InputTest, SwitchingADeviceOffCancelsItsPresses) {
  input.PressPointer(0, {10, 10});
  input.PressKey(Key::Escape);
  test.Frames();
  InputDevice& device = input.Device(InputDeviceKind::Pointer);
  // Reported before the switch but not yet processed: the position below stays at {10, 10}, so the
  // cancelling wins over it.
  input.MovePointer(0, {500, 500});
  device.SetEnabled(false);
  input.PressPointer(1, {30, 30});
  device.SetEnabled(true);
  // The device is on again, but the press this belongs to is cancelled, so the finger shows no
  // Ended phase.
  input.ReleasePointer(0, {500, 500});
  EXPECT_EQ(PhasesOf(0), std::vector{PointerPhase::Cancelled});
  EXPECT_EQ(input.CurrentPointer().position, Vector2(10, 10));
  EXPECT_TRUE(input.IsHeld(Key::Escape));
}

TEST_F(InputTest, LosingTheFocusLetsEverythingGo) {
  input.PressPointer(0, {10, 10});
  input.PressKey(Key::Escape);
  test.Frames();
  // Unlike switching off one device, this ends the presses of pointer and keyboard alike.
  test.app.SetFocus(false);
  EXPECT_EQ(PhasesOf(0), std::vector{PointerPhase::Cancelled});
  EXPECT_FALSE(input.IsHeld(Key::Escape));
}

class InputActionTest : public InputTest {
 protected:
  void Record(InputAction& action) {
    // Makes one handler for each event, which appends such as "Back started; " to the log.
    const auto note = [this](const char* what) {
      return [this, what](InputAction& from) { log += from.Name() + " " + what + "; "; };
    };
    action.Started.Add(note("started"));
    action.Performed.Add(note("performed"));
    action.Cancelled.Add(note("cancelled"));
  }
  // Empties the log as well, so that the next check sees only what came after this one.
  std::string TakeLog() { return std::exchange(log, {}); }

  std::string log;
};

TEST_F(InputActionTest, ValueActionWithTwoBindings) {
  const auto back = New<InputAction>("Back", InputActionKind::Value, "<Keyboard>/escape");
  back->AddBinding("<Android>/backButton");
  // The throw comes before anything is added, so the action keeps its two bindings.
  EXPECT_THROW(back->AddBinding("<Keyboard>/nothing"), ArgumentError);
  Record(*back);
  input.PressKey(Key::Escape);
  test.Frames();
  EXPECT_EQ(TakeLog(), "");  // not enabled
  back->Enable();
  // Escape has been held since before Enable, and a value action counts from zero, so it starts
  // now.
  test.Frames();
  EXPECT_EQ(TakeLog(), "Back started; Back performed; ");
  input.ReleaseKey(Key::Escape);
  // Within one frame Escape goes up and the back button down. Both give {1, 0}, so the action sees
  // no change.
  input.PressKey(Key::BackButton);
  test.Frames();
  EXPECT_EQ(TakeLog(), "");  // the other button took over
  back->Disable();
  EXPECT_EQ(TakeLog(), "Back cancelled; ");
}

TEST_F(InputActionTest, PressAndPositionOfThePointer) {
  const auto press = New<InputAction>("Press", InputActionKind::Button, "<Pointer>/press");
  const auto position = New<InputAction>("Position", InputActionKind::Value, "<Pointer>/position");
  Record(*press);
  position->Performed.Add([&](InputAction& action) { log += fmt::format("at {}; ", action.Value().x); });
  // Press is enabled first and so updated first, but Value reads the input directly and gives the
  // new position before the position action has had its own update.
  press->Started.Add([&](InputAction&) { log += fmt::format("from {}; ", position->Value().x); });
  input.PressPointer(Pointer::kMouse, {1, 1});
  test.Frames();
  press->Enable();
  position->Enable();
  input.ReleasePointer(Pointer::kMouse, {2, 1});
  input.PressPointer(Pointer::kMouse, {5, 1});
  // The mouse was down before Enable, so its release cancels nothing. The second press waits for
  // the next frame, and only the move to 2 is noted.
  test.Frames();
  EXPECT_EQ(TakeLog(), "at 2; ");
  test.Frames();
  EXPECT_EQ(TakeLog(), "Press started; from 5; Press performed; at 5; ");
  input.Device(InputDeviceKind::Pointer).SetEnabled(false);
  // The pointer keeps its place when its press is cancelled, so the position action has nothing to
  // tell.
  test.Frames();
  EXPECT_EQ(TakeLog(), "Press cancelled; ");
}

TEST_F(InputActionTest, HandlerMayDropItsOwnAction) {
  auto once = New<InputAction>("Once", InputActionKind::Button, "<Keyboard>/space");
  Record(*once);
  once->Started.Add([&](InputAction& action) {
    action.Disable();
    // Disable has already blanked the entry in Input's list, and this drops the test's own
    // reference. Update still reads _inProgress after the handler returns, finds it false and
    // skips Performed.
    once = nullptr;
  });
  once->Enable();
  input.PressKey(Key::Space);
  test.Frames(2);
  EXPECT_EQ(TakeLog(), "Once started; Once cancelled; ");
}

}  // namespace
}  // namespace engine

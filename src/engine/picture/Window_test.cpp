/*
 * Tests the window from the outside: SDL events are pushed into the queue, frames run so that the
 * window reads them, and Input, App or the draw counters show what arrived. The fixture opens the
 * window anew for each test. The expected positions belong to a screen of 1080 x 1920.
 */
#include "engine/picture/Window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

// SDL's offscreen driver stands in for a desktop.
class WindowTest : public testing::Test {
 protected:
  WindowTest() {
    // Must come before Open, whose own choice of drivers has only default priority and so leaves
    // this one.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    Window::Current().Open("Test");
    Input::Current();
    test.Frames();  // what opening it caused
  }
  void Send(SDL_Event event) {
    SDL_PushEvent(&event);
    test.Frames();
  }
  static SDL_Event WindowEvent(SDL_WindowEventID what) {
    // The window's id stays 0, which does no harm since ReadEvents doesn't look at it.
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = static_cast<uint8_t>(what);
    return event;
  }
  TestApp test;
};

TEST_F(WindowTest, ShowsAScreenThatIsLargerThanTheDesktop) {
  const Window& window = Window::Current();
  const Screen& screen = Device::Current().screen;
  EXPECT_LT(window.DrawnHeight(), screen.height);
  // Width and height are rounded separately, so the proportions agree only nearly.
  EXPECT_NEAR(static_cast<float>(window.DrawnWidth()) / static_cast<float>(window.DrawnHeight()),
              static_cast<float>(screen.width) / static_cast<float>(screen.height), 1e-2f);
}

TEST_F(WindowTest, ReportsPointersInPixelsOfTheScreenFromBelow) {
  const Window& window = Window::Current();
  SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
  press.button.button = SDL_BUTTON_LEFT;
  press.button.x = window.DrawnWidth() / 2;
  press.button.y = window.DrawnHeight() / 4;
  Send(press);
  EXPECT_NEAR(Input::Current().CurrentPointer().position.x, 540, 2);
  // A quarter from the top is three quarters from the bottom: 1920 * 3 / 4 = 1440. The tolerance
  // covers whole window pixels, each of which spans more than one of the screen.
  EXPECT_NEAR(Input::Current().CurrentPointer().position.y, 1440, 4);
  EXPECT_TRUE(Input::Current().CurrentPointer().IsPressed());

  // Large ids show that fingers are numbered by place, 0 and 1, and not by what SDL calls them.
  for (const SDL_FingerID id : {700, 900}) {
    SDL_Event touch{.type = SDL_FINGERDOWN};
    touch.tfinger.fingerId = id;
    touch.tfinger.x = 0.5f;
    touch.tfinger.y = 0.25f;
    Send(touch);
  }
  const auto& pointers = Input::Current().Pointers();
  // The mouse pressed above is the first of the three.
  ASSERT_EQ(pointers.size(), 3u);
  EXPECT_EQ(pointers[1].finger, 0);
  EXPECT_EQ(pointers[2].finger, 1);
  // Exact, unlike the mouse, because fractions don't go through the scale.
  EXPECT_EQ(pointers[2].position, (Vector2{540, 1440}));
}

TEST_F(WindowTest, TheWheelTurnsWhereTheMouseIsThoughNobodyHeardItMove) {
  InputDevice& device = Input::Current().Device(InputDeviceKind::Pointer);
  SDL_Event move{.type = SDL_MOUSEMOTION}, wheel{.type = SDL_MOUSEWHEEL};
  move.motion.x = wheel.wheel.mouseX = Window::Current().DrawnWidth() / 2;
  wheel.wheel.preciseY = 1;
  // The move is lost while the device is off, so the position can only come from the wheel event.
  device.SetEnabled(false);
  Send(move);
  device.SetEnabled(true);
  Send(wheel);
  EXPECT_NEAR(Input::Current().CurrentPointer().position.x, 540, 2);
  EXPECT_EQ(Input::Current().Wheel().y, 1);
}

TEST_F(WindowTest, DrawsNothingWhileItIsMinimized) {
  const auto draws = [&] {
    // Zeroed first, so that only the draws of the following frames count.
    Graphics::Current().Counters() = {};
    test.Frames();
    return Graphics::Current().Counters().draws;
  };
  SceneObject::Create("Eye")->Add<Camera>();  // its sky
  EXPECT_GT(draws(), 0);
  Send(WindowEvent(SDL_WINDOWEVENT_MINIMIZED));
  EXPECT_EQ(draws(), 0);
  Send(WindowEvent(SDL_WINDOWEVENT_RESTORED));
  EXPECT_GT(draws(), 0);
}

TEST_F(WindowTest, ReportsKeysTextAndFocus) {
  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.scancode = SDL_SCANCODE_ESCAPE;
  Send(key);
  EXPECT_TRUE(Input::Current().WasPressed(Key::Escape));
  SDL_Event text{.type = SDL_TEXTINPUT};
  // Two bytes in UTF-8, which have to arrive as one text.
  std::strcpy(text.text.text, "ä");
  Send(text);
  EXPECT_EQ(Input::Current().TypedText(), "ä");

  Send(WindowEvent(SDL_WINDOWEVENT_FOCUS_LOST));
  EXPECT_FALSE(test.app.HasFocus());
  Send(WindowEvent(SDL_WINDOWEVENT_FOCUS_GAINED));
  EXPECT_TRUE(test.app.HasFocus());
  // Comes last, as the app is quitting from here on.
  Send({.type = SDL_QUIT});
  EXPECT_TRUE(test.app.IsQuitting());
}

}  // namespace
}  // namespace engine

/*
 * Connects the engine with SDL: one window, one OpenGL ES context, and the events that come from
 * the desktop. Open starts SDL and makes a visible window, and MakeContext adds the context to it,
 * or makes a hidden window first if there is none. From then on ReadEvents runs in the input stage
 * and passes events to App, Device and Input. The scale chosen in Open links window pixels with
 * screen pixels in both directions, for drawing, resizing and the mouse.
 */
#include "engine/picture/Window.h"

#include <GLES3/gl3.h>
// After GLES3, whose types it uses.
#include <GLES2/gl2ext.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/input/Input.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/system/Device.h"

#if __has_feature(address_sanitizer)
// SDL leaves its connection to the desktop's message bus open.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1"; }
#endif

namespace engine {

namespace {

// Adds SDL's latest error, so it has to be called before another SDL call can replace that.
[[noreturn]] void Fail(const char* what) { throw NotSupportedError(std::string(what) + ": " + SDL_GetError()); }

#ifdef DEVELOPMENT
void OnDriverMessage(GLenum source, GLenum type, GLuint, GLenum, GLsizei, const GLchar* message, const void*) {
  // Shader tells of what didn't compile.
  if (type == GL_DEBUG_TYPE_ERROR_KHR && source != GL_DEBUG_SOURCE_SHADER_COMPILER_KHR)
    LogError(std::string("Graphics driver: ") + message);
}
#endif

// Input tells fingers apart by small numbers.
int FingerNumber(std::vector<int64_t>& fingers, int64_t id, bool ends) {
  // A known finger keeps its place, a new one takes the first free place, and only then does the
  // list grow. Fingers 700 and 900 become 0 and 1; when 700 ends, its place holds -1 and the next
  // new finger is 0 again. The place is still answered for the finger that ends.
  auto at = std::find(fingers.begin(), fingers.end(), id);
  if (at == fingers.end()) at = std::find(fingers.begin(), fingers.end(), int64_t{-1});
  if (at == fingers.end()) at = fingers.insert(at, id);
  *at = ends ? -1 : id;
  return static_cast<int>(at - fingers.begin());
}

}  // namespace

Window& Window::Current() { return App::Current().Static<Window>(); }

Window::~Window() {
  // The context goes first, because it was made for this window.
  if (_context != nullptr) SDL_GL_DeleteContext(_context);
  if (_window != nullptr) SDL_DestroyWindow(_window);
}

void Window::Start(bool offscreen) {
  if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  // Left to itself, SDL opens windows that nobody sees when there is no desktop.
  const char* desktops = std::getenv("WAYLAND_DISPLAY") != nullptr ? "x11,wayland" : "x11";
  // Default priority yields to a driver that was chosen before, such as "offscreen" from the line
  // above or from a test.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, desktops, SDL_HINT_DEFAULT);
  // Leaves SIGINT and SIGTERM to the program; SDL would otherwise turn them into quit events.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // Otherwise a finger would also arrive as a mouse and press two pointers.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("There is no display");
  _started = true;
  // SDL reads these attributes when it creates the window and the context, so they are set before
  // either.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  // Keeps the driver until the process ends: an unloaded one leaves memory behind, and loading it again takes long.
  SDL_GL_LoadLibrary(nullptr);
#ifdef DEVELOPMENT
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_DEBUG_FLAG);
#endif
}

void Window::Open(const std::string& title) {
  if (_open) return;
  // Started but not open means that a hidden window may already hold the context, and there is
  // only one of each.
  if (_started) throw InvalidOperationError("Something was drawn before the window was opened.");
  Start(false);
  // As large as fits beside the desktop's bars, and not larger than the screen that it shows.
  const Screen& screen = Device::Current().screen;
  // The screen's own size stays in place if SDL doesn't fill in the rectangle.
  SDL_Rect desktop{0, 0, screen.width, screen.height};
  SDL_GetDisplayUsableBounds(0, &desktop);
  constexpr float kMargin = 0.92f;
  // A screen of 1080 x 1920 on a desktop with 1920 x 1080 usable gives min(1, 1.64, 0.5175), so
  // the window is 559 x 994.
  _scale = std::min({1.0f, kMargin * static_cast<float>(desktop.w) / static_cast<float>(screen.width),
                     kMargin * static_cast<float>(desktop.h) / static_cast<float>(screen.height)});
  _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, DrawnWidth(), DrawnHeight(),
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  if (_window == nullptr) Fail("The window can't be opened");
  _open = true;
  App::Current().On(Stage::Input, [this] { ReadEvents(); });
}

void Window::SetIcon(const Sprite& picture) {
  if (!_open) return;
  // The sprite may be a part of a larger texture, so its region is drawn into a texture of its own
  // size and read back from there.
  const auto drawn = New<RenderTexture>(static_cast<int>(picture.Size().x), static_cast<int>(picture.Size().y));
  CopyRegion(Graphics::Current(), picture.GetTexture(), picture.Uv(), *drawn);
  const Bitmap pixels = drawn->Read();
  SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, pixels.width, pixels.height, 32, SDL_PIXELFORMAT_RGBA32);
  if (icon == nullptr) return;  // the desktop has one of its own
  for (int y = 0; y < pixels.height; ++y) {
    // The bitmap's rows start at the bottom and the surface's at the top: with 16 rows, row 0
    // comes from row 15. The surface's rows may be longer than the pixels need, hence the pitch.
    std::copy_n(pixels.At(0, pixels.height - 1 - y), pixels.width * 4,
                static_cast<uint8_t*>(icon->pixels) + static_cast<ptrdiff_t>(y) * icon->pitch);
  }
  SDL_SetWindowIcon(_window, icon);
  SDL_FreeSurface(icon);
}

void Window::MakeContext() {
  if (_context != nullptr) return;
  if (_window == nullptr) {
    Start(true);
    // SDL makes a context only for a window. Its size doesn't matter, since Show does nothing
    // while no window is open, and the scale stays 1.
    _window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (_window == nullptr) Fail("Nothing can be drawn here");
  }
  _context = SDL_GL_CreateContext(_window);
  if (_context == nullptr) Fail("OpenGL ES 3 isn't available");
  SDL_GL_SetSwapInterval(0);  // the frame loop keeps the time
#ifdef DEVELOPMENT
  const auto listen =
      reinterpret_cast<PFNGLDEBUGMESSAGECALLBACKKHRPROC>(SDL_GL_GetProcAddress("glDebugMessageCallbackKHR"));
  // A driver may give an address even for a function it doesn't support, so the extension is asked
  // for too.
  if (listen != nullptr && SDL_GL_ExtensionSupported("GL_KHR_debug")) {
    // Messages then arrive within the call that caused them, so a debugger's stack shows the
    // culprit.
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
    listen(&OnDriverMessage, nullptr);
  }
#endif
}

void Window::SetClipboard(std::string text) {
  _clipboard = std::move(text);
  if (_open) SDL_SetClipboardText(_clipboard.c_str());
}

int Window::DrawnWidth() const {
  // At least one pixel, however small the scale makes it.
  return std::max(1, static_cast<int>(std::lround(static_cast<float>(Device::Current().screen.width) * _scale)));
}
int Window::DrawnHeight() const {
  return std::max(1, static_cast<int>(std::lround(static_cast<float>(Device::Current().screen.height) * _scale)));
}

void Window::OnResized() {
  int width = 0, height = 0;
  SDL_GetWindowSize(_window, &width, &height);
  // Without this, rounding would change the screen though the window kept its size: at scale
  // 0.5175 a height of 1920 is drawn as 994, and 994 / 0.5175 rounds to 1921.
  if (width == DrawnWidth() && height == DrawnHeight()) return;
  // The screen grows with the window, so that everything on it stays as large as it was.
  const auto inScreen = [this](int size) {
    return std::max(1, static_cast<int>(std::lround(static_cast<float>(size) / _scale)));
  };
  Device::Current().screen.SetSize(inScreen(width), inScreen(height));
}

void Window::ReadEvents() {
  App& app = App::Current();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    // The loop goes on after this, so events that are still waiting are handled too.
    if (event.type == SDL_QUIT) app.Quit();
    if (event.type != SDL_WINDOWEVENT) {
      ReportInput(event);
      continue;
    }
    const uint8_t what = event.window.event;
    if (what == SDL_WINDOWEVENT_SIZE_CHANGED) OnResized();
    if (what == SDL_WINDOWEVENT_FOCUS_GAINED) app.SetFocus(true);
    if (what == SDL_WINDOWEVENT_FOCUS_LOST) app.SetFocus(false);
    if (what == SDL_WINDOWEVENT_MINIMIZED) _minimized = true;
    // A minimized window can also come back maximized, so both count as visible again.
    if (what == SDL_WINDOWEVENT_RESTORED || what == SDL_WINDOWEVENT_MAXIMIZED) _minimized = false;
    app.SetPaused(_minimized);
  }
}

void Window::ReportInput(const SDL_Event& event) {
  Input& input = Input::Current();
  const Vector2 screen = Device::Current().screen.Size();
  const auto mouse = [&](int x, int y) {
    // SDL counts from the top in window pixels, Input from the bottom in screen pixels. At scale
    // 0.5 on a screen 1920 high, (270, 240) becomes (540, 1440).
    return Vector2{static_cast<float>(x) / _scale, screen.y - static_cast<float>(y) / _scale};
  };
  // Finger positions are fractions of the window, so the scale plays no part. The value means
  // something only for finger events, as the event is a union.
  const Vector2 touch{event.tfinger.x * screen.x, (1 - event.tfinger.y) * screen.y};
  // Called only in the finger cases, because it changes the list of places.
  const auto finger = [&] { return FingerNumber(_fingers, event.tfinger.fingerId, event.type == SDL_FINGERUP); };
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) {
        input.PressPointer(Pointer::kMouse, mouse(event.button.x, event.button.y));
      }
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) {
        input.ReleasePointer(Pointer::kMouse, mouse(event.button.x, event.button.y));
      }
      break;
    case SDL_MOUSEMOTION:
      input.MovePointer(Pointer::kMouse, mouse(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEWHEEL:
      // The mouse may have moved while nobody listened.
      input.MovePointer(Pointer::kMouse, mouse(event.wheel.mouseX, event.wheel.mouseY));
      input.TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
      break;
    case SDL_FINGERDOWN:
      input.PressPointer(finger(), touch);
      break;
    case SDL_FINGERMOTION:
      input.MovePointer(finger(), touch);
      break;
    case SDL_FINGERUP:
      input.ReleasePointer(finger(), touch);
      break;
    case SDL_KEYDOWN:
      // The number is taken over as it is, so the values of Key have to equal SDL's scancodes.
      // These name places on the keyboard, not letters.
      input.PressKey(static_cast<Key>(event.key.keysym.scancode));
      break;
    case SDL_KEYUP:
      input.ReleaseKey(static_cast<Key>(event.key.keysym.scancode));
      break;
    case SDL_TEXTINPUT:
      input.TypeText(event.text.text);
      break;
    default:
      break;
  }
}

void Window::Show(RenderTexture& picture) {
  if (!_open) return;
  int width = 0, height = 0;
  // The picture is copied to the window's present size, which the user may have changed since it
  // was drawn.
  SDL_GetWindowSize(_window, &width, &height);
  Graphics& graphics = Graphics::Current();
  graphics.Copy(picture.Finished(graphics), picture.Width(), picture.Height(), 0, width, height);
  SDL_GL_SwapWindow(_window);
}

void Window::Raise() {
  if (!_open) return;
  // Raising alone doesn't bring back a minimized window.
  SDL_RestoreWindow(_window);
  SDL_RaiseWindow(_window);
}

}  // namespace engine

#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

class RenderTexture;
class Sprite;

// The phone's screen on the desktop. Everything is laid out for the screen that Device tells of; a window that has less
// room shows it smaller. Without a window pictures are drawn in memory, in the screen's own size.
class Window {
 public:
  static Window& Current();

  Window() = default;
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // Shows it on the desktop, and hands what happens to it to Input and App from the next frame on. Throws
  // NotSupportedError when there is no display.
  void Open(const std::string& title);
  // What stands for it in the desktop's lists of windows.
  void SetIcon(const Sprite& picture);
  bool IsOpen() const noexcept { return _open; }
  // Whether there is anything of it to see on the desktop.
  bool IsShown() const noexcept { return _open && !_minimized; }

  // How many pixels are drawn.
  int DrawnWidth() const;
  int DrawnHeight() const;

  // What the user can insert elsewhere. Without a window on the desktop it is only noted.
  void SetClipboard(std::string text);
  const std::string& Clipboard() const noexcept { return _clipboard; }

  // Puts a finished picture on the desktop.
  void Show(RenderTexture& picture);
  // To the front, as far as the desktop lets programs do that.
  void Raise();

  // For Graphics: makes the OpenGL ES context, without a window on the desktop where none is open.
  void MakeContext();

 private:
  void Start(bool offscreen);
  void OnResized();
  void ReadEvents();
  void ReportInput(const SDL_Event& event);

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  bool _started = false, _open = false, _minimized = false;
  float _scale = 1;
  std::string _clipboard;
  std::vector<int64_t> _fingers;  // the desktop's names of those on the screen, -1 for a free place
};

}  // namespace engine

#pragma once

#include <array>
#include <cstdint>
#include <optional>

namespace engine {

// Measures how long the graphics card works on frames. It answers some frames later, and where its driver can't, never.
// Needs the context of Graphics, with which its queries go.
class DrawingTime {
 public:
  DrawingTime();

  // What is drawn while this lives is one frame.
  class Frame {
   public:
    explicit Frame(DrawingTime* time) : _time(time != nullptr && time->Begin() ? time : nullptr) {}
    ~Frame() {
      if (_time != nullptr) _time->End();
    }
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;

   private:
    DrawingTime* const _time;
  };

  std::optional<double> Milliseconds() const noexcept { return _milliseconds; }  // of the latest frame that is known

 private:
  bool Begin();
  void End();
  void TakeAnswers();
  uint32_t Query(size_t frame) const { return _queries[frame % _queries.size()]; }

  std::array<uint32_t, 4> _queries{};  // which take turns
  bool _isSupported;
  size_t _asked = 0, _answered = 0;  // frames
  std::optional<double> _milliseconds;
};

}  // namespace engine

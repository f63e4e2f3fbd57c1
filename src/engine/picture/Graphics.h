#pragma once

#include <array>
#include <cstdint>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class RenderTexture;
class Texture;

enum class Blend : uint8_t { Off, Alpha, Add, Multiply };  // of colours multiplied with alpha
enum class Cull : uint8_t { Off, Back, Front };
enum class DepthTest : uint8_t { Always, Less, LessOrEqual, Greater };

// How pixels reach the target.
struct RenderState {
  Blend blend = Blend::Off;
  Cull cull = Cull::Back;
  DepthTest depth = DepthTest::LessOrEqual;
  bool writeDepth = true;
  bool writeColor = true;
  bool depthBias = false;  // pushes surfaces away a little, for shadow maps

  friend bool operator==(const RenderState&, const RenderState&) = default;
};

// Four bytes, red first, as vertices carry it.
uint32_t PackColor(Color color);
Color UnpackColor(uint32_t packed);

// What reached the graphics card since Reset.
struct GraphicsCounters {
  int draws = 0;
  int triangles = 0;
  size_t uploadedBytes = 0;
};

// The OpenGL ES context of the application and all that is bound in it; nobody else binds. It is made when something is
// drawn for the first time, so a run that shows nothing never loads a driver.
class Graphics : public Shared {
 public:
  static constexpr int kUnits = 8;
  static constexpr int kScratchUnit = kUnits - 1;  // for textures that are only filled

  static Graphics& Current();

  Graphics();
  ~Graphics() override;

  void SetTarget(RenderTexture& target);
  void SetTargetFrame(uint32_t frame, int width, int height);
  // Copies the colours of one frame buffer to another, stretched when the sizes differ. The target stays what it was.
  void Copy(uint32_t from, int fromWidth, int fromHeight, uint32_t to, int toWidth, int toHeight);
  // In pixels of the target, from its lower left corner.
  void SetViewport(int x, int y, int width, int height);
  void SetScissor(int x, int y, int width, int height);
  void ClearScissor();
  void SetState(const RenderState& state);
  void Clear(const Color* color, bool depth);

  void UseProgram(uint32_t program);
  void BindArray(uint32_t array);
  void BindTexture(int unit, uint32_t name);
  void BindTexture(int unit, Texture& texture);
  // After a name was freed, it must not count as bound.
  void ForgetTexture(uint32_t name);
  void ForgetArray(uint32_t name);
  void ForgetFrame(uint32_t name);

  uint32_t TargetFrame() const noexcept { return _frame; }
  int TargetWidth() const noexcept { return _targetWidth; }
  int TargetHeight() const noexcept { return _targetHeight; }
  // Whether the processor paints, because the machine has no graphics card.
  bool IsSoftware() const noexcept { return _software; }
  GraphicsCounters& Counters() noexcept { return _counters; }

 private:
  std::array<uint32_t, kUnits> _textures{};
  int _unit = 0;
  uint32_t _program = 0, _array = 0, _frame = 0;
  int _targetWidth = 0, _targetHeight = 0;
  std::array<int, 4> _viewport{}, _scissor{};
  bool _scissorOn = false;
  RenderState _state;
  bool _software = false;
  GraphicsCounters _counters;
};

}  // namespace engine

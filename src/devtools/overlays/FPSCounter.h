#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

// Frames a second, and what the graphics card and the main thread have to do for one.
class FPSCounter : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Color GetTextColor(int fps);

  bool showFrameTiming = false;

  void OnEnable() override;
  void OnFrame() override;

 private:
  engine::Task<> Count();
  void Show(int fps);
  std::string FrameTiming() const;

  float frequency = 0.5f;  // seconds of real time
  engine::Ref<engine::Label> text;
  double _processorTime = 0, _cpuFrameTime = 0;  // milliseconds: until now, and of the last frame
};

}  // namespace vantor

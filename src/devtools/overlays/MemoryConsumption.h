#pragma once

#include "engine/motion/Gradient.h"
#include "engine/scene/Component.h"
#include "engine/types/Enum.h"

namespace engine {
class Label;
}

namespace vantor {

ENGINE_ENUM(SizeUnits, Byte, KB, MB, GB, TB, PB, EB, ZB, YB);

// The memory of the program. The colour tells how much of it is in use.
class MemoryConsumption : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  static std::string ToSize(int64_t value, SizeUnits unit);  // "512.25MB"
  engine::Color ColorFor(int64_t usedBytes) const;

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Label> _text;
  float _minMemory = 0, _maxMemory = 0;  // megabytes
  engine::Gradient colorGradient;
};

}  // namespace vantor

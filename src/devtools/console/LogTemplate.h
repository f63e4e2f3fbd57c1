#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class Graphic;
class Image;
class Label;
}  // namespace engine

namespace vantor {

struct CapturedLog;

constexpr engine::Color ColorFromBytes(int red, int green, int blue) {
  return engine::Color{static_cast<float>(red), static_cast<float>(green), static_cast<float>(blue), 255} * (1 / 255.f);
}

// A row of the log console: a message in the list, or a line of the one that is open.
class LogTemplate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetText(const std::string& text, bool isEven);
  // Needs the parts of rows in the list.
  void SetLog(const CapturedLog& log, const std::string& time, const engine::Image& typeIcon, bool isEven);
  void ShowDetails();

 private:
  engine::Ref<engine::Graphic> background;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> description, index;
  int _index = 0;
};

}  // namespace vantor

#pragma once

#include "engine/interface/PointerEvents.h"
#include "engine/motion/Tween.h"
#include "engine/scene/AuthoredEvent.h"

namespace vantor {

// A control that gives way under a finger, and plays the feedbacks of its object when it's clicked.
class Springy : public engine::Component,
                public engine::IPointerDownHandler,
                public engine::IPointerUpHandler,
                public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent&) override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  void ScaleTo(float scale, float seconds, engine::Ease ease);
  float _pressedScale = 0.94f;
  engine::Tween _movement;
};

// Tells which link of its object's text is tapped.
class TextLinks : public engine::Component, public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::AuthoredEvent<std::string> onLink;  // with the link's id
  void OnPointerClick(engine::PointerEvent& event) override;
};

}  // namespace vantor

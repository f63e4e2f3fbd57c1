#pragma once

#include <vector>

#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Gradient.h"
#include "engine/motion/Motion.h"
#include "engine/particles/Course.h"
#include "engine/picture/Material.h"
#include "engine/picture/Visual.h"
#include "engine/scene/Component.h"

namespace engine {

// A line through points of the world, which faces the camera.
class Line : public Component, protected MotionPart, private Visual {
 public:
  static void Describe(TypeBuilder& type);

  float width = 0.2f;
  // Over its length, taken when it is switched on.
  AnimationCurve widthOverLength;
  Gradient colors;
  Color color = kWhite;   // multiplied with the others, at any time
  float soft = 0;         // the part of it that fades towards the edges
  float core = 0;         // the part of it that is white in the middle
  float glow = 0;         // 1 adds its light to what is behind instead of covering it
  bool unscaled = false;  // follows real time, also while the game stands still

  const std::vector<Vector3>& Points() const noexcept { return _points; }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  Line() : MotionPart(MotionOrder::Particles) {}
  void Move(const MotionStep& step) final;
  // Sets the points anew.
  virtual void MovePoints(float seconds) = 0;

  std::vector<Vector3> _points;
  float _strength = 1;  // of its colours' alpha

 private:
  void Draw(View& view) const override;

  Course _course;
  Ptr<Material> _material = New<Material>("Ribbon");
};

}  // namespace engine

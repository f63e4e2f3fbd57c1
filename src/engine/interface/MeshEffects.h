#pragma once

#include <array>

#include "engine/interface/GraphicMesh.h"
#include "engine/motion/Gradient.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Enum.h"

namespace engine {

// Base of effects that are components: it has the graphic drawn anew when the effect comes, goes or changes.
class MeshEffect : public Component, public IMeshEffect {
 public:
  static void Describe(TypeBuilder& type);
  void OnEnable() override { MarkChanged(); }
  void OnDisable() override { MarkChanged(); }

 protected:
  void MarkChanged();
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    MarkChanged();
  }
};

// A copy of the graphic behind it.
class Shadow : public MeshEffect {
 public:
  static void Describe(TypeBuilder& type);
  engine::Color Color() const noexcept { return _color; }
  void SetColor(engine::Color color) { Set(_color, color); }
  Vector2 Offset() const noexcept { return _offset; }
  void SetOffset(Vector2 offset) { Set(_offset, offset); }

  void ModifyMesh(GraphicMesh& mesh) override { mesh.AddBehind(std::array{_offset}, _color); }

 private:
  engine::Color _color{0, 0, 0, 0.5f};
  Vector2 _offset{0, -6};
};

// A copy on each of four sides, as far away as the offset says.
class Outline : public Shadow {
 public:
  static void Describe(TypeBuilder& type);
  void ModifyMesh(GraphicMesh& mesh) override;
};

ENGINE_ENUM(GradientKind, Linear, Corner, ComplexLinear);

// Multiplies the graphic's colours with some that change over its rectangle.
class GradientEffect : public MeshEffect {
 public:
  static void Describe(TypeBuilder& type);

  void SetKind(GradientKind kind) { Set(_kind, kind); }
  // Linear: from the upper to the lower edge, turned by an angle against the clock.
  Color First() const noexcept { return _first; }
  Color Second() const noexcept { return _second; }
  void SetColors(Color first, Color second);
  void SetAngle(float degrees) { Set(_angle, degrees); }
  // Corner: upper left, upper right, lower right, lower left.
  void SetCorners(Color upperLeft, Color upperRight, Color lowerRight, Color lowerLeft);
  // ComplexLinear: the way of Linear with any number of colours.
  void SetGradient(const engine::Gradient& gradient) { Set(_gradient, gradient); }

  void ModifyMesh(GraphicMesh& mesh) override;

 private:
  // The colour at a place of the rectangle, from (0, 0) at the lower left to (1, 1).
  Color At(Vector2 place, Vector2 direction) const;

  GradientKind _kind = GradientKind::Linear;
  Color _first = kWhite, _second = kWhite;
  float _angle = 0;
  Color _upperLeft = kWhite, _upperRight = kWhite, _lowerRight = kWhite, _lowerLeft = kWhite;
  engine::Gradient _gradient;
};

}  // namespace engine

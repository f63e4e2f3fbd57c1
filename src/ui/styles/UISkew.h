#pragma once

#include "engine/interface/MeshEffects.h"

namespace vantor {

ENGINE_ENUM(SkewType, Horisontal, Vertical, FourCorners);
// Units, fractions of the rectangle's size, or degrees.
ENGINE_ENUM(SkewMode, Absolute, Relative, Angle);

struct FourCornersSkew {
  static void Describe(engine::TypeBuilder& type);
  engine::Vector2 topLeft, topRight, bottomLeft, bottomRight;
  friend bool operator==(const FourCornersSkew&, const FourCornersSkew&) = default;
};

// Lets a graphic lean: sideways, upwards, or each corner on its own.
class UISkew : public engine::MeshEffect {
 public:
  static void Describe(engine::TypeBuilder& type);

  SkewType Type() const noexcept { return _type; }
  void SetType(SkewType type) { Set(_type, type); }
  SkewMode Mode() const noexcept { return _mode; }
  void SetMode(SkewMode mode) { Set(_mode, mode); }
  // From the middle to an edge. Fractions go from -1 to 1.
  float Skew() const noexcept { return _skew; }
  void SetSkew(float skew) { Set(_skew, TryClamp1(skew)); }
  const FourCornersSkew& SkewCorners() const noexcept { return _skewCorners; }
  void SetSkewCorners(const FourCornersSkew& corners);

  void ModifyMesh(engine::GraphicMesh& mesh) override;

 private:
  float TryClamp1(float value) const;
  engine::Vector2 TryClamp2(engine::Vector2 value) const { return {TryClamp1(value.x), TryClamp1(value.y)}; }

  SkewType _type = SkewType::Horisontal;
  SkewMode _mode = SkewMode::Absolute;
  float _skew = 0;
  FourCornersSkew _skewCorners;
};

}  // namespace vantor

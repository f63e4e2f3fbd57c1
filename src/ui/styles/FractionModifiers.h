/*
 * Offers two ways to round an image's corners in proportion to its size: a fraction for each
 * corner, or one for all. Both keep only fractions and work out the radii when asked with a
 * rectangle, so nothing has to be updated when the size changes.
 */
#pragma once

#include "engine/interface/RoundedImage.h"

// Corners whose radii are fractions of an image's shorter side, from 0 to 0.5, which makes a half circle of it.
namespace vantor {

class FreeFractionModifier : public engine::Corners {
 public:
  static void Describe(engine::TypeBuilder& type);

  float TopLeftRadius() const noexcept { return topLeftRadius; }
  float TopRightRadius() const noexcept { return topRightRadius; }
  float BottomRightRadius() const noexcept { return bottomRightRadius; }
  float BottomLeftRadius() const noexcept { return bottomLeftRadius; }
  // The four setters share Set, so the limits and the report of a change are the same for each
  // corner.
  void SetTopLeftRadius(float radius) { Set(topLeftRadius, radius); }
  void SetTopRightRadius(float radius) { Set(topRightRadius, radius); }
  void SetBottomRightRadius(float radius) { Set(bottomRightRadius, radius); }
  void SetBottomLeftRadius(float radius) { Set(bottomLeftRadius, radius); }

  engine::Vector4 CalculateRadius(const engine::Rect& rect) const override;

 private:
  void Set(float& field, float radius);
  // With 0, corners stay square until a fraction is set.
  float topLeftRadius = 0, topRightRadius = 0, bottomRightRadius = 0, bottomLeftRadius = 0;
};

class UniformFractionModifier : public engine::Corners {
 public:
  static void Describe(engine::TypeBuilder& type);

  float Radius() const noexcept { return radius; }
  // Limits the value to the range from 0 to 0.5, so Radius may answer less than was passed in.
  void SetRadius(float value);

  engine::Vector4 CalculateRadius(const engine::Rect& rect) const override;

 private:
  float radius = 0;
};

}  // namespace vantor

/*
 * Turns fractions into radii by multiplying them with the shorter side of the image's rectangle,
 * so corners keep their proportion when it is resized. Setters limit the fraction and then report
 * the change.
 */
#include "ui/styles/FractionModifiers.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void FreeFractionModifier::Describe(TypeBuilder& type) {
  type.Class<FreeFractionModifier>("FreeFraction")
      .Base<Corners>()
      .Field("topLeftRadius", &FreeFractionModifier::topLeftRadius)
      .Field("topRightRadius", &FreeFractionModifier::topRightRadius)
      .Field("bottomRightRadius", &FreeFractionModifier::bottomRightRadius)
      .Field("bottomLeftRadius", &FreeFractionModifier::bottomLeftRadius);
}

void FreeFractionModifier::Set(float& field, float radius) {
  // 0.7 becomes 0.5 and -1 becomes 0. Beyond 0.5, two corners on the shorter side would overlap.
  field = std::clamp(radius, 0.0f, 0.5f);
  MarkChanged();
}

Vector4 FreeFractionModifier::CalculateRadius(const Rect& rect) const {
  // The order is clockwise from the top left. In a rectangle of 200 by 100, a fraction of 0.25
  // gives a radius of 25.
  return Vector4{topLeftRadius, topRightRadius, bottomRightRadius, bottomLeftRadius} *
         std::min(rect.width, rect.height);
}

void UniformFractionModifier::Describe(TypeBuilder& type) {
  type.Class<UniformFractionModifier>("UniformFraction")
      .Base<Corners>()
      .Field("radius", &UniformFractionModifier::radius);
}

void UniformFractionModifier::SetRadius(float value) {
  radius = std::clamp(value, 0.0f, 0.5f);
  MarkChanged();
}

Vector4 UniformFractionModifier::CalculateRadius(const Rect& rect) const {
  // One radius for all four corners: 0.5 in a rectangle of 200 by 100 gives 50, which rounds the
  // short sides fully.
  return Vector4{1, 1, 1, 1} * (radius * std::min(rect.width, rect.height));
}

}  // namespace vantor

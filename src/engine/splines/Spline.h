#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class TypeBuilder;

// A point that a spline goes through. The tangents lead to the control points before and after it, and turn with the
// rotation, whose up direction is the spline's there.
struct SplineKnot {
  static void Describe(TypeBuilder& type);
  SplineKnot Transformed(const Matrix4& matrix) const;

  Vector3 position, tangentIn, tangentOut;
  Quaternion rotation;
};

// Knots with Bezier curves between them.
struct Spline {
  static void Describe(TypeBuilder& type);

  std::vector<SplineKnot> knots;
  bool closed = false;  // a curve leads from the last knot to the first
};

// A spline made ready for questions, which never changes; share it. Places are told by a curve and its parameter from 0
// to 1, or by the part of the whole length that lies behind. What lies outside counts as the nearest end. One without
// curves has the length 0 and stands still at its knot; so does one whose length is no number.
class SplineCurves : public Shared {
 public:
  struct Place {
    int curve = 0;
    float t = 0;
  };

  explicit SplineCurves(const Spline& spline);

  int CurveCount() const noexcept { return static_cast<int>(_curves.size()); }
  float Length() const noexcept { return _length; }
  float CurveLength(int curve) const;

  Vector3 Position(Place place) const;
  Vector3 Tangent(Place place) const;  // of any length
  Vector3 Up(Place place) const;       // of unit length
  Vector3 Position(float part) const { return Position(PlaceOf(part)); }
  Vector3 Tangent(float part) const { return Tangent(PlaceOf(part)); }
  Vector3 Up(float part) const { return Up(PlaceOf(part)); }

  Place PlaceOf(float part) const;
  // Along one curve.
  float ParameterAt(int curve, float distance) const;

  struct Nearest {
    Vector3 point;
    float part = 0;
  };
  // Looks at more points for a higher resolution, and then closer around the best one, as often as told.
  Nearest FindNearest(Vector3 point, int resolution = 4, int refinements = 2) const;
  // The next place, forwards or for a negative distance backwards, that lies so far away in a straight line; the end
  // when there is none.
  float FindAway(float part, float distance) const;

 private:
  static constexpr int kSteps = 30;
  struct Curve {
    Vector3 points[4];
    float start = 0;                // length before it
    float distances[kSteps + 1]{};  // at even steps of the parameter
    Vector3 ups[kSteps + 1];
    Vector3 At(float t) const;
    Vector3 Tangent(float t) const;
    float Length() const { return distances[kSteps]; }
  };
  static Curve MakeCurve(const SplineKnot& from, const SplineKnot& to);
  const Curve* CurveAt(Place& place) const;

  std::vector<Curve> _curves;
  Vector3 _point, _up = kUp;  // without curves
  bool _closed = false;
  float _length = 0;
};

}  // namespace engine

/*
 * Turns knots into cubic curves and answers questions about places on them, such as position,
 * direction, up and the nearest place. SplineCurves precomputes for each curve a table of
 * distances and up directions, and lookups interpolate in it. A place is either a curve with a
 * parameter on it or a part from 0 to 1 of the whole length; PlaceOf leads from the second to the
 * first. Without curves, position and up come from the first knot.
 */
#include "engine/splines/Spline.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace engine {

namespace {

Quaternion RotationOf(const Matrix4& matrix) {
  return Quaternion::Look(matrix.Direction(kForward), matrix.Direction(kUp));
}

// Degrees around the axis that take one direction to the other.
float AngleAround(Vector3 axis, Vector3 from, Vector3 to) {
  // Uses both sine and cosine, so the sign tells the side. It expects a unit axis at right angles
  // to both directions.
  return std::atan2(Dot(Cross(from, to), axis), Dot(from, to)) * kDegrees;
}

Vector3 AcrossTo(Vector3 direction, Vector3 vector) {
  // `direction` must have length 1, or its share wouldn't be removed exactly. When both are
  // parallel nothing is left, and an up that fits the direction is taken.
  const Vector3 across = (vector - direction * Dot(vector, direction)).Normalized();
  return across != kZero ? across : Quaternion::Look(direction) * kUp;
}

}  // namespace

void SplineKnot::Describe(TypeBuilder& type) {
  type.Class<SplineKnot>()
      .Field("position", &SplineKnot::position)
      .Field("tangentIn", &SplineKnot::tangentIn)
      .Field("tangentOut", &SplineKnot::tangentOut)
      .Field("rotation", &SplineKnot::rotation);
}

void Spline::Describe(TypeBuilder& type) {
  type.Class<Spline>().Field("knots", &Spline::knots).Field("closed", &Spline::closed);
}

SplineKnot SplineKnot::Transformed(const Matrix4& matrix) const {
  SplineKnot knot;
  knot.position = matrix.Point(position);
  knot.rotation = RotationOf(matrix) * rotation;
  // Tangents are stored relative to the knot's rotation. Each is turned out of the old one, sent
  // through the matrix and turned back into the new one.
  const auto turn = [&](Vector3 tangent) { return knot.rotation.Inverse() * matrix.Direction(rotation * tangent); };
  knot.tangentIn = turn(tangentIn);
  knot.tangentOut = turn(tangentOut);
  return knot;
}

// --- one curve ---

Vector3 SplineCurves::Curve::At(float t) const {
  const float s = 1 - t;
  return points[0] * (s * s * s) + points[1] * (3 * s * s * t) + points[2] * (3 * s * t * t) + points[3] * (t * t * t);
}

Vector3 SplineCurves::Curve::Tangent(float t) const {
  const auto slope = [this](float at) {
    const float s = 1 - at;
    return (points[1] - points[0]) * (3 * s * s) + (points[2] - points[1]) * (6 * s * at) +
           (points[3] - points[2]) * (3 * at * at);
  };
  // The second look goes towards the middle: t 0 uses 0.005 and t 1 uses 0.995, so it stays on the
  // curve.
  const Vector3 tangent = slope(t);
  // It stands still at a knot without a tangent, and leaves it in the direction that it has soon after.
  return tangent.SquaredLength() > 1e-8f ? tangent : slope(t + (0.5f - t) * 0.01f);
}

SplineCurves::Curve SplineCurves::MakeCurve(const SplineKnot& from, const SplineKnot& to) {
  Curve curve;
  curve.points[0] = from.position;
  curve.points[1] = from.position + from.rotation * from.tangentOut;
  curve.points[2] = to.position + to.rotation * to.tangentIn;
  curve.points[3] = to.position;

  // The up direction is carried along without turning around the curve; then what is left to the last knot's is spread
  // over the whole of it.
  Vector3 up = from.rotation * kUp;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps;
    if (i > 0) {
      // Each step is measured as four chords, as a single one would cut the bend shorter.
      constexpr int kParts = 4;
      curve.distances[i] = curve.distances[i - 1];
      for (int part = 1; part <= kParts; ++part) {
        const float end = t - static_cast<float>(kParts - part) / (kParts * kSteps);
        curve.distances[i] += Distance(curve.At(end - 1.0f / (kParts * kSteps)), curve.At(end));
      }
    }
    curve.ups[i] = up = AcrossTo(curve.Tangent(t).Normalized(), up);
  }
  const Vector3 last = curve.Tangent(1).Normalized();
  // The degrees missing at the end. With 90, the start isn't turned, the middle by 45 and the end
  // by 90, so the curve meets the next knot's up.
  const float rest = AngleAround(last, up, AcrossTo(last, to.rotation * kUp));
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps;
    curve.ups[i] = Quaternion::FromAxis(curve.Tangent(t), rest * t) * curve.ups[i];
  }
  return curve;
}

// --- all of them ---

SplineCurves::SplineCurves(const Spline& spline) : _closed(spline.closed) {
  const std::vector<SplineKnot>& knots = spline.knots;
  if (knots.empty()) return;
  _point = knots[0].position;
  _up = knots[0].rotation * kUp;
  if (knots.size() < 2) return;
  // Three knots make two curves, or three when closed, the last one leading back to knot 0.
  for (size_t i = 0; i + (_closed ? 0 : 1) < knots.size(); ++i) {
    Curve& curve = _curves.emplace_back(MakeCurve(knots[i], knots[(i + 1) % knots.size()]));
    curve.start = _length;
    _length += curve.Length();
  }
  // NaN or infinity in a knot would spoil the later sums, so such a spline is treated as a single
  // point.
  if (std::isfinite(_length)) return;
  _curves.clear();
  _length = 0;
}

// Corrects the caller's place: one before the first curve becomes its start, one after the last
// its end. Returns null when there are no curves.
const SplineCurves::Curve* SplineCurves::CurveAt(Place& place) const {
  if (_curves.empty()) return nullptr;
  if (place.curve < 0) place = {0, 0};
  if (place.curve >= CurveCount()) place = {CurveCount() - 1, 1};
  place.t = Clamp01(place.t);
  return &_curves[static_cast<size_t>(place.curve)];
}

float SplineCurves::CurveLength(int curve) const {
  return curve >= 0 && curve < CurveCount() ? _curves[static_cast<size_t>(curve)].Length() : 0;
}

Vector3 SplineCurves::Position(Place place) const {
  const Curve* curve = CurveAt(place);
  return curve != nullptr ? curve->At(place.t) : _point;
}

Vector3 SplineCurves::Tangent(Place place) const {
  const Curve* curve = CurveAt(place);
  return curve != nullptr ? curve->Tangent(place.t) : kForward;
}

Vector3 SplineCurves::Up(Place place) const {
  const Curve* curve = CurveAt(place);
  if (curve == nullptr) return _up;
  const float step = place.t * kSteps;
  // At t 1 `step` is kSteps; the limit keeps i + 1 inside the table.
  const int i = std::min(static_cast<int>(step), kSteps - 1);
  return Lerp(curve->ups[i], curve->ups[i + 1], step - static_cast<float>(i)).Normalized();
}

float SplineCurves::ParameterAt(int index, float distance) const {
  Place place{index, 0};
  const Curve* curve = CurveAt(place);
  if (curve == nullptr || !(distance > 0)) return 0;
  if (distance >= curve->Length()) return 1;
  // Finds the first entry beyond the distance and interpolates from the one before: midway between
  // entries 3 and 4 gives 3.5 / kSteps.
  const float* next = std::upper_bound(curve->distances, curve->distances + kSteps, distance);
  const float before = next[-1];
  return (static_cast<float>(next - curve->distances - 1) + (distance - before) / (*next - before)) / kSteps;
}

SplineCurves::Place SplineCurves::PlaceOf(float part) const {
  if (_curves.empty()) return {};
  const float distance = Clamp01(part) * _length;
  auto curve = std::upper_bound(_curves.begin(), _curves.end(), distance,
                                [](float wanted, const Curve& each) { return wanted < each.start; });
  // The search finds the first curve that begins later, so the one before holds the distance. With
  // lengths 2 and 6, part 0.5 is 4, which lies 2 into the second curve.
  if (curve != _curves.begin()) --curve;
  const int index = static_cast<int>(curve - _curves.begin());
  return {index, ParameterAt(index, distance - curve->start)};
}

SplineCurves::Nearest SplineCurves::FindNearest(Vector3 point, int resolution, int refinements) const {
  Nearest best{Position(0.0f), 0};
  if (_length <= 0) return best;
  float from = 0, to = 1, least = (best.point - point).SquaredLength();
  int parts = std::max(8 * CurveCount(),
                       static_cast<int>(std::min(std::sqrt(_length) * static_cast<float>(resolution), 1024.0f)));
  // The first round covers the whole spline in chords; later ones cover only a width to either
  // side of the best place, in 8 parts, so the width shrinks at least to a quarter.
  for (int round = 0; round <= refinements; ++round) {
    const float width = (to - from) / static_cast<float>(parts);
    Vector3 a = Position(from);
    for (int i = 0; i < parts; ++i) {
      const float start = from + width * static_cast<float>(i);
      const Vector3 b = Position(start + width), along = b - a;
      const float whole = along.SquaredLength();
      const float part = start + width * (whole > 0 ? Clamp01(Dot(point - a, along) / whole) : 0);
      const Vector3 its = Position(part);
      if (const float distance = (its - point).SquaredLength(); distance < least) {
        least = distance;
        best = {its, part};
      }
      a = b;
    }
    from = std::max(0.0f, best.part - width);
    to = std::min(1.0f, best.part + width);
    parts = 8;
  }
  return best;
}

float SplineCurves::FindAway(float part, float distance) const {
  const float wanted = std::abs(distance), end = distance < 0 ? 0 : 1;
  part = Clamp01(part);
  if (wanted == 0 || _length <= 0) return part;
  const Vector3 from = Position(part);
  const auto isNear = [&](float at) { return Distance(Position(at), from) < wanted; };
  // No place is nearer on the curve than in a straight line.
  const float step = std::copysign(std::max(wanted / 8, _length / 1024) / _length, distance);
  float near = part, far = part + std::copysign(wanted / _length, distance);
  const auto isPast = [&](float at) { return distance < 0 ? at <= end : at >= end; };
  while (!isPast(far) && isNear(far)) near = std::exchange(far, far + step);
  // Past the end only the end itself is left to try; if that is still too near, it is the answer.
  if (isPast(far)) {
    far = end;
    if (isNear(far)) return end;
  }
  // `near` stays too near and `far` far enough, so the crossing remains between them while 20
  // halvings make the gap about a million times smaller.
  for (int i = 0; i < 20; ++i) {
    const float middle = (near + far) / 2;
    (isNear(middle) ? near : far) = middle;
  }
  return far;
}

}  // namespace engine

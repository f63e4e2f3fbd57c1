/*
 * Turns a distance along the joined track into a point on it, and a position in the world into the
 * nearest such point. SearchPoint walks over segments and curves, and remembers the curve it
 * stopped at for the next call. SearchNearestPoint compares the segments and leaves that memory
 * alone. Both hand out references that share ownership of the cache, in which they look up
 * position, direction and slope when asked.
 */
#include "railway/RailwaySearcher.h"

#include <algorithm>
#include <cmath>

#include "core/log/ZelLog.h"

namespace vantor {

using engine::SplineCurves;
using engine::Vector3;

namespace {

constexpr int kChords = 10;

}  // namespace

RailwayPointReference::RailwayPointReference(engine::Ptr<const RailwaysCache> cache, int segment,
                                             SplineCurves::Place place, float linearPosition)
    : _cache(std::move(cache)), _segment(segment), _place(place), _linearPosition(linearPosition) {}

Vector3 RailwayPointReference::EvaluatePosition() const {
  return IsValid() ? Segment().localToWorldMatrix.Point(Segment().spline->Position(_place)) : Vector3();
}

Vector3 RailwayPointReference::EvaluateTangent() const {
  if (!IsValid()) return engine::kForward;
  // The matrix may scale, so the length is set to 1 after it, not before.
  return Segment().localToWorldMatrix.Direction(Segment().spline->Tangent(_place)).Normalized();
}

Vector3 RailwayPointReference::EvaluateUp() const {
  if (!IsValid()) return engine::kUp;
  return Segment().localToWorldMatrix.Direction(Segment().spline->Up(_place)).Normalized();
}

float RailwayPointReference::EvaluateSlopeAngle() const {
  if (!IsValid()) return 0;
  const Vector3 tangent = Segment().spline->Tangent(_place);
  const Vector3 flat{tangent.x, 0, tangent.z};
  // A tangent that is zero or points straight up has no direction on the ground to compare with;
  // it counts as level.
  if (tangent.Length() * flat.Length() < 1e-15f) return 0;
  const float angle = std::atan2(Cross(tangent, flat).Length(), Dot(tangent, flat)) * engine::kDegrees;
  // The sign comes from the product of the y and z parts of the tangent. For (0, 3, 4) it is
  // positive and the angle about 36.87; for (0, 3, -4) the same climb is negative.
  return Cross(tangent, flat).x >= 0 ? angle : -angle;
}

RailwayPointReference RailwaySearcher::SearchPoint(float linearPosition) {
  const engine::Ptr<const RailwaysCache> cache = _controller ? _controller->Cache() : nullptr;
  if (!cache || !cache->IsValid()) {
    ZelLog::Error("Invalid cache or spline data.");
    return {};
  }
  // The walk just goes forward, so a smaller distance has to start over. So does a new track,
  // where the remembered indices may not even exist.
  if (cache->version != _previousCacheVersion || linearPosition < _previousFoundLinearPosition) {
    _previousCacheVersion = cache->version;
    _previousFoundSegment = _previousFoundCurve = 0;
    _previousFoundPassedDistance = _previousFoundLinearPosition = 0;
  }

  const float distance = std::clamp(linearPosition, 0.0f, cache->length);
  float passed = _previousFoundPassedDistance;
  const int count = static_cast<int>(cache->segments.size());
  for (int segment = _previousFoundSegment; segment < count; ++segment) {
    const SplineCurves& spline = *cache->segments[static_cast<size_t>(segment)].spline;
    // The remembered curve belongs to the first segment of the walk; later ones start at their
    // first curve.
    const int first = segment == _previousFoundSegment ? _previousFoundCurve : 0;
    for (int curve = first; curve < spline.CurveCount(); ++curve) {
      const float length = spline.CurveLength(curve);
      // With curves of 10 and 5, a distance of 12 passes the first and lies 2 into the second. A
      // distance of exactly 10 stays at the end of the first.
      if (distance - passed > length) {
        passed += length;
        continue;
      }
      _previousFoundSegment = segment;
      _previousFoundCurve = curve;
      _previousFoundPassedDistance = passed;
      // Keeps the distance as asked, not as clamped: after 99 on a track of 15, asking for 12
      // starts over.
      _previousFoundLinearPosition = linearPosition;
      return {cache, segment, {curve, spline.ParameterAt(curve, distance - passed)}, distance};
    }
  }

  // Rounding errors have used up the track.
  int last = count - 1;
  while (last > 0 && cache->segments[static_cast<size_t>(last)].spline->CurveCount() == 0) --last;
  const SplineCurves& spline = *cache->segments[static_cast<size_t>(last)].spline;
  // The end of the last segment that has curves. The index stays at 0 if none has, and the whole
  // length is reported instead of the sum with its errors.
  return {cache, last, {std::max(spline.CurveCount() - 1, 0), 1}, cache->length};
}

RailwaySearcher::Nearest RailwaySearcher::SearchNearestPoint(Vector3 position) const {
  const engine::Ptr<const RailwaysCache> cache = _controller ? _controller->Cache() : nullptr;
  if (!cache || !cache->IsValid()) return {};
  Nearest nearest;
  float least = std::numeric_limits<float>::max();
  int best = 0;
  float bestPart = 0;
  for (size_t i = 0; i < cache->segments.size(); ++i) {
    const RailwaySegmentCache& segment = cache->segments[i];
    const auto found = segment.spline->FindNearest(segment.worldToLocalMatrix.Point(position));
    const Vector3 point = segment.localToWorldMatrix.Point(found.point);
    // Measured in the world, because distances in the spaces of different segments can't be
    // compared when their matrices scale.
    const float distance = (point - position).SquaredLength();
    // Written this way round, it also skips a distance that is NaN. Of equally near segments the
    // first one stays.
    if (!(distance < least)) continue;
    least = distance;
    best = static_cast<int>(i);
    bestPart = found.part;
    nearest.position = point;
  }
  // The part counts along the whole spline, while a reference needs a curve and a place on it.
  const SplineCurves::Place place = cache->segments[static_cast<size_t>(best)].spline->PlaceOf(bestPart);
  nearest.reference = {cache, best, place, CalculateLinearPosition(*cache, best, place)};
  return nearest;
}

float RailwaySearcher::CalculateLinearPosition(const RailwaysCache& cache, int segment, SplineCurves::Place place) {
  float length = 0;
  for (int i = 0; i < segment; ++i) length += cache.segments[static_cast<size_t>(i)].spline->Length();
  const SplineCurves& spline = *cache.segments[static_cast<size_t>(segment)].spline;
  for (int i = 0; i < place.curve; ++i) length += spline.CurveLength(i);
  Vector3 before = spline.Position({place.curve, 0});
  for (int i = 1; i <= kChords; ++i) {
    // For t = 0.5 the chords end at 0.05, 0.1 and so on up to 0.5. They cut the bends, so the sum
    // can be a little short of the curve but not longer, apart from rounding.
    const Vector3 next = spline.Position({place.curve, place.t * static_cast<float>(i) / kChords});
    length += Distance(before, next);
    before = next;
  }
  return length;
}

}  // namespace vantor

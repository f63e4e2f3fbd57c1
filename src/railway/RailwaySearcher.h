#pragma once

#include "railway/RailwaysController.h"

namespace vantor {

// A point of the joined track. It keeps what it needs, so it answers the same after the track was joined anew; whoever
// wants the new track searches again. An invalid one lies in the origin and looks forward.
class RailwayPointReference {
 public:
  RailwayPointReference() = default;
  RailwayPointReference(engine::Ptr<const RailwaysCache> cache, int segment, engine::SplineCurves::Place place,
                        float linearPosition);

  bool IsValid() const noexcept { return _cache.Get() != nullptr; }
  float EvaluateLinearPosition() const noexcept { return _linearPosition; }
  engine::Vector3 EvaluatePosition() const;
  engine::Vector3 EvaluateTangent() const;
  engine::Vector3 EvaluateUp() const;
  // Degrees; above 0 where the track climbs towards +z.
  float EvaluateSlopeAngle() const;

 private:
  const RailwaySegmentCache& Segment() const { return _cache->segments[static_cast<size_t>(_segment)]; }

  engine::Ptr<const RailwaysCache> _cache;
  int _segment = 0;
  engine::SplineCurves::Place _place;
  float _linearPosition = 0;
};

// Finds points of the joined track by their distance from its beginning. It goes on from the last one, so it is cheap
// for what moves forward. Everybody has his own.
class RailwaySearcher {
 public:
  RailwaySearcher() = default;
  explicit RailwaySearcher(engine::Ref<RailwaysController> controller) : _controller(std::move(controller)) {}

  bool IsValid() const noexcept { return static_cast<bool>(_controller); }

  // The nearest end for a distance that the track doesn't have.
  RailwayPointReference SearchPoint(float linearPosition);
  struct Nearest {
    RailwayPointReference reference;
    engine::Vector3 position;
  };
  Nearest SearchNearestPoint(engine::Vector3 position) const;

  // Measures the last curve with ten chords.
  static float CalculateLinearPosition(const RailwaysCache& cache, int segment, engine::SplineCurves::Place place);

 private:
  engine::Ref<RailwaysController> _controller;
  int _previousCacheVersion = 0;
  int _previousFoundSegment = 0, _previousFoundCurve = 0;
  float _previousFoundPassedDistance = 0;  // up to the curve
  float _previousFoundLinearPosition = 0;  // as it was asked for
};

}  // namespace vantor

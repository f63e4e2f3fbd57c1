#pragma once

#include "engine/splines/Spline.h"

namespace vantor {

// The splines of a stretch of track, in their order.
class RailwaysData {
 public:
  struct SplineData {
    static void Describe(engine::TypeBuilder& type);

    engine::Matrix4 localToWorldMatrix;  // of a tile's data: to the tile
    engine::Spline spline;
  };
  static void Describe(engine::TypeBuilder& type);

  RailwaysData() = default;
  explicit RailwaysData(std::vector<SplineData> splines) : splines(std::move(splines)) {}

  const std::vector<SplineData>& Splines() const noexcept { return splines; }
  void Add(SplineData data) { splines.push_back(std::move(data)); }
  void Add(const RailwaysData& other) { splines.insert(splines.end(), other.splines.begin(), other.splines.end()); }

 private:
  std::vector<SplineData> splines;
};

// Equal but for the last digits.
bool ApproximatelyEqual(const engine::SplineKnot& a, const engine::SplineKnot& b);
bool ApproximatelyEqual(const engine::Spline& a, const engine::Spline& b);
bool ApproximatelyEqual(const RailwaysData::SplineData& a, const RailwaysData::SplineData& b);
bool ApproximatelyEqual(const RailwaysData& a, const RailwaysData& b);

// On the event bus: the track of a new level, or of a changed one, in the world.
struct RailwaysUpdated {
  const RailwaysData& railwaysData;
};

}  // namespace vantor

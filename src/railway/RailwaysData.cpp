/*
 * Describes the railway data to the type system and compares two sets of it with a tolerance. The
 * comparisons build on each other, from knots to splines to whole tracks, and a single difference
 * at the bottom makes the whole unequal.
 */
#include "railway/RailwaysData.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"

namespace vantor {

void RailwaysData::SplineData::Describe(engine::TypeBuilder& type) {
  type.Class<SplineData>("RailwaysSystem.RailwaysData.SplineData")
      .Field("localToWorldMatrix", &SplineData::localToWorldMatrix)
      .Field("spline", &SplineData::spline);
}

void RailwaysData::Describe(engine::TypeBuilder& type) {
  type.Class<RailwaysData>("RailwaysSystem.RailwaysData").Field("splines", &RailwaysData::splines);
}

bool ApproximatelyEqual(const engine::SplineKnot& a, const engine::SplineKnot& b) {
  return FastApproximately(a.position, b.position) && FastApproximately(a.tangentIn, b.tangentIn) &&
         FastApproximately(a.tangentOut, b.tangentOut) && FastApproximately(a.rotation, b.rotation);
}

bool ApproximatelyEqual(const engine::Spline& a, const engine::Spline& b) {
  // The name is overloaded, and std::equal can't choose among overloads by itself; the typed
  // pointer does.
  constexpr bool (*kEqual)(const engine::SplineKnot&, const engine::SplineKnot&) = ApproximatelyEqual;
  // With both ends given, lists of different lengths are unequal and neither is read past its end.
  return a.closed == b.closed && std::equal(a.knots.begin(), a.knots.end(), b.knots.begin(), b.knots.end(), kEqual);
}

bool ApproximatelyEqual(const RailwaysData::SplineData& a, const RailwaysData::SplineData& b) {
  return FastApproximately(a.localToWorldMatrix, b.localToWorldMatrix) && ApproximatelyEqual(a.spline, b.spline);
}

bool ApproximatelyEqual(const RailwaysData& a, const RailwaysData& b) {
  constexpr bool (*kEqual)(const RailwaysData::SplineData&, const RailwaysData::SplineData&) = ApproximatelyEqual;
  // Order counts: the same two splines the other way round are another track.
  return std::equal(a.Splines().begin(), a.Splines().end(), b.Splines().begin(), b.Splines().end(), kEqual);
}

}  // namespace vantor

/*
 * Builds the joined track whenever new railway data is published. OnRailwaysUpdated makes a new
 * RailwaysCache from the splines, whose constructor puts a connector wherever two neighbours lie
 * apart, and then announces it. The controller registers itself with the running app on waking,
 * which is how Current finds it.
 */
#include "railway/RailwaysController.h"

#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Matrix4;
using engine::Ref;

namespace {

constexpr float kConnectionDistanceThreshold = 2;

struct Registered {
  Ref<RailwaysController> controller;
};

// From the end of one segment to the beginning of the next, unless they touch.
std::optional<engine::Spline> Connector(const RailwaysData::SplineData& previous,
                                        const RailwaysData::SplineData& next) {
  if (previous.spline.knots.empty() || next.spline.knots.empty()) return std::nullopt;
  engine::SplineKnot from = previous.spline.knots.back(), to = next.spline.knots.front();
  // The knots are in the coordinates of different segments, so they are compared in the world. A
  // gap of 1.9 is left as it is, one of exactly 2 gets a connector.
  const float gap =
      Distance(previous.localToWorldMatrix.Point(from.position), next.localToWorldMatrix.Point(to.position));
  if (gap < kConnectionDistanceThreshold) return std::nullopt;
  // The connector leaves in the direction in which the previous segment arrives: an incoming
  // tangent of (0, 0, -1) gives an outgoing one of (0, 0, 1).
  from.tangentOut = -from.tangentIn;
  // The connector is stored with the matrix of the previous segment, so the far knot goes to the
  // world and from there into those coordinates.
  to = to.Transformed(previous.localToWorldMatrix.Inverse() * next.localToWorldMatrix);
  to.tangentIn = -to.tangentOut;
  return engine::Spline{{from, to}, false};
}

}  // namespace

RailwaySegmentCache::RailwaySegmentCache(const Matrix4& localToWorldMatrix, const engine::Spline& spline)
    : localToWorldMatrix(localToWorldMatrix),
      worldToLocalMatrix(localToWorldMatrix.Inverse()),
      spline(engine::New<engine::SplineCurves>(spline)) {}

RailwaysCache::RailwaysCache(int version, const RailwaysData& data) : version(version) {
  const RailwaysData::SplineData* previous = nullptr;
  for (const RailwaysData::SplineData& next : data.Splines()) {
    const auto connector = previous != nullptr ? Connector(*previous, next) : std::nullopt;
    // It goes in before the segment it leads to, which keeps the list in travel order: three
    // splines with two wide gaps make five segments.
    if (connector) segments.emplace_back(previous->localToWorldMatrix, *connector);
    segments.emplace_back(next.localToWorldMatrix, next.spline);
    previous = &next;
  }
  for (const RailwaySegmentCache& segment : segments) length += segment.spline->Length();
}

void RailwaysController::Describe(engine::TypeBuilder& type) {
  type.Class<RailwaysController>("RailwaysSystem.RailwaysController").Base<Component>().Order(-1);
}

const Ref<RailwaysController>& RailwaysController::Current() {
  return engine::App::Current().Static<Registered>().controller;
}

void RailwaysController::OnWake() {
  _eventDispatcherService->AddListener(this, &RailwaysController::OnRailwaysUpdated);
  engine::App::Current().Static<Registered>().controller = Ref(this);
}

void RailwaysController::OnDestroy() {
  if (const auto& events = _eventDispatcherService.TryCache()) {
    events->RemoveListener(this, &RailwaysController::OnRailwaysUpdated);
  }
  // An empty cache instead of null, because RailwaysLength reads it without a check.
  _cache = engine::New<RailwaysCache>();
  Registered& registered = engine::App::Current().Static<Registered>();
  // Another controller may have registered since; it must stay.
  if (registered.controller == this) registered.controller = {};
}

void RailwaysController::OnRailwaysUpdated(const RailwaysUpdated& event) {
  // The cache is replaced before the event goes out, so that listeners who ask for it get the new
  // track.
  _cache = engine::New<RailwaysCache>(_cache->version + 1, event.railwaysData);
  _eventDispatcherService->Raise<RailwaysGenerated>();
}

}  // namespace vantor

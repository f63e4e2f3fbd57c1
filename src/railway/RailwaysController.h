#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventDispatcherService.h"
#include "railway/RailwaysData.h"

namespace vantor {

// A piece of the joined track. Its curves are in coordinates of their own.
struct RailwaySegmentCache {
  RailwaySegmentCache(const engine::Matrix4& localToWorldMatrix, const engine::Spline& spline);

  engine::Matrix4 localToWorldMatrix, worldToLocalMatrix;
  engine::Ptr<const engine::SplineCurves> spline;
};

// The track of a level from its beginning to its end, with connectors over its gaps. It never changes, so who holds a
// point of it can go on asking when there is a newer one.
class RailwaysCache : public engine::Shared {
 public:
  RailwaysCache() = default;
  RailwaysCache(int version, const RailwaysData& data);

  bool IsValid() const noexcept { return !segments.empty(); }

  int version = 0;
  std::vector<RailwaySegmentCache> segments;
  float length = 0;
};

// On the event bus: there is a new joined track.
struct RailwaysGenerated {};

// Joins the track of the level that was published last.
class RailwaysController : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // That of the present run; none outside of one.
  static const engine::Ref<RailwaysController>& Current();

  const engine::Ptr<const RailwaysCache>& Cache() const noexcept { return _cache; }
  float RailwaysLength() const noexcept { return _cache->length; }

  void OnWake() override;
  void OnDestroy() override;

 private:
  void OnRailwaysUpdated(const RailwaysUpdated& event);

  CachedService<EventDispatcherService> _eventDispatcherService;
  engine::Ptr<const RailwaysCache> _cache = engine::New<RailwaysCache>();
};

}  // namespace vantor

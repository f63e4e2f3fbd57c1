/*
 * Remembers where its object has been and turns that into the points of a line, newest first. Each
 * step adds a place once the object is far enough from the last one, drops those that are too old,
 * and builds the points anew from the rest.
 */
#include "engine/particles/Trail.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

void Trail::Describe(TypeBuilder& type) {
  type.Class<Trail>()
      .Base<Line>()
      .Field("time", &Trail::time)
      .Field("step", &Trail::step)
      .Field("emitting", &Trail::emitting)
      .Operation("Clear", &Trail::Clear);
}

void Trail::Clear() {
  _way.clear();
  _points.clear();
}

void Trail::OnEnable() {
  Line::OnEnable();
  StartMoving();
}

void Trail::OnDisable() {
  Line::OnDisable();
  Clear();
}

void Trail::MovePoints(float seconds) {
  _now += seconds;
  const Vector3 here = Transform().Position();
  if (emitting && (_way.empty() || Distance(_way.back().position, here) >= step)) _way.push_back({here, _now});
  // One place that is too old stays: the trail ends on the way from there to the next.
  const double oldest = _now - time;
  const auto young = std::find_if(_way.begin(), _way.end(), [&](const Place& place) { return place.time >= oldest; });
  // Once it no longer emits and the last place is too old, that one goes as well.
  const bool isOver = young == _way.end() && !emitting;
  if (isOver || young - _way.begin() > 1) _way.erase(_way.begin(), isOver ? young : young - 1);

  _points.clear();
  if (_way.empty()) return;
  if (emitting && here != _way.back().position) _points.push_back(here);
  for (size_t i = _way.size(); i-- > 0;) _points.push_back(_way[i].position);
  if (_way.front().time >= oldest) return;
  const double next = _way.size() > 1 ? _way[1].time : _now;
  // How far the end has moved towards the next place. With places at 1.4 and 1.6 s and the oldest
  // allowed time at 1.5 s, it is 0.5: half way.
  const double part = next > _way.front().time ? (oldest - _way.front().time) / (next - _way.front().time) : 1;
  if (_points.size() > 1) _points.back() = Lerp(_points.back(), _points[_points.size() - 2], static_cast<float>(part));
}

}  // namespace engine

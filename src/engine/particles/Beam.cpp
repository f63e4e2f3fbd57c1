/*
 * Keeps a straight or jagged line between its object and an end point and fades it over its
 * duration. Play resets the clocks and starts the motion; each step then runs MovePoints, which
 * works out the strength, the two ends and the corners and fills the points that Line draws.
 */
#include "engine/particles/Beam.h"

#include <algorithm>

#include "engine/particles/Particles.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void Beam::Describe(TypeBuilder& type) {
  type.Class<Beam>()
      .Base<Line>()
      .Field("playAutomatically", &Beam::playAutomatically)
      .Field("end", &Beam::end)
      .Field("target", &Beam::target)
      .Field("duration", &Beam::duration)
      .Field("jitter", &Beam::jitter)
      .Field("step", &Beam::step)
      .Field("frequency", &Beam::frequency)
      .Field("stopped", &Beam::stopped)
      .Operation("Play", &Beam::Play)
      .Operation("Stop", &Beam::Stop);
}

void Beam::OnEnable() {
  Line::OnEnable();
  if (playAutomatically) Play();
}

void Beam::Play() {
  if (!IsActiveAndEnabled()) return;
  _time = _untilShape = 0;
  StartMoving();
}

void Beam::Stop() {
  StopMoving();
  _points.clear();
}

void Beam::SetEnd(Vector3 world) {
  target = nullptr;
  end = Transform().InverseTransformPoint(world);
}

void Beam::MovePoints(float seconds) {
  _time += seconds;
  // Without a duration progress stays 0, so the beam keeps full strength until Stop. With 0.25
  // seconds, it has 0.75 of its strength left after 0.125.
  const float progress = duration > 0 ? Clamp01(_time / duration) : 0;
  _strength = 1 - progress * progress;
  if (_strength <= 0) {
    // Stop comes before the event, so that a listener's Play is not undone, and the pin keeps the
    // beam alive if a listener destroys it.
    const Ptr<Beam> pin(this);
    Stop();
    stopped.Raise();
    return;
  }
  if (target) end = Transform().InverseTransformPoint(target->Transform().Position());
  const Vector3 from = Transform().Position(), to = Transform().TransformPoint(end);
  const float steps = std::min(64.0f, std::max(2.0f, Distance(from, to) / step));
  const size_t pieces = jitter > 0 ? static_cast<size_t>(steps) : 1;
  _untilShape -= seconds;
  // A changed number of pieces forces a new shape, because the loop below reads one corner for
  // each point.
  if (_untilShape <= 0 || _corners.size() != pieces + 1) {
    _untilShape = 1 / std::max(frequency, 0.01f);
    _corners.resize(pieces + 1);
    for (Vector3& corner : _corners) corner = Particles::Current().random.InsideUnitSphere() * jitter;
    _corners.front() = _corners.back() = {};
  }
  _points.clear();
  for (size_t i = 0; i <= pieces; ++i) {
    _points.push_back(Lerp(from, to, static_cast<float>(i) / static_cast<float>(pieces)) + _corners[i]);
  }
}

}  // namespace engine

/*
 * Draws a chain of world points as a ribbon turned to the camera, with one square for each piece
 * between two points. OnEnable samples the course, Move hands the seconds of a step to the derived
 * class's MovePoints, and Draw turns the points that result into six vectors a piece.
 */
#include "engine/particles/Line.h"

#include <algorithm>

#include "engine/particles/Particles.h"
#include "engine/picture/Drawing.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void Line::Describe(TypeBuilder& type) {
  type.Class<Line>()
      .Base<Component>()
      .Field("width", &Line::width)
      .Field("widthOverLength", &Line::widthOverLength)
      .Field("colors", &Line::colors)
      .Field("color", &Line::color)
      .Field("soft", &Line::soft)
      .Field("core", &Line::core)
      .Field("glow", &Line::glow)
      .Field("unscaled", &Line::unscaled);
}

void Line::OnEnable() {
  _course.Set(widthOverLength, colors);
  Show();
}

void Line::OnDisable() {
  Hide();
  StopMoving();
  _points.clear();
}

void Line::Move(const MotionStep& step) {
  if (!Particles::Current().paused || unscaled) MovePoints(step.Seconds(unscaled));
}

void Line::Draw(View& view) const {
  if (_points.size() < 2) return;
  Vector3 min = _points.front(), max = min;
  float length = 0;
  for (size_t i = 0; i < _points.size(); ++i) {
    const Vector3 at = _points[i];
    min = {std::min(min.x, at.x), std::min(min.y, at.y), std::min(min.z, at.z)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y), std::max(max.z, at.z)};
    if (i > 0) length += Distance(_points[i - 1], at);
  }
  // In a corner half the width is divided by 0.7 at the least, which makes about 0.71 of the
  // width, so a margin of one width covers it.
  const Bounds bounds{(min + max) / 2, (max - min) / 2 + kOne * (width * _course.LargestSize())};
  if (length <= 0 || !view.Sees(Owner(), bounds)) return;

  // Each piece ends where and as the next begins, so that nothing shows between them.
  struct End {
    Vector3 at, edge;
    Vector4 color;
  };
  float passed = 0;
  // It adds to the passed length, so it has to be called once for each point, in ascending order.
  const auto endAt = [&](size_t i) -> End {
    const Vector3 at = _points[i];
    if (i > 0) passed += Distance(_points[i - 1], at);
    const Vector3 before = _points[i > 0 ? i - 1 : 0], after = _points[std::min(i + 1, _points.size() - 1)];
    const Vector3 toEye = view.ToEye(at), aside = Cross(after - before, toEye).Normalized();
    // Wider in a corner, so that the pieces on both sides keep their width.
    const float bend = i > 0 ? Dot(aside, Cross(at - before, toEye).Normalized()) : 1;
    const Course::Point look = _course.At(passed / length);
    const Color shown = look.color * color;
    // The bend is the cosine between the corner's side and the piece's own. A right-angled turn
    // between equal pieces, seen from straight above, gives 0.707 and a corner 1.41 times as wide;
    // the bound keeps sharper ones from growing into spikes.
    return {
        at, aside * (width * look.size / 2 / std::max(bend, 0.7f)), {shown.r, shown.g, shown.b, shown.a * _strength}};
  };
  Vector4* to = view.Add(UnitSquare(), *_material, _points.size() - 1, bounds.center);
  End last = endAt(0);
  // The edge of the next end travels in the fourth components of the first three vectors.
  for (size_t i = 1; i < _points.size(); ++i) {
    const End next = endAt(i);
    *to++ = {last.at.x, last.at.y, last.at.z, next.edge.x};
    *to++ = {next.at.x, next.at.y, next.at.z, next.edge.y};
    *to++ = {last.edge.x, last.edge.y, last.edge.z, next.edge.z};
    *to++ = last.color;
    *to++ = next.color;
    *to++ = {soft, glow, core, 0};
    last = next;
  }
}

}  // namespace engine

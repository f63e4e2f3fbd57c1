/*
 * Starts tweens of common transform properties by handing TweenTo a getter and a setter as
 * template arguments. Where a property has no accessors of its own, as with a single coordinate,
 * small lambdas take their place.
 */
#include "engine/motion/TransformTweens.h"

namespace engine {

TweenOf<Vector3> TweenLocalPosition(Transform& transform, Vector3 to, float seconds) {
  return TweenTo<&Transform::LocalPosition, &Transform::SetLocalPosition>(transform, to, seconds);
}
TweenOf<Vector3> TweenScale(Transform& transform, Vector3 to, float seconds) {
  return TweenTo<&Transform::LocalScale, &Transform::SetLocalScale>(transform, to, seconds);
}
TweenOf<Quaternion> TweenRotation(Transform& transform, Quaternion to, float seconds) {
  return TweenTo<&Transform::LocalRotation, &Transform::SetLocalRotation>(transform, to, seconds);
}
// Works on angles as plain numbers, relative to the present ones, so full turns count: 360 from an
// angle of 30 heads for 390. As a quaternion that end would equal the start, and TweenRotation
// would have nowhere to go.
Tween TweenTurn(Transform& transform, Vector3 degrees, float seconds) {
  return TweenTo<&Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles>(transform, degrees, seconds)
      .SetRelative();
}

TweenOf<Vector2> TweenAnchoredPosition(RectTransform& rect, Vector2 to, float seconds) {
  return TweenTo<&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition>(rect, to, seconds);
}
// The setter reads y afresh at each write, so a tween of y can run on the same rect at the same
// time and neither undoes the other.
TweenOf<float> TweenAnchoredX(RectTransform& rect, float to, float seconds) {
  return TweenTo<[](RectTransform& r) { return r.AnchoredPosition().x; },
                 [](RectTransform& r, float x) { r.SetAnchoredPosition({x, r.AnchoredPosition().y}); }>(rect, to,
                                                                                                        seconds);
}
TweenOf<float> TweenAnchoredY(RectTransform& rect, float to, float seconds) {
  return TweenTo<[](RectTransform& r) { return r.AnchoredPosition().y; },
                 [](RectTransform& r, float y) { r.SetAnchoredPosition({r.AnchoredPosition().x, y}); }>(rect, to,
                                                                                                        seconds);
}

}  // namespace engine

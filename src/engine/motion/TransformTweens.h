#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Transform.h"

// Tweens of places, sizes and rotations.
namespace engine {

TweenOf<Vector3> TweenLocalPosition(Transform& transform, Vector3 to, float seconds);
TweenOf<Vector3> TweenScale(Transform& transform, Vector3 to, float seconds);
// Local, on the shortest way.
TweenOf<Quaternion> TweenRotation(Transform& transform, Quaternion to, float seconds);
// Turns by these local Euler angles from where it is, also several times around.
Tween TweenTurn(Transform& transform, Vector3 degrees, float seconds);

TweenOf<Vector2> TweenAnchoredPosition(RectTransform& rect, Vector2 to, float seconds);
TweenOf<float> TweenAnchoredX(RectTransform& rect, float to, float seconds);
TweenOf<float> TweenAnchoredY(RectTransform& rect, float to, float seconds);

}  // namespace engine

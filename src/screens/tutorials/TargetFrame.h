#pragma once

#include "engine/base/Math.h"

namespace engine {
class Canvas;
class RectTransform;
class SceneObject;
}  // namespace engine

// Where targets are on the screen, for the views of tutorials, which lie on overlay canvases.
namespace vantor {

// In pixels: the middle, and the size of an element of the interface; objects of the world have none.
struct TargetPlace {
  engine::Vector2 middle, size;
};
TargetPlace FindPlace(const engine::SceneObject& target);
bool IsInInterface(const engine::SceneObject& target);
// It leads to the page that is open already.
bool IsOpenTab(const engine::SceneObject& target);

// Lays an element around a place, wider by a margin on each side, in units of its canvas, where the screen has room.
void Surround(engine::RectTransform& frame, const TargetPlace& place, float margin);
void MoveTo(engine::RectTransform& element, engine::Vector2 pixel);

}  // namespace vantor

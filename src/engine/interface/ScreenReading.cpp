#include "engine/interface/ScreenReading.h"

#include "engine/input/ScreenReader.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Label.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"

namespace engine {

namespace {

// Where a finger meets the element, or something that belongs to it: its middle, or else another point of it.
std::optional<Vector2> TouchablePoint(const RectTransform& rect) {
  const Ref<Canvas> canvas = rect.Owner().GetInParents<Canvas>();
  if (!canvas) return std::nullopt;
  const Screen& screen = Device::Current().screen;
  const Rect all{0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
  const Rect area = rect.Rect();
  for (const Vector2 part : {Vector2{0.5f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}, {0.15f, 0.5f}, {0.85f, 0.5f}}) {
    const Vector2 point = canvas->ToScreen(rect.TransformPoint(area.Min() + area.Size() * part));
    if (!all.Contains(point)) continue;
    const std::vector<PointerHit> hits = EventSystem::Current().FindAt(point);
    const SceneObject* hit = hits.empty() ? nullptr : hits[0].object.Get();
    if (hit != nullptr && (hit->Transform().IsChildOf(rect) || rect.IsChildOf(hit->Transform()))) return point;
  }
  return std::nullopt;
}

std::optional<Vector2> FindElement(std::string_view name) {
  std::optional<Vector2> point;
  SceneWorld::Current().ForEachObject(false, [&](SceneObject& object) {
    const Ref<RectTransform> rect = object.Name() == name ? object.RectTransform() : Ref<RectTransform>();
    if (rect) point = TouchablePoint(*rect);
    return !point;
  });
  return point;
}

bool ShowsText(std::string_view text) {
  bool found = false;
  Canvases::Current().ForEachShown([&](Graphic& graphic) {
    const auto* label = dynamic_cast<const Label*>(&graphic);
    if (label == nullptr || found) return;
    found = (label->Style().richText ? PlainText(label->Text()) : label->Text()).find(text) != std::string::npos;
  });
  return found;
}

}  // namespace

void ReadScreen() {
  ScreenReader& reader = ScreenReader::Current();
  reader.findElement = FindElement;
  reader.showsText = ShowsText;
}

}  // namespace engine

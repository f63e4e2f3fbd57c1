/*
 * Gives ScreenReader two functions, one that finds the screen point of an element and one that
 * tells whether a text is shown. An element is looked up among the scene's objects by name or
 * path, and has to be touchable at the point returned. If none is, a label whose whole text equals
 * the name will do. Both text searches go through FindText and work on what is shown at the moment
 * of the call; nothing is kept between calls.
 */
#include "engine/interface/ScreenReading.h"

#include "engine/input/ScreenReader.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Label.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"

namespace engine {

namespace {

bool IsOnScreen(Vector2 point) {
  const Vector2 size = Device::Current().screen.Size();
  return Rect{0, 0, size.x, size.y}.Contains(point);
}

// Where a finger meets the element, or something that belongs to it: its middle, or else another point of it.
std::optional<Vector2> TouchablePoint(const RectTransform& rect) {
  const Ref<Canvas> canvas = rect.Owner().GetInParents<Canvas>();
  if (!canvas) return std::nullopt;
  const Rect area = rect.Rect();
  // The middle may be covered or off the screen, so four points nearer the edges follow. On a
  // width of 200 the last two lie at 30 and 170.
  for (const Vector2 part : {Vector2{0.5f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}, {0.15f, 0.5f}, {0.85f, 0.5f}}) {
    const Vector2 point = canvas->ToScreen(rect.TransformPoint(area.Min() + area.Size() * part));
    if (!IsOnScreen(point)) continue;
    const std::vector<PointerHit> hits = EventSystem::Current().FindAt(point);
    const SceneObject* hit = hits.empty() ? nullptr : hits[0].object.Get();
    // The first hit may be a part of the element, such as a button's text, or something around it,
    // such as the button of a text that takes no pointers. Anything else covers the element at
    // this point.
    if (hit != nullptr && (hit->Transform().IsChildOf(rect) || rect.IsChildOf(hit->Transform()))) return point;
  }
  return std::nullopt;
}

// The middle of the first text that can be read and is meant.
std::optional<Vector2> FindText(const std::function<bool(const std::string& text)>& isMeant) {
  std::optional<Vector2> found;
  Canvases::Current().ForEachShown([&](Graphic& graphic) {
    // The walk goes on after a find, so later graphics are passed over here and the first match
    // stays.
    const auto* label = found ? nullptr : dynamic_cast<const Label*>(&graphic);
    if (label == nullptr || !isMeant(label->Style().richText ? PlainText(label->Text()) : label->Text())) return;
    const auto lines = label->Arranged().Lines();
    if (lines.empty()) return;
    // The middle of a line lies on the text, while the middle of the label may be empty. Of three
    // lines this is the second.
    const Rect& line = lines[lines.size() / 2].area;
    const Vector2 point = label->Canvas()->ToScreen(label->Transform().TransformPoint(line.Min() + line.Size() / 2));
    if (IsOnScreen(point) && Canvases::Current().IsSeen(*label, point)) found = point;
  });
  return found;
}

// A name, or with a number the one of that place among those of the name below the same parent.
bool IsNamed(const Transform& transform, std::string_view name) {
  const std::string& own = transform.Owner().Name();
  if (own == name) return true;
  if (!name.ends_with(']') || !name.starts_with(own + "[") || transform.Parent() == nullptr) return false;
  // Counts from 1 and passes over inactive siblings and those of other names: among Item, Title,
  // Item the last one is "Item[2]".
  int place = 0;
  for (const Transform* other : transform.Parent()->Children()) {
    place += other->Owner().IsActive() && other->Owner().Name() == own;
    if (other == &transform) break;
  }
  return name.substr(own.size()) == "[" + std::to_string(place) + "]";
}

// Compares from the end, so a path may begin at any ancestor: "Card/Text" fits each Text directly
// below a Card, however deep the Card lies. The whole path is tried as a name first, for names
// that contain a slash.
bool HasPath(const Transform& transform, std::string_view path) {
  if (IsNamed(transform, path)) return true;
  const size_t slash = path.rfind('/');
  return slash != path.npos && transform.Parent() != nullptr && IsNamed(transform, path.substr(slash + 1)) &&
         HasPath(*transform.Parent(), path.substr(0, slash));
}

std::optional<Vector2> FindElement(std::string_view element) {
  std::optional<Vector2> point;
  SceneWorld::Current().ForEachObject(false, [&](SceneObject& object) {
    const Ref<RectTransform> rect =
        HasPath(object.Transform(), element) ? object.RectTransform() : Ref<RectTransform>();
    if (rect) point = TouchablePoint(*rect);
    // Goes on until a point is found. An element of the right name that can't be touched doesn't
    // end the search.
    return !point;
  });
  return point ? point : FindText([&](const std::string& text) { return text == element; });
}

bool ShowsText(std::string_view text) {
  return FindText([&](const std::string& shown) { return shown.find(text) != shown.npos; }).has_value();
}

}  // namespace

void ReadScreen() {
  ScreenReader& reader = ScreenReader::Current();
  reader.findElement = FindElement;
  reader.showsText = ShowsText;
}

}  // namespace engine

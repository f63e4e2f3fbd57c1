/*
 * Each frame this compares the world boxes of a container and of the object's own rectangle, and
 * writes 1 or 0 into the alpha of its CanvasGroup. OnWake fills in the references that weren't
 * authored, so that OnFrame can rely on them. SetContainer switches the component on again after
 * it had stopped for want of a container.
 */
#include "ui/components/UICulling.h"

#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void UICulling::Describe(TypeBuilder& type) {
  type.Class<UICulling>("Zelkor.UI.UICulling")
      .Base<Component>()
      .Requires<CanvasGroup>()
      .Field("container", &UICulling::container)
      .Field("rectTransform", &UICulling::rectTransform)
      .Field("canvasGroup", &UICulling::canvasGroup);
}

void UICulling::SetContainer(Ref<engine::RectTransform> rectTransform) {
  container = std::move(rectTransform);
  SetEnabled(true);
}

Vector4 UICulling::GetBox(const engine::RectTransform& rectTransform) {
  Vector3 corners[4];
  rectTransform.WorldCorners(corners);
  return {corners[1].x, corners[1].y, corners[3].x, corners[3].y};
}

bool UICulling::AreIntersecting(Vector4 box1, Vector4 box2) {
  const auto [left1, top1, right1, bottom1] = box1;
  const auto [left2, top2, right2, bottom2] = box2;
  // y grows upwards. A container that starts at x 100 and an item from 50 to 100 only touch: 100 <
  // 100 fails, so they don't intersect.
  return bottom1 < top2 && right1 > left2 && left1 < right2 && top1 > bottom2;
}

void UICulling::OnWake() {
  if (!canvasGroup) canvasGroup = Get<CanvasGroup>();
  if (!rectTransform) rectTransform = Component::RectTransform();
}

void UICulling::OnFrame() {
  // The alpha stays as it was set last.
  if (!container) return SetEnabled(false);
  canvasGroup->SetAlpha(AreIntersecting(GetBox(*container), GetBox(*rectTransform)) ? 1 : 0);
}

}  // namespace vantor

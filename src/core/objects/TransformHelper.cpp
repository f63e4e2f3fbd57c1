/*
 * Places, resets, searches and rescales transforms. The setters for single numbers read the
 * present vector, pass it through Replaced and write it back whole. ForAllChildren carries
 * DestroyAllChildren, and StretchToParent builds on ResetRectTransform.
 */
#include "core/objects/TransformHelper.h"

#include <algorithm>

#include "engine/base/Random.h"

using namespace engine;

namespace vantor {

namespace {

Vector3 Replaced(Vector3 vector, float x, float y, float z) {
  // NaN stands for "not given". It needs isnan, because NaN compares unequal even to itself.
  const auto one = [](float present, float given) { return std::isnan(given) ? present : given; };
  return {one(vector.x, x), one(vector.y, y), one(vector.z, z)};
}

}  // namespace

void ApplyFrom(Transform& dst, const Transform& src) {
  dst.SetPose(src.Position(), src.Rotation());
  dst.SetLocalScale(src.LocalScale());
}

void SetPosition(Transform& transform, float x, float y, float z) {
  transform.SetPosition(Replaced(transform.Position(), x, y, z));
}
void SetLocalPosition(Transform& transform, float x, float y, float z) {
  transform.SetLocalPosition(Replaced(transform.LocalPosition(), x, y, z));
}
void SetRotation(Transform& transform, float x, float y, float z) {
  transform.SetEulerAngles(Replaced(transform.EulerAngles(), x, y, z));
}
void SetLocalRotation(Transform& transform, float x, float y, float z) {
  transform.SetLocalEulerAngles(Replaced(transform.LocalEulerAngles(), x, y, z));
}
void SetScale(Transform& transform, float x, float y, float z) {
  transform.SetLocalScale(Replaced(transform.LocalScale(), x, y, z));
}

void ForAllChildren(const Transform& transform, const std::function<void(Transform&)>& action) {
  // A copy, since the action may move, add or destroy children and so change the list being
  // walked. A child that is gone by its turn is skipped.
  std::vector<engine::Ref<Transform>> children(transform.Children().begin(), transform.Children().end());
  for (const engine::Ref<Transform>& child : children) {
    if (child) action(*child);
  }
}

// The children still count as children until the next frame has run.
void DestroyAllChildren(const Transform& transform) {
  ForAllChildren(transform,
                 [](Transform& child) { engine::Destroy(engine::Ref<engine::SceneObject>(&child.Owner())); });
}

Transform* FindChildWithName(Transform& transform, std::string_view name) {
  if (transform.Name() == name) return &transform;
  for (Transform* child : transform.Children()) {
    if (child->Name() == name) return child;
  }
  // Goes down branch by branch, so a match deep in the first branch wins over a nearer one in the
  // second.
  for (Transform* child : transform.Children()) {
    if (Transform* found = FindChildWithName(*child, name)) return found;
  }
  return nullptr;
}

std::vector<Transform*> FindChildrenWithName(Transform& transform, std::string_view name) {
  std::vector<Transform*> found;
  transform.Owner().ForEachInTree([&](engine::SceneObject& object) {
    if (object.Name() == name) found.push_back(&object.Transform());
  });
  return found;
}

Vector3 RandomPointInside(Vector3 size) {
  // Half the length to each side: 2 gives -1 to 1, and 0 gives 0.
  const auto within = [](float length) { return engine::SharedRandom().Range(-length / 2, length / 2); };
  const float x = within(size.x), y = within(size.y), z = within(size.z);
  return {x, y, z};
}

void Rescale(RectTransform& rect, int width, int height, RESCALE_MODE rescaleMode) {
  const Vector2 size = rect.SizeDelta();
  // For 100 by 50 into 200 by 200 the factors are 2 and 4: FIT takes 2 and gives 200 by 100, COVER
  // takes 4 and gives 400 by 200.
  const float a = static_cast<float>(width) / size.x, b = static_cast<float>(height) / size.y;
  const float scale = rescaleMode == RESCALE_MODE::COVER ? std::max(a, b) : std::min(a, b);
  // Dividing by a size of 0 gives infinity or NaN, which must not get into the size.
  if (std::isfinite(scale)) rect.SetSizeDelta(size * scale);
}

void ResetLocalTransform(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  transform.SetLocalScale(engine::kOne);
}

void ResetTransform(Transform& transform) {
  transform.SetPose({}, {});
  // Unlike the pose, which is set in the world, the scale remains relative to the parent.
  transform.SetLocalScale(engine::kOne);
}

void ResetRectTransform(Transform& transform) {
  auto* rect = dynamic_cast<RectTransform*>(&transform);
  if (rect == nullptr) return;
  rect->SetLocalPosition({});  // the depth; the rest comes from the anchors
  // Has to follow SetLocalPosition, which would otherwise overwrite x and y.
  rect->SetAnchoredPosition({});
  rect->SetLocalRotation({});
  rect->SetLocalScale(engine::kOne);
}

void StretchToParent(const engine::Ref<RectTransform>& rectTransform) {
  if (!rectTransform || rectTransform->Parent() == nullptr) return;
  ResetRectTransform(*rectTransform);
  // Anchors in the parent's corners and offsets of zero put the edges on those of the parent,
  // wherever the pivot is.
  rectTransform->SetAnchors({0, 0}, {1, 1});
  rectTransform->SetOffsetMin({});
  rectTransform->SetOffsetMax({});
}

}  // namespace vantor

#include "core/helpers/TransformHelper.h"

#include "core/helpers/TransformUtils.h"
#include "engine/types/Describe.h"

using namespace engine;

namespace vantor {

void ResetLocalTransform(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  transform.SetLocalScale(engine::kOne);
}

void ResetTransform(Transform& transform) { Reset(transform); }

void ResetRectTransform(Transform& transform) {
  auto* rect = dynamic_cast<RectTransform*>(&transform);
  if (rect == nullptr) return;
  rect->SetLocalPosition({});  // the depth; the rest comes from the anchors
  rect->SetAnchoredPosition({});
  rect->SetLocalRotation({});
  rect->SetLocalScale(engine::kOne);
}

void StretchToParent(const engine::Ref<RectTransform>& rectTransform) {
  if (!rectTransform || rectTransform->Parent() == nullptr) return;
  ResetRectTransform(*rectTransform);
  rectTransform->SetAnchors({0, 0}, {1, 1});
  rectTransform->SetOffsetMin({});
  rectTransform->SetOffsetMax({});
}

void RecordableCursor::Describe(engine::TypeBuilder& type) {
  type.Class<RecordableCursor>("Game.Core.Helpers.RecordableCursor").Base<Component>();
}

}  // namespace vantor

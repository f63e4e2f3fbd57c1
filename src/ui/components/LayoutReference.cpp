/*
 * Lets one interface object follow or steer others. LayoutReference answers layout questions with
 * the values of its source, RectTransformDriver passes its own rectangle and active state on to a
 * target, and UnifiedTextScaler hands its texts to SyncTextSizes when it is enabled. The three
 * share no state.
 */
#include "ui/components/LayoutReference.h"

#include "core/objects/UIHelper.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void LayoutReference::Describe(TypeBuilder& type) {
  type.Class<LayoutReference>("Game.Core.Components.LayoutReference")
      .Base<Component>()
      .Field("_source", &LayoutReference::_source);
}

ILayoutElement* LayoutReference::TopElement() const {
  ILayoutElement* top = nullptr;
  if (!_source) return top;
  for (Component* component : _source->Owner().Components()) {
    auto* element = dynamic_cast<ILayoutElement*>(component);
    if (element == nullptr || !component->IsActiveAndEnabled()) continue;
    // Only a higher priority replaces the current one, so the first of equals stays: of 1, 3 and 3
    // the second element wins.
    if (top == nullptr || element->LayoutPriority() > top->LayoutPriority()) top = element;
  }
  return top;
}

void LayoutReference::CalculateLayout(Axis axis) {
  if (ILayoutElement* top = TopElement()) top->CalculateLayout(axis);
}

LayoutSize LayoutReference::GetLayoutSize(Axis axis) const {
  // The size comes from LayoutSizeOf for the source and not from TopElement alone.
  return _source ? LayoutSizeOf(*_source, axis) : LayoutSize{};
}

int LayoutReference::LayoutPriority() const {
  const ILayoutElement* top = TopElement();
  return top != nullptr ? top->LayoutPriority() : 0;
}

bool LayoutReference::IgnoresLayout() const {
  const ILayoutElement* top = TopElement();
  // A source without a layout element still takes part in the layout; without any source this
  // element is ignored.
  return top != nullptr ? top->IgnoresLayout() : !_source;
}

void RectTransformDriver::Describe(TypeBuilder& type) {
  type.Class<RectTransformDriver>("Game.Core.Components.RectTransformDriver")
      .Base<Component>()
      .Field("_target", &RectTransformDriver::_target);
}

void RectTransformDriver::OnEnable() {
  // Copied before the target is switched on, so that it does not appear with its old rectangle.
  Copy();
  if (_target) _target->Owner().SetActive(true);
}

void RectTransformDriver::OnDisable() {
  if (_target) _target->Owner().SetActive(false);
}

void RectTransformDriver::Copy() {
  const auto source = RectTransform();
  if (!_target || !source) return;
  _target->SetAnchors(source->AnchorMin(), source->AnchorMax());
  _target->SetPivot(source->Pivot());
  _target->SetSizeDelta(source->SizeDelta());
  // Only z is wanted here. The target's own x and y are passed back, and the anchored position
  // that follows settles them.
  _target->SetLocalPosition({_target->LocalPosition().XY(), source->LocalPosition().z});
  _target->SetAnchoredPosition(source->AnchoredPosition());
  _target->SetLocalScale(source->LocalScale());
  _target->SetLocalRotation(source->LocalRotation());
}

void UnifiedTextScaler::Describe(TypeBuilder& type) {
  type.Class<UnifiedTextScaler>("Game.Core.Components.UnifiedTextScaler")
      .Base<Component>()
      .Field("_texts", &UnifiedTextScaler::_texts);
}

void UnifiedTextScaler::OnEnable() { SyncTextSizes(_texts); }

}  // namespace vantor

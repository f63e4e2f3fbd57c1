/*
 * Raises one of two authored events when the current pointer's phase is Ended, chosen by whether
 * it was let go over the body. It listens to input updates only while it is enabled.
 */
#include "ui/components/PointerUpEventListener.h"

#include "core/objects/UIHelper.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void PointerUpEventListener::Describe(TypeBuilder& type) {
  type.Class<PointerUpEventListener>("Game.Core.Components.PointerUpEventListener")
      .Base<Component>()
      .Field("_onPointerUp", &PointerUpEventListener::_onPointerUp)
      .Field("_onPointerUpOutside", &PointerUpEventListener::_onPointerUpOutside)
      .Field("_body", &PointerUpEventListener::_body);
}

void PointerUpEventListener::OnEnable() {
  _listening = Input::Current().Updated.Subscribe(this, &PointerUpEventListener::OnInput);
}

void PointerUpEventListener::OnInput() {
  const Pointer& pointer = Input::Current().CurrentPointer();
  if (pointer.phase != PointerPhase::Ended) return;
  IsOverBody(pointer.position) ? _onPointerUp.Raise() : _onPointerUpOutside.Raise();
}

bool PointerUpEventListener::IsOverBody(Vector2 point) const {
  const auto canvas = _body ? _body->GetInParents<Canvas>() : Ref<Canvas>();
  // The canvas is found only by way of the body, so testing it first also guards the use of the
  // body after it. Without a body, or a canvas above it, each release counts as outside.
  return canvas && IsPointerOverUI(point) && ContainsScreenPoint(*_body, point, canvas->Camera().Get());
}

}  // namespace vantor

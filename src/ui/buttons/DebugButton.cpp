/*
 * Puts a button into its place once debug buttons are switched on, and on a click calls a named
 * operation on the nearest object that has it, going from the place outwards. One shared switch
 * governs them all, and ShowAll tells the enabled ones to update.
 */
#include "ui/buttons/DebugButton.h"

#include "engine/base/App.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"

namespace vantor {

using namespace engine;

namespace {

// Held by the App, so every debug button in it sees the same switch.
struct DebugButtons {
  bool areShown = false;
  Event<void()> changed;

  static DebugButtons& Current() { return App::Current().Static<DebugButtons>(); }
};

// Who has the operation: the place itself, or what it lies in.
const OperationInfo* FindAround(Transform* place, const std::string& operation, Ref<Object>& target, void*& owner) {
  // Starts with the place itself and climbs parent by parent, so the innermost match wins. Without
  // a match, target is left at the outermost object, so use it only when the result isn't null.
  for (; place != nullptr; place = place->Parent()) {
    target = Ref<Object>(&place->Owner());
    if (const OperationInfo* found = FindOperation(target, operation, owner)) return found;
  }
  return nullptr;
}

}  // namespace

void DebugButton::Describe(TypeBuilder& type) {
  type.Class<DebugButton>()
      .Base<Component>()
      .Field("_buttonTemplate", &DebugButton::_buttonTemplate)
      .Option("Required")
      .Field("_text", &DebugButton::_text)
      .Field("_operation", &DebugButton::_operation);
}

bool DebugButton::AreShown() { return DebugButtons::Current().areShown; }

void DebugButton::ShowAll(bool shown) {
  DebugButtons::Current().areShown = shown;
  DebugButtons::Current().changed.Raise();
}

bool DebugButton::HasOperation() const {
  Ref<Object> target;
  void* owner = nullptr;
  return FindAround(&Transform(), _operation, target, owner) != nullptr;
}

void DebugButton::Clicked() {
  Ref<Object> target;
  void* owner = nullptr;
  // Searched on each click and not remembered, so the button follows its place if that gets
  // another parent.
  const OperationInfo* operation = FindAround(&Transform(), _operation, target, owner);
  if (operation == nullptr) throw InvalidOperationError("Nothing around has the operation " + _operation + ".");
  const Ptr<Object> pin = target.Lock();  // it may end with what it does
  operation->Invoke(owner, {});
}

void DebugButton::OnEnable() {
  _changes = DebugButtons::Current().changed.Subscribe(this, &DebugButton::Update);
  // Catches up with a switch that was changed while this was disabled and not subscribed.
  Update();
}

void DebugButton::Update() {
  // The button is created at the first showing and afterwards only switched on and off, so its
  // click handler is added just once.
  if (AreShown() && !_button) {
    _button = SceneObject::Instantiate(*_buttonTemplate, &Transform());
    engine::RectTransform& rect = *_button->RectTransform();
    // Anchors at opposite corners with no extra size make the button fill its place exactly.
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetSizeDelta({});
    _button->SetText(_text);
    _button->OnClick.Add(this, &DebugButton::Clicked);
  }
  if (_button) _button->Owner().SetActive(AreShown());
}

}  // namespace vantor

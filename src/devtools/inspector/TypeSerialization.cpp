/*
 * Shows the value of an inspector row in a control and carries edits back to the row. A value
 * comes in through Display, which marks the object as displaying while the subclass's DisplayValue
 * fills its control. An edit comes in through the control's event and leaves through ChangeValue
 * to the cell. The handlers of the toggle, the enumeration dropdown and the text field drop events
 * that arrive while displaying, or a refresh would be written back as an edit. Cell() dereferences
 * the bound row unchecked, so Bind has to come before Setup.
 */
#include "devtools/inspector/TypeSerialization.h"

#include <algorithm>

#include "core/types/IntrospectionExtensions.h"
#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/TextField.h"
#include "engine/interface/Toggle.h"
#include "engine/types/Describe.h"

namespace vantor {

void TypeSerialization::Describe(engine::TypeBuilder& type) {
  type.Class<TypeSerialization>("Zelkor.InGame.Editor.TypeSerialization")
      .Base<Component>()
      .Field("readOnlyBgColor", &TypeSerialization::readOnlyBgColor)
      .Field("readOnlyTextcolor", &TypeSerialization::readOnlyTextcolor);
}

void TypeSerialization::Bind(InGameEditorCell& cell) { _cell = engine::Ref(&cell); }

// Enabled before Bind, it has no cell yet and starts nothing; the updates then need a call of
// StartUpdates once the row is bound.
void TypeSerialization::OnEnable() {
  if (_cell) StartUpdates();
}

// Needs a bound cell. An interval of zero or less means no loop, and a member that sets both
// intervals gets two independent loops.
void TypeSerialization::StartUpdates() {
  const ParentEditableExposeAttribute& attribute = _cell->Attribute();
  if (attribute.AutoUpdateFrames > 0) {
    StartRoutine(&TypeSerialization::AutoUpdateFrames, attribute.AutoUpdateFrames).Forget();
  }
  if (attribute.AutoUpdateRealTime > 0) {
    StartRoutine(&TypeSerialization::AutoUpdateRealTime, attribute.AutoUpdateRealTime).Forget();
  }
}
// Waits before it refreshes, so the first update comes one interval after the start. The loop has
// no end of its own.
engine::Task<> TypeSerialization::AutoUpdateFrames(int frames) {
  while (true) {
    co_await engine::Frames(frames);
    _cell->UpdateVisualValue();
  }
}
engine::Task<> TypeSerialization::AutoUpdateRealTime(float delay) {
  while (true) {
    co_await engine::RealSeconds(delay);
    _cell->UpdateVisualValue();
  }
}

void TypeSerialization::Display(const engine::Value& value) {
  Quietly([&] { DisplayValue(value); });
}

void TypeSerialization::ChangeValue(engine::Value value) {
  if (_cell) _cell->SetValue(std::move(value));
}

void TypeSerialization::TellWrongType(const engine::Value& value, const std::string& typeName) {
  engine::LogWarning("Unable to cast `" + TextOf(value) + "` to " + typeName);
}

// The background is the graphic on the control's own object, while the face is what lies on it,
// such as a label or a check mark. Either may be missing and is then left out.
void TypeSerialization::SetControlReadOnly(const engine::Ref<engine::Control>& control,
                                           const engine::Ref<engine::Graphic>& face, bool readOnly) const {
  if (!control) return;
  control->SetInteractable(!readOnly);
  if (!readOnly) return;
  if (const auto background = control->Get<engine::Graphic>()) background->SetColor(readOnlyBgColor);
  if (face) face->SetColor(readOnlyTextcolor);
}
void TypeSerialization::SetFieldReadOnly(const engine::Ref<engine::TextField>& field, bool readOnly) const {
  SetControlReadOnly(field, field->TextLabel(), readOnly);
}

void TypeSerialization::ShowText(engine::TextField& field, const std::string& text) {
  // The update loops may come by while a developer types; without this check they would replace
  // the unfinished text with the present value.
  if (!field.IsFocused()) field.SetText(text);
}

// --- truth values ---

void BoolSerialization::Describe(engine::TypeBuilder& type) {
  type.Class<BoolSerialization>("Zelkor.InGame.Editor.BoolSerialization")
      .Base<TypeSerialization>()
      .Field("toggle", &BoolSerialization::toggle);
}

void BoolSerialization::OnWake() { toggle->onValueChanged.Add(this, &BoolSerialization::OnInputChanged); }
void BoolSerialization::OnInputChanged(bool on) {
  if (!IsDisplaying()) ChangeValue(engine::Value::Of(on));
}
void BoolSerialization::DisplayValue(const engine::Value& value) {
  if (const bool* on = Cast<bool>(value, "bool")) toggle->SetOn(*on);
}
void BoolSerialization::SetReadOnly(bool readOnly) { SetControlReadOnly(toggle, toggle->Mark(), readOnly); }

// --- enumerations ---

void EnumSerialization::Describe(engine::TypeBuilder& builder) {
  builder.Class<EnumSerialization>("Zelkor.InGame.Editor.EnumSerialization")
      .Base<TypeSerialization>()
      .Field("dropdown", &EnumSerialization::dropdown);
}

void EnumSerialization::OnWake() { dropdown->onValueChanged.Add(this, &EnumSerialization::OnInputChanged); }
void EnumSerialization::OnInputChanged(int index) {
  // The index fits names because the first display fills names and the options of the dropdown
  // from the same list. A negative index means that nothing is chosen.
  if (!IsDisplaying() && index >= 0) ChangeValue(ValueFrom(*type, names[static_cast<size_t>(index)]));
}

void EnumSerialization::DisplayValue(const engine::Value& value) {
  if (value.IsEmpty() || value.Type()->Enum() == nullptr) return TellWrongType(value, "Enum");
  // An empty value has no type to ask, so it's turned away before Type() is used.
  if (type == nullptr) {
    // The options are built once, from the type of the first value, and later displays only look
    // up the name.
    type = value.Type();
    auto entries = type->Enum()->Entries();
    // Compared as unsigned numbers, so negative values go last: -1, 0, 2 become 0, 2, -1. Entries
    // that share a value keep the order in which the type lists them.
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return static_cast<uint64_t>(entry.value); });
    for (const auto& entry : entries) names.push_back(entry.name);
    dropdown->SetOptions(names);
  }
  const auto name = std::ranges::find(names, TextOf(value));
  // A value whose text is no entry's name selects -1, which OnInputChanged ignores, so the member
  // keeps it.
  dropdown->SetValue(name != names.end() ? static_cast<int>(name - names.begin()) : -1);
}
void EnumSerialization::SetReadOnly(bool readOnly) { SetControlReadOnly(dropdown, dropdown->Caption(), readOnly); }

// --- texts ---

void StringSerialization::Describe(engine::TypeBuilder& type) {
  type.Class<StringSerialization>("Zelkor.InGame.Editor.StringSerialization")
      .Base<TypeSerialization>()
      .Field("inputField", &StringSerialization::inputField)
      .Field("dropdown", &StringSerialization::dropdown);
}

void StringSerialization::OnWake() {
  inputField->onEndEdit.Add(this, &StringSerialization::OnInputChanged);
  dropdown->onValueChanged.Add(this, &StringSerialization::OnOptionChosen);
}

// Decides once which of the two controls the row uses. A member without options, or whose
// operation gives none, falls back to the text field.
void StringSerialization::Setup() {
  if (Cell().Attribute().Secret) inputField->SetContent(engine::TextContent::Password);
  if (!Cell().Attribute().GetDropdownValues.empty()) _dropdownValues = AskForOptions();
  const bool isChoice = !_dropdownValues.empty();
  if (isChoice) {
    dropdown->SetOptions(_dropdownValues);
    // Another row of the member, as among the favourites, doesn't take back what was chosen in the first.
    const auto chosen = std::ranges::find(_dropdownValues, TextOf(Cell().Value()));
    // A value that isn't among the options gives way to the first one: with options "a" and "b"
    // and the value "x", the index is 0 and "a" is written to the member below.
    const auto index = chosen != _dropdownValues.end() ? chosen - _dropdownValues.begin() : 0;
    dropdown->SetValue(static_cast<int>(index));
    // Called directly, so that the member gets the option whether or not the dropdown reports a
    // change.
    OnOptionChosen(static_cast<int>(index));
  }
  dropdown->Owner().SetActive(isChoice);
  inputField->Owner().SetActive(!isChoice);
}

// The named operation must take no parameters. It's invoked on the row's instance, or on a null
// owner when the row has none. A result that isn't a list of strings counts as no options.
std::vector<std::string> StringSerialization::AskForOptions() const {
  const std::string& name = Cell().Attribute().GetDropdownValues;
  const engine::TypeInfo& type = Cell().representation->type;
  void* owner = Cell().instance ? type.From(Cell().instance.Get()) : nullptr;
  const engine::OperationInfo* method = GetSpecificMethod(type, name, owner);
  if (method == nullptr || !method->parameters.empty()) {
    engine::LogWarning(type.FullName() + " has no operation " + name + " that could tell options.");
    return {};
  }
  return ValueAs<std::vector<std::string>>(method->Invoke(owner, {})).value_or(std::vector<std::string>());
}

void StringSerialization::OnInputChanged(std::string text) {
  // The check for an interactable field keeps the end of an edit in a read-only field from
  // reaching the member.
  if (!IsDisplaying() && inputField->IsInteractable()) ChangeValue(engine::Value::Of(std::move(text)));
}
// Doesn't ask IsDisplaying, since DisplayValue touches the text field only and never moves this
// dropdown.
void StringSerialization::OnOptionChosen(int index) {
  if (index >= 0) ChangeValue(engine::Value::Of(_dropdownValues[static_cast<size_t>(index)]));
}
void StringSerialization::DisplayValue(const engine::Value& value) { ShowText(*inputField, TextOf(value)); }
void StringSerialization::SetReadOnly(bool readOnly) { SetFieldReadOnly(inputField, readOnly); }

void UnknownSerialization::Describe(engine::TypeBuilder& type) {
  type.Class<UnknownSerialization>("Zelkor.InGame.Editor.UnknownSerialization").Base<StringSerialization>();
}
// Disregards the argument. With the field never interactable, the inherited OnInputChanged drops
// its edits, so a text can't replace a value of some other type.
void UnknownSerialization::SetReadOnly(bool) { inputField->SetInteractable(false); }

// --- vectors ---

template <class Vector>
constexpr bool kHasDepth = requires(Vector vector) { vector.z; };
template <class Vector>
constexpr const char* kVectorName = kHasDepth<Vector> ? "Vector3" : "Vector2";

template <class Vector>
void VectorSerialization<Vector>::Describe(engine::TypeBuilder& type) {
  auto described =
      type.Class<VectorSerialization>(std::string("Zelkor.InGame.Editor.") + kVectorName<Vector> + "Serialization");
  described.template Base<TypeSerialization>()
      .Field("inputFieldX", &VectorSerialization::inputFieldX)
      .Field("inputFieldY", &VectorSerialization::inputFieldY);
  // A vector without z leaves inputFieldZ unset, and ForEachField skips it by the same condition.
  if constexpr (kHasDepth<Vector>) described.Field("inputFieldZ", &VectorSerialization::inputFieldZ);
}

// Pairs each field with a pointer to its component, so that waking, displaying and read-only state
// treat the same set of fields. The z line has to be compiled conditionally, as &Vector::z doesn't
// exist for a vector without it.
template <class Vector>
template <class F>
void VectorSerialization<Vector>::ForEachField(const F& function) {
  function(inputFieldX, &Vector::x);
  function(inputFieldY, &Vector::y);
  if constexpr (kHasDepth<Vector>) function(inputFieldZ, &Vector::z);
}

template <class Vector>
void VectorSerialization<Vector>::OnWake() {
  ForEachField([this](const auto& field, float Vector::* component) {
    field->onEndEdit.Add(this, [this, component](const std::string& text) { OnInputChanged(component, text); });
  });
}

// The others are those that the member has now, whatever the fields show.
template <class Vector>
void VectorSerialization<Vector>::OnInputChanged(float Vector::* component, const std::string& text) {
  // Takes the whole vector from the member and replaces one component: with (1, 2, 3) there and
  // "5" entered for y, (1, 5, 3) is written. A text that doesn't parse as a number changes
  // nothing.
  const engine::Value present = Cell().Value();
  const Vector* vector = present.As<Vector>();
  const auto number = ParseExactly<float>(text);
  if (vector == nullptr || !number) return;
  Vector changed = *vector;
  changed.*component = *number;
  ChangeValue(engine::Value::Of(changed));
}

template <class Vector>
void VectorSerialization<Vector>::DisplayValue(const engine::Value& value) {
  const Vector* vector = Cast<Vector>(value, kVectorName<Vector>);
  if (vector == nullptr) return;
  // Each field checks its own focus, so y and z still refresh while x is being edited.
  ForEachField([vector](const auto& field, float Vector::* component) {
    ShowText(*field, engine::NumberText(vector->*component));
  });
}

template <class Vector>
void VectorSerialization<Vector>::SetReadOnly(bool readOnly) {
  ForEachField([&](const auto& field, float Vector::*) { SetFieldReadOnly(field, readOnly); });
}

// The template's bodies stand in this source file, so other files can link only the instantiations
// listed here; another vector type needs its own line.
template class VectorSerialization<engine::Vector2>;
template class VectorSerialization<engine::Vector3>;

}  // namespace vantor

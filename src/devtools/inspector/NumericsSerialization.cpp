/*
 * Edits a numeric cell through a text field, a slider and plus and minus buttons. Setup reads the
 * cell's type and attribute first, since parsing, clamping and display rely on what it stores.
 * Text and slider edits meet in OnInputChanged, button steps in ChangeShifter; both go through
 * GetValue and end in SetValue, which changes the value and displays it again.
 */
#include "devtools/inspector/NumericsSerialization.h"

#include "devtools/inspector/NumberType.h"
#include "engine/base/LogConsole.h"
#include "engine/base/NumberText.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/types/Describe.h"

namespace vantor {

void NumericsSerializationVars::Describe(engine::TypeBuilder& type) {
  type.Class<NumericsSerializationVars>()
      .Field("inputField", &NumericsSerializationVars::inputField)
      .Field("slider", &NumericsSerializationVars::slider)
      .Field("sliderContent", &NumericsSerializationVars::sliderContent)
      .Field("shifterContent", &NumericsSerializationVars::shifterContent)
      .Field("shifterPlusButton", &NumericsSerializationVars::shifterPlusButton)
      .Field("shifterMinusButton", &NumericsSerializationVars::shifterMinusButton);
}

void NumericsSerialization::Describe(engine::TypeBuilder& type) {
  type.Class<NumericsSerialization>("Zelkor.InGame.Editor.NumericsSerialization")
      .Base<TypeSerialization>()
      .Field("vars", &NumericsSerialization::vars);
}

void NumericsSerialization::OnWake() {
  // The field reports when editing ends, so half-typed text isn't parsed at each key.
  vars.inputField->onEndEdit.Add(this, &NumericsSerialization::OnInputChanged);
  vars.slider->onValueChanged.Add(this, &NumericsSerialization::OnSliderInputChanged);
  vars.shifterPlusButton->onClick.Add(this, &NumericsSerialization::IncreaseShifter);
  vars.shifterMinusButton->onClick.Add(this, &NumericsSerialization::DecreaseShifter);
}

void NumericsSerialization::Setup() {
  _type = &Cell().ValueType();
  _numbers = &NumberType::Of(*_type);
  const ParentEditableExposeAttribute& attribute = Cell().Attribute();
  vars.useSlider = attribute.Slider;
  // A slider needs both ends. Without one, a limit counts only if the attribute sets it inside
  // float's own range.
  vars.useMin = vars.useSlider || attribute.Min > std::numeric_limits<float>::lowest();
  vars.useMax = vars.useSlider || attribute.Max < std::numeric_limits<float>::max();
  // The attribute's range is cut to what the type can hold: a Max of 1000 on a uint8_t becomes
  // 255.
  vars.min = std::max(attribute.Min, _numbers->lowest);
  vars.max = std::min(attribute.Max, _numbers->highest);
  for (const auto& part : vars.sliderContent) part->SetActive(vars.useSlider);
  if (vars.useSlider) {
    // A new range can move the slider's position, which must not be taken for an edit by the user.
    Quietly([this] {
      vars.slider->SetTakesWholeNumbers(_numbers->wholeNumbers);
      vars.slider->SetRange(vars.min, vars.max);
    });
  }
  for (const auto& part : vars.shifterContent) part->SetActive(attribute.Shifter);
  // Favourites are there to be read while the game runs: the whole number, and where the slider stands.
  if (Cell().isInFavoriteView && (vars.useSlider || attribute.Shifter)) {
    vars.slider->Handle()->SetLocalScale({0.15f, 0.75f, 1});
    engine::Label& number = *vars.inputField->TextLabel();
    engine::TextStyle style = number.Style();
    // With the present size as the maximum, fitting can shrink a long number but never enlarge a
    // short one.
    style.bestFit = true;
    style.maximumSize = style.size;
    number.SetStyle(style);
  }
  if (!attribute.Shifter) return;
  const engine::Value none(*_type, _type->New());
  const std::string step = engine::NumberText(attribute.ShifterValue);
  shifterTValue = GetValue(step).value_or(none);
  shifterTNegativeValue = GetValue("-" + step).value_or(none);
}

void NumericsSerialization::SetReadOnly(bool readOnly) {
  SetFieldReadOnly(vars.inputField, readOnly);
  SetControlReadOnly(vars.slider, vars.slider->Handle()->Get<engine::Graphic>(), readOnly);
  for (const auto& button : {vars.shifterPlusButton, vars.shifterMinusButton}) {
    SetControlReadOnly(button, button->GetInChildren<engine::Label>(true), readOnly);
  }
}

void NumericsSerialization::DisplayValue(const engine::Value& value) {
  // A value of another type is reported and leaves the controls as they were; ToFloat below relies
  // on the exact type.
  if (value.Type() != _type) return TellWrongType(value, _type->Name());
  ShowText(*vars.inputField, TextOf(value));
  if (vars.useSlider) vars.slider->SetValue(_numbers->ToFloat(value));
}

// --- edits ---

void NumericsSerialization::OnInputChanged(std::string text) {
  // An emptied field counts as 0, which is still clamped: with a minimum of 5 it becomes 5.
  if (text.empty()) text = "0";
  // Somebody has stopped in the middle of a number.
  if (text == "-" || text.ends_with('.')) return;
  // Text that can't be parsed is logged by GetValue and changes nothing.
  if (const auto value = GetValue(text)) SetValue(*value);
}

void NumericsSerialization::OnSliderInputChanged(float position) {
  // DisplayValue moves the slider too, and without this check that would come back as a new edit.
  // Going through text gives a slider position the same parsing and clamping as typed input.
  if (!IsDisplaying()) OnInputChanged(engine::NumberText(position));
}

// Starts from the number in the field. With 9 there, a step of 2 and a maximum of 10, the sum 11
// is clamped to 10.
void NumericsSerialization::ChangeShifter(const engine::Value& step) {
  if (const auto value = GetValue(vars.inputField->Text())) SetValue(ClampValue(_numbers->Sum(*value, step)));
}

// Displaying after the change replaces what was typed with the clamped number.
void NumericsSerialization::SetValue(const engine::Value& value) {
  ChangeValue(value);
  Display(value);
}

std::optional<engine::Value> NumericsSerialization::GetValue(const std::string& text) const {
  if (const auto value = _numbers->TryParse(text)) return ClampValue(*value);
  engine::LogError("Couldn't parse '" + text + "' to " + _type->Name());
  return {};
}

// Limits are floats, so one that applies goes through text to become a value of the cell's type.
// For an int with a maximum of 10, 25 comes back as the int 10; a value within the limits is
// returned untouched.
engine::Value NumericsSerialization::ClampValue(engine::Value value) const {
  const float number = _numbers->ToFloat(value);
  if (vars.useMin && number < vars.min) return _numbers->Parse(engine::NumberText(vars.min));
  if (vars.useMax && number > vars.max) return _numbers->Parse(engine::NumberText(vars.max));
  return value;
}

}  // namespace vantor

#pragma once

#include "devtools/inspector/TypeSerialization.h"

namespace engine {
class Slider;
}

namespace vantor {

class NumberType;

struct NumericsSerializationVars {
  static void Describe(engine::TypeBuilder& type);

  engine::Ref<engine::TextField> inputField;
  engine::Ref<engine::Slider> slider;
  std::vector<engine::Ref<engine::SceneObject>> sliderContent;   // seen with the slider only
  std::vector<engine::Ref<engine::SceneObject>> shifterContent;  // seen with the step buttons only
  engine::Ref<engine::Button> shifterPlusButton, shifterMinusButton;

  bool useMin = false, useMax = false, useSlider = false;
  float min = 0, max = 0;
};

// A number of any type, with a slider and step buttons where its member asks for them.
class NumericsSerialization : public TypeSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Setup() override;
  void SetReadOnly(bool readOnly) override;

 protected:
  void DisplayValue(const engine::Value& value) override;

 private:
  void OnInputChanged(std::string text);
  void OnSliderInputChanged(float position);
  void IncreaseShifter() { ChangeShifter(shifterTValue); }
  void DecreaseShifter() { ChangeShifter(shifterTNegativeValue); }
  void ChangeShifter(const engine::Value& step);

  void SetValue(const engine::Value& value);
  // Within the range; none, after a word to the log, for a text that is no such number.
  std::optional<engine::Value> GetValue(const std::string& text) const;
  engine::Value ClampValue(engine::Value value) const;

  NumericsSerializationVars vars;
  const engine::ValueType* _type = nullptr;
  const NumberType* _numbers = nullptr;  // of that type
  engine::Value shifterTValue, shifterTNegativeValue;
};

}  // namespace vantor

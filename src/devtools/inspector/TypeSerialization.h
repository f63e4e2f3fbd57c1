#pragma once

#include "devtools/inspector/InGameEditorCell.h"

namespace engine {
class Control;
class Dropdown;
class TextField;
class Toggle;
}  // namespace engine

namespace vantor {

// What shows the value of a row and lets developers change it. There is one class for each kind of values; the settings
// of the editor tell its template.
class TypeSerialization : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The row that it belongs to, at once after it was made.
  void Bind(InGameEditorCell& cell);
  virtual void Setup() {}
  virtual void SetReadOnly(bool readOnly) = 0;
  void Display(const engine::Value& value);

  // Shows the value anew as often as the member asks for it, while it can be seen.
  void StartUpdates();
  void OnEnable() override;

 protected:
  virtual void DisplayValue(const engine::Value& value) = 0;
  // From the controls, after an edit.
  void ChangeValue(engine::Value value);
  // What controls tell while the function changes them isn't taken for an edit.
  template <class F>
  void Quietly(const F& change) {
    const bool outer = std::exchange(_isDisplaying, true);
    change();
    _isDisplaying = outer;
  }
  bool IsDisplaying() const noexcept { return _isDisplaying; }
  InGameEditorCell& Cell() const { return *_cell; }

  // None, after a word to the log, when it is of another type.
  template <class T>
  static const T* Cast(const engine::Value& value, const char* typeName) {
    const T* typed = value.As<T>();
    if (typed == nullptr) TellWrongType(value, typeName);
    return typed;
  }
  static void TellWrongType(const engine::Value& value, const std::string& typeName);
  // Read-only controls are dim and don't react.
  void SetControlReadOnly(const engine::Ref<engine::Control>& control, const engine::Ref<engine::Graphic>& face,
                          bool readOnly) const;
  void SetFieldReadOnly(const engine::Ref<engine::TextField>& field, bool readOnly) const;
  // Not while somebody is writing there.
  static void ShowText(engine::TextField& field, const std::string& text);

 private:
  engine::Task<> AutoUpdateFrames(int frames);
  engine::Task<> AutoUpdateRealTime(float delay);

  engine::Color readOnlyBgColor{63 / 255.f, 61 / 255.f, 63 / 255.f, 1};
  engine::Color readOnlyTextcolor{106 / 255.f, 106 / 255.f, 106 / 255.f, 1};
  engine::Ref<InGameEditorCell> _cell;
  bool _isDisplaying = false;
};

class BoolSerialization : public TypeSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void SetReadOnly(bool readOnly) override;

 protected:
  void DisplayValue(const engine::Value& value) override;

 private:
  void OnInputChanged(bool on);
  engine::Ref<engine::Toggle> toggle;
};

class EnumSerialization : public TypeSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void SetReadOnly(bool readOnly) override;

 protected:
  void DisplayValue(const engine::Value& value) override;

 private:
  void OnInputChanged(int index);
  engine::Ref<engine::Dropdown> dropdown;
  const engine::ValueType* type = nullptr;  // from the first display on
  std::vector<std::string> names;           // by their values
};

// A text, or one of several when the member names an operation that tells them.
class StringSerialization : public TypeSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Setup() override;
  void SetReadOnly(bool readOnly) override;

 protected:
  void DisplayValue(const engine::Value& value) override;
  engine::Ref<engine::TextField> inputField;

 private:
  void OnInputChanged(std::string text);
  void OnOptionChosen(int index);
  std::vector<std::string> AskForOptions() const;

  engine::Ref<engine::Dropdown> dropdown;
  std::vector<std::string> _dropdownValues;
};

// Shows what has no widget of its own, and never changes it.
class UnknownSerialization : public StringSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void SetReadOnly(bool readOnly) override;
};

template <class Vector>
class VectorSerialization : public TypeSerialization {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void SetReadOnly(bool readOnly) override;

 protected:
  void DisplayValue(const engine::Value& value) override;

 private:
  void OnInputChanged(float Vector::* component, const std::string& text);
  // Calls the function with each field and its component.
  template <class F>
  void ForEachField(const F& function);
  engine::Ref<engine::TextField> inputFieldX, inputFieldY, inputFieldZ;
};
using Vector2Serialization = VectorSerialization<engine::Vector2>;
using Vector3Serialization = VectorSerialization<engine::Vector3>;

}  // namespace vantor

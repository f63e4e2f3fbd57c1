#pragma once

#include "engine/motion/MotionValue.h"
#include "engine/types/Object.h"
#include "engine/types/Type.h"

namespace engine {

class SceneObject;

// A property of an object by the name that its class describes, when its value is made of numbers: "position", "color",
// "enabled". Where a class describes a property with a setter beside the field of the same name, the setter is called;
// a field alone is written like one that is read from data, and the class's AfterRead hooks hear of it.
class AnimatedProperty {
 public:
  AnimatedProperty() = default;
  AnimatedProperty(Object& object, std::string_view name);
  // Of a scene object or the first of its components that has one.
  static AnimatedProperty Find(SceneObject& object, std::string_view name);

  // False when the object has no such property, or is gone.
  explicit operator bool() const noexcept { return _count > 0 && _object; }
  MotionKind Kind() const noexcept { return _kind; }
  int Count() const noexcept { return _count; }  // of numbers

  MotionValue Read() const;
  // Nothing happens when it has the value.
  void Write(const MotionValue& value);

 private:
  struct Form;
  static const Form* FormOf(const ValueType& type);

  Ref<Object> _object;
  MotionKind _kind = MotionKind::Floats;
  int _count = 0;
  void* _owner = nullptr;                 // the object as the class that has the property
  const MotionAccess* _access = nullptr;  // of the engine's own classes
  const PropertyInfo* _property = nullptr;
  Value _passed;  // to its setter
  void* _field = nullptr;
  const Form* _form = nullptr;  // of the property's or field's value
};

}  // namespace engine

/*
 * Finds a named value of an object once, then reads and writes it as plain numbers. The
 * constructor tries three ways in turn: the short table of engine accessors, a described property
 * with a setter, and a bare field. It keeps the pointers that Read and Write follow later without
 * another search. For the last two ways a Form converts between the value's own type and
 * MotionValue.
 */
#include "engine/motion/AnimatedProperty.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/ValueTypes.h"

namespace engine {

namespace {

template <class T>
constexpr int CountOf() {
  // Three floats take 12 bytes and count as 3; anything else, such as a bool or a double, is one
  // number.
  return MadeOfFloats<T> ? static_cast<int>(sizeof(T)) / 4 : 1;
}

// Objects are moved, turned and switched more than anything else; rectangles follow only the setters.
struct Known {
  const TypeInfo& type;
  std::string_view name;
  const MotionAccess& access;
  int count;
};
template <class Owner, auto Get, auto Set>
Known Of(std::string_view name) {
  using Access = MotionAccessFor<Get, Set, Owner>;
  return {TypeInfoOf<Owner>(), name, Access::kAccess, CountOf<typename Access::Type>()};
}

const Known* FindKnown(const TypeInfo& type, std::string_view name) {
  static const Known all[] = {
      Of<Transform, &Transform::LocalPosition, &Transform::SetLocalPosition>("position"),
      Of<Transform, &Transform::LocalRotation, &Transform::SetLocalRotation>("rotation"),
      Of<Transform, &Transform::LocalScale, &Transform::SetLocalScale>("scale"),
      Of<Component, &Component::IsEnabled, &Component::SetEnabled>("enabled"),
  };
  for (const Known& known : all) {
    if (known.name == name && type.Is(known.type)) return &known;
  }
  return nullptr;
}

}  // namespace

// How a value lies in memory.
struct AnimatedProperty::Form {
  const ValueType* type;
  MotionKind kind;
  int count;
  MotionValue (*read)(const void* value);
  void (*write)(void* value, const MotionValue& from);

  template <Movable T>
  static Form Of() {
    return {&TypeOf<T>(), MotionKindOf<T>(), CountOf<T>(),
            [](const void* value) { return ToMotion(*static_cast<const T*>(value)); },
            [](void* value, const MotionValue& from) { *static_cast<T*>(value) = FromMotion<T>(from); }};
  }
};

const AnimatedProperty::Form* AnimatedProperty::FormOf(const ValueType& type) {
  static const Form all[] = {Form::Of<float>(),   Form::Of<Vector2>(), Form::Of<Vector3>(),    Form::Of<Vector4>(),
                             Form::Of<Color>(),   Form::Of<Rect>(),    Form::Of<Quaternion>(), Form::Of<bool>(),
                             Form::Of<int>(),     Form::Of<double>(),  Form::Of<unsigned>(),   Form::Of<int64_t>(),
                             Form::Of<uint8_t>(), Form::Of<uint64_t>()};
  for (const Form& form : all) {
    // Types are compared by address, so this counts on TypeOf giving the same object for a type
    // each time.
    if (form.type == &type) return &form;
  }
  return nullptr;
}

AnimatedProperty::AnimatedProperty(Object& object, std::string_view name) : _object(&object) {
  const TypeInfo& type = object.Type();
  if (const Known* known = FindKnown(type, name)) {
    _access = &known->access;
    _owner = known->type.From(&object);
    _kind = known->access.kind;
    _count = known->count;
    return;
  }
  void* owner = type.From(&object);
  if (const PropertyInfo* property = type.FindProperty(name, owner); property != nullptr && property->set) {
    _property = property;
    _form = FormOf(*property->type);
    _passed = Value(*property->type, property->type->New());
  } else {
    // The search for a property was given `owner` and may have moved it, so the search for a field
    // starts from the object again.
    owner = type.From(&object);
    if (const FieldInfo* field = type.FindField(name, owner); field != nullptr && !field->IsStatic()) {
      _field = field->In(owner);
      _form = FormOf(*field->type);
      // Write passes `_owner` to the AfterRead of the object's whole type, so it must not stay at
      // the part that holds the field.
      owner = type.From(&object);
    }
  }
  _owner = owner;
  // Without a form the count stays 0, which makes the result test false.
  if (_form == nullptr) return;
  _kind = _form->kind;
  _count = _form->count;
}

AnimatedProperty AnimatedProperty::Find(SceneObject& object, std::string_view name) {
  AnimatedProperty found(object, name);
  for (size_t i = 0; i < object.Components().size() && !found; ++i) found = {*object.Components()[i], name};
  return found;
}

// Needs a property that was found: otherwise `_form` may be null.
MotionValue AnimatedProperty::Read() const {
  if (_access != nullptr) return _access->read(_owner);
  return _form->read(_property != nullptr ? _property->get(_owner).Data() : _field);
}

void AnimatedProperty::Write(const MotionValue& value) {
  if (_access != nullptr) return _access->write(_owner, value);
  if (_property != nullptr) {
    _form->write(_passed.Data(), value);
    return _property->set(_owner, _passed);
  }
  // Compares what the field held before and after, not the value passed in, since the field's type
  // may not hold that exactly. The hooks run when the stored numbers changed.
  const MotionValue before = _form->read(_field);
  _form->write(_field, value);
  const MotionValue after = _form->read(_field);
  if (std::memcmp(&before, &after, sizeof after) != 0) _object->Type().AfterRead(_owner);
}

}  // namespace engine

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/types/Object.h"
#include "engine/types/Type.h"

namespace vantor {

// A member of an object and the value that it had.
struct ClassFieldsData {
  std::string name;
  engine::Value value;

  // The default, after a word to the log, when the value is of another type.
  template <class T>
  T GetValue() const {
    const T* typed = value.As<T>();
    if (typed == nullptr) LogWrongType(engine::TypeOf<T>());
    return typed != nullptr ? *typed : T();
  }
  std::string ToString() const;  // "float hp = 5"

 private:
  void LogWrongType(const engine::ValueType& requested) const;
};

// Members of objects by name, as their classes describe them.
// The member of the class or the nearest base that has one; `owner`, a pointer to an object of the class, becomes one
// to the object as the class that has the member. That's what reading, writing and calling it need.
inline const engine::OperationInfo* GetSpecificMethod(const engine::TypeInfo& type, std::string_view name,
                                                      void*& owner) {
  return type.FindOperation(name, owner);
}
const engine::OperationInfo* GetSpecificMethod(engine::Object& obj, std::string_view name, void*& owner);
const engine::FieldInfo* GetSpecificField(engine::Object& obj, std::string_view name, void*& owner);
const engine::PropertyInfo* GetSpecificProperty(engine::Object& obj, std::string_view name, void*& owner);

// The value as one of another type, by its text: 7 and "7" go into every number, and an empty value stands for the
// default. What doesn't fit throws FormatError.
engine::Value ConvertTo(const engine::ValueType& type, const engine::Value& value);

// A member of an object, given as the class that has the member. Writing converts.
engine::Value ReadMember(const engine::FieldInfo& field, void* owner);
engine::Value ReadMember(const engine::PropertyInfo& property, void* owner);
void WriteMember(const engine::FieldInfo& field, void* owner, const engine::Value& value);
void WriteMember(const engine::PropertyInfo& property, void* owner, const engine::Value& value);

// Empty when there is no such member.
engine::Value ReadField(engine::Object& obj, std::string_view name);
engine::Value ReadProperty(engine::Object& obj, std::string_view name);
// False when there is no such member, or it can only be read. A value of another type is converted.
bool WriteField(engine::Object& obj, std::string_view name, const engine::Value& value);
bool WriteProperty(engine::Object& obj, std::string_view name, const engine::Value& value);

[[noreturn]] void ThrowWrongType(const engine::Value& value, const engine::ValueType& requested);

// None for an empty value; one of another type throws InvalidCastError.
template <class T>
std::optional<T> ValueAs(const engine::Value& value) {
  if (value.IsEmpty()) return std::nullopt;
  if (const T* typed = value.As<T>()) return *typed;
  ThrowWrongType(value, engine::TypeOf<T>());
}
template <class T>
std::optional<T> GetFieldValue(engine::Object& obj, std::string_view name) {
  return ValueAs<T>(ReadField(obj, name));
}
template <class T>
std::optional<T> GetPropertyValue(engine::Object& obj, std::string_view name) {
  return ValueAs<T>(ReadProperty(obj, name));
}
template <class T>
bool SetFieldValue(engine::Object& obj, std::string_view name, T value) {
  return WriteField(obj, name, engine::Value::Of<T>(std::move(value)));
}
template <class T>
bool SetPropertyValue(engine::Object& obj, std::string_view name, T value) {
  return WriteProperty(obj, name, engine::Value::Of<T>(std::move(value)));
}

// Those of the object's class first, then those of its bases. An absent object has none.
std::vector<ClassFieldsData> GetAllFields(const engine::Ref<engine::Object>& obj,
                                          const std::vector<std::string>& fieldsToIgnore = {});
std::vector<ClassFieldsData> GetAllProperties(const engine::Ref<engine::Object>& obj,
                                              const std::vector<std::string>& propertiesToIgnore = {});
std::vector<const engine::OperationInfo*> GetAllMethods(const engine::Ref<engine::Object>& obj,
                                                        const std::vector<std::string>& methodsToIgnore = {});

// By full name; none when no class has it.
inline const engine::TypeInfo* GetTypeFromString(std::string_view typeName) {
  return engine::TypeRegistry::Current().Find(typeName);
}
bool IsList(const engine::ValueType& type);
inline bool IsEngineObject(const engine::TypeInfo& type) { return type.Is(engine::TypeInfoOf<engine::Object>()); }

}  // namespace vantor

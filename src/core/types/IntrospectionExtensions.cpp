/*
 * Reads, writes and lists the members of an object by name, working from the type descriptions of
 * the engine. A lookup gives the description of a member and an owner pointer, and both must go
 * together into ReadMember or WriteMember, because the description only fits the object seen as
 * the class that has the member. Values going in pass through ConvertTo, while values coming out
 * keep the member's own type and leave any check to the caller. Listing climbs from the class to
 * its bases and hands each member on with the owner for that level.
 */
#include "core/types/IntrospectionExtensions.h"

#include <algorithm>

#include "core/types/TypeReflection.h"
#include "engine/base/LogConsole.h"
#include "engine/types/ValueTypes.h"

using namespace engine;

namespace vantor {

std::string ClassFieldsData::ToString() const {
  // Handled first, as the next line dereferences the type of the value.
  if (value.IsEmpty()) return name + " = null";
  return GetSimpleName(*value.Type()) + " " + name + " = " + value.ToText();
}

// GetValue also lands here for an empty value, whose type is then given as "null".
void ClassFieldsData::LogWrongType(const engine::ValueType& requested) const {
  const std::string type = value.IsEmpty() ? "null" : value.Type()->Name();
  engine::LogError("Data is of type \"" + type + "\" and the requested type is \"" + requested.Name() +
                   "\"... returning default(" + type + ")");
}

Value ConvertTo(const engine::ValueType& type, const Value& value) {
  // Types are compared by address, and a match skips the detour through text.
  if (value.Type() == &type) return value;
  // Writing an empty value therefore resets a member to the default of its type: a text becomes
  // "".
  if (value.IsEmpty()) return {type, type.New()};
  // Text is the common ground between types: an int64_t 7 becomes "7" and is parsed as an int. An
  // empty result means that the text didn't fit, as with "many" for a number.
  Value converted = Value::Parse(type, value.ToText());
  if (converted.IsEmpty()) throw engine::FormatError("'" + value.ToText() + "' is no " + type.Name() + ".");
  return converted;
}

// The copy goes into new storage, so a later write to the field doesn't change the Value returned
// here.
Value ReadMember(const engine::FieldInfo& field, void* owner) {
  auto data = field.type->New();
  field.type->Copy(data.get(), field.In(owner), engine::CopyContext());
  return {*field.type, std::move(data)};
}
Value ReadMember(const engine::PropertyInfo& property, void* owner) { return property.get(owner); }
// The conversion throws before Copy starts, so a value that doesn't fit leaves the field as it
// was. The converted Value lives until the end of the statement, which keeps Data() valid while it
// is copied.
void WriteMember(const engine::FieldInfo& field, void* owner, const Value& value) {
  field.type->Copy(field.In(owner), ConvertTo(*field.type, value).Data(), engine::CopyContext());
}
// The property must have a setter, since it is called without a test; WriteProperty checks that
// first.
void WriteMember(const engine::PropertyInfo& property, void* owner, const Value& value) {
  property.set(owner, ConvertTo(*property.type, value));
}

namespace {

// Calls the function with the class of the object and each base, and the object as that class.
template <class F>
void ForEachLevel(const engine::TypeInfo& type, void* object, const F& function) {
  // The class goes before its bases, which gives the listings their order. Each step up needs
  // Upcast because a base can lie at another address within the object.
  function(type, object);
  for (const engine::TypeInfo* base : type.Bases()) ForEachLevel(*base, type.Upcast(object, *base), function);
}

// `members` points to a method of TypeInfo such as Fields, so one walk serves fields, properties
// and operations. Ignored names must match exactly and are dropped at every level.
template <class Members, class Add>
void ForEachMember(const engine::Ref<Object>& obj, Members members, const std::vector<std::string>& ignored,
                   const Add& add) {
  if (!obj) return;
  ForEachLevel(obj->Type(), obj->Type().From(obj.Get()), [&](const engine::TypeInfo& type, void* owner) {
    for (const auto& member : (type.*members)()) {
      if (std::ranges::find(ignored, member.name) == ignored.end()) add(member, owner);
    }
  });
}

}  // namespace

// `owner` has to start as the object seen as its own class, since the lookup takes it from there
// to the class that has the member.
const engine::OperationInfo* GetSpecificMethod(Object& obj, std::string_view name, void*& owner) {
  owner = obj.Type().From(&obj);
  return obj.Type().FindOperation(name, owner);
}
const engine::FieldInfo* GetSpecificField(Object& obj, std::string_view name, void*& owner) {
  owner = obj.Type().From(&obj);
  return obj.Type().FindField(name, owner);
}
const engine::PropertyInfo* GetSpecificProperty(Object& obj, std::string_view name, void*& owner) {
  owner = obj.Type().From(&obj);
  return obj.Type().FindProperty(name, owner);
}

Value ReadField(Object& obj, std::string_view name) {
  void* owner = nullptr;
  const engine::FieldInfo* field = GetSpecificField(obj, name, owner);
  // The empty Value for a missing field turns into nullopt in GetFieldValue.
  return field != nullptr ? ReadMember(*field, owner) : Value();
}
Value ReadProperty(Object& obj, std::string_view name) {
  void* owner = nullptr;
  const engine::PropertyInfo* property = GetSpecificProperty(obj, name, owner);
  return property != nullptr ? ReadMember(*property, owner) : Value();
}

bool WriteField(Object& obj, std::string_view name, const Value& value) {
  void* owner = nullptr;
  const engine::FieldInfo* field = GetSpecificField(obj, name, owner);
  if (field == nullptr) return false;
  WriteMember(*field, owner, value);
  return true;
}
bool WriteProperty(Object& obj, std::string_view name, const Value& value) {
  void* owner = nullptr;
  const engine::PropertyInfo* property = GetSpecificProperty(obj, name, owner);
  // A property without a setter is refused here, before WriteMember would call it. A value that
  // can't be converted still throws instead of returning false.
  if (property == nullptr || !property->set) return false;
  WriteMember(*property, owner, value);
  return true;
}

// The value mustn't be empty, as its type is dereferenced. ValueAs returns before this for empty
// ones.
void ThrowWrongType(const Value& value, const engine::ValueType& requested) {
  throw engine::InvalidCastError("The value is of type " + value.Type()->Name() + " and not " + requested.Name() + ".");
}

std::vector<ClassFieldsData> GetAllFields(const engine::Ref<Object>& obj,
                                          const std::vector<std::string>& fieldsToIgnore) {
  std::vector<ClassFieldsData> all;
  ForEachMember(obj, &engine::TypeInfo::Fields, fieldsToIgnore,
                [&](const auto& field, void* owner) { all.push_back({field.name, ReadMember(field, owner)}); });
  return all;
}
// Each value comes from running the getter. Ignored names are sorted out before that, so their
// getters don't run.
std::vector<ClassFieldsData> GetAllProperties(const engine::Ref<Object>& obj,
                                              const std::vector<std::string>& propertiesToIgnore) {
  std::vector<ClassFieldsData> all;
  ForEachMember(obj, &engine::TypeInfo::Properties, propertiesToIgnore, [&](const auto& property, void* owner) {
    all.push_back({property.name, ReadMember(property, owner)});
  });
  return all;
}
// The owner of each level is dropped here, so invoking one of these takes a pointer from
// elsewhere, for example from GetSpecificMethod.
std::vector<const engine::OperationInfo*> GetAllMethods(const engine::Ref<Object>& obj,
                                                        const std::vector<std::string>& methodsToIgnore) {
  std::vector<const engine::OperationInfo*> all;
  ForEachMember(obj, &engine::TypeInfo::Operations, methodsToIgnore,
                [&](const auto& method, void*) { all.push_back(&method); });
  return all;
}

bool IsList(const engine::ValueType& type) { return dynamic_cast<const engine::ListType*>(&type) != nullptr; }

}  // namespace vantor

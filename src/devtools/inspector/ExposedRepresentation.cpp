/*
 * Reads, writes and calls single members of described classes, and turns their values into text
 * and back. Fields and properties go through ReadMember and WriteMember, commands through Invoke,
 * and each asks OwnerIn for the object as the describing class sees it, or null for a static
 * member. The representations hold references to the type descriptions, which therefore must
 * outlive them.
 */
#include "devtools/inspector/ExposedRepresentation.h"

#include "core/types/IntrospectionExtensions.h"
#include "core/types/TypeReflection.h"
#include "core/values/ObjectExtension.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Error.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

std::string TextOf(const engine::Value& value) { return ToStringInvariantCulture(value).value_or(""); }

// The type decides the path: texts are taken whole, blanks included, while the others are trimmed
// first.
engine::Value ValueFrom(const engine::ValueType& type, std::string_view text) {
  if (&type == &engine::TypeOf<std::string>()) return engine::Value::Of(std::string(text));
  if (&type == &engine::TypeOf<bool>()) {
    const bool isTrue = EqualsIgnoringCase(Trimmed(text), "True");
    // Any other word, such as "yes", leaves this branch without a value and ends at the throw
    // below.
    if (isTrue || EqualsIgnoringCase(Trimmed(text), "False")) return engine::Value::Of(isTrue);
  } else if (engine::Value value = engine::Value::Parse(type, Trimmed(text)); !value.IsEmpty()) {
    return value;
  }
  throw engine::FormatError("'" + std::string(text) + "' is no " + type.Name() + ".");
}

// --- ParentExposedRepresentation ---

std::string ParentExposedRepresentation::GroupName() const {
  // A group told in the mark wins; otherwise members are grouped under the exposed class, even
  // when a base describes them.
  const std::string& told = exposeAttribute().GroupName;
  return told.empty() ? GetSimpleName(type) : told;
}

std::string ParentExposedRepresentation::GetCommandKey(engine::Object* instance) const {
  // Returns before Get, so a secret's value is not even read here.
  if (IsSecret()) return Name();
  const bool isCommand = editableExposeAttribute() == nullptr;
  std::vector<std::string> texts;
  for (const engine::Value& value : Get(instance)) {
    const std::string text = TextOf(value);
    // An empty argument is quoted to keep its place between the commas, as in Vent("",0,False). An
    // empty field value stays bare and gives Name().
    texts.push_back(isCommand && text.empty() ? "\"\"" : text);  // where it is to be written
  }
  return Name() + "(" + Joined(texts, ",") + ")";
}

// --- fields and properties ---

ExposedFieldRepresentation::ExposedFieldRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner,
                                                       const engine::FieldInfo& member)
    : ExposedValueRepresentation(exposed, owner, member.IsStatic(), {member.options, "ExposeField"}), field(member) {}

void ExposedFieldRepresentation::Set(engine::Object* instance, const Values& parameters) const {
  // Only the first parameter counts, and at() throws when the list is empty.
  WriteMember(field, OwnerIn(instance), parameters.at(0));
}
ParentExposedRepresentation::Values ExposedFieldRepresentation::Get(engine::Object* instance) const {
  return {ReadMember(field, OwnerIn(instance))};
}

ExposedPropertyRepresentation::ExposedPropertyRepresentation(const engine::TypeInfo& exposed,
                                                             const engine::TypeInfo& owner,
                                                             const engine::PropertyInfo& member)
    : ExposedValueRepresentation(exposed, owner, member.isStatic, {member.options, "ExposeProperty"}),
      property(member) {}

void ExposedPropertyRepresentation::Set(engine::Object* instance, const Values& parameters) const {
  // Checked before the write, because a property described without a setter has nothing to call.
  if (!CanWrite()) throw engine::InvalidOperationError(Name() + " can only be read.");
  WriteMember(property, OwnerIn(instance), parameters.at(0));
}
ParentExposedRepresentation::Values ExposedPropertyRepresentation::Get(engine::Object* instance) const {
  return {ReadMember(property, OwnerIn(instance))};
}

// --- commands ---

ExposedMethodRepresentation::ExposedMethodRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner,
                                                         const engine::OperationInfo& member,
                                                         const engine::Options& marked)
    : ParentExposedRepresentation(exposed, owner, member.isStatic), method(member), _attribute(marked, "ExposeMethod") {
  // One starting value per parameter, in the order of the description. Get hands out this list
  // whatever the object is, so reading a command doesn't run it.
  for (const engine::ParameterInfo& parameter : method.parameters) {
    _parameters.emplace_back(*parameter.type, parameter.type->New());
  }
}

void ExposedMethodRepresentation::Set(engine::Object* instance, const Values& parameters) const {
  // The parameters are passed on as they come, so their order must be that of the description.
  method.Invoke(OwnerIn(instance), parameters);
}

}  // namespace vantor

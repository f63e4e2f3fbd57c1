/*
 * Ties a parameter's name to its index through the shared mapper, and stores it in JSON by name
 * alone, since the index only holds for the running program. Reading and writing go through
 * StoredParameter.
 */
#include "configuration/types/EntityParameter.h"

#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

// Gives the JSON its shape: "_name" is written, and the older "Name" is still read.
struct StoredParameter {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<StoredParameter>().Field("_name", &StoredParameter::_name).OldName("Name");
  }
  std::string _name;
};

}  // namespace

EntityParameter::EntityParameter(std::string_view name, bool permanent) : _permanent(permanent) {
  // An empty name never reaches the mapper and leaves the index at -1.
  if (name.empty()) return;
  _index = EntityParameterMapper::NameToIndex(name);
  _name = &EntityParameterMapper::IndexToName(_index);
}

std::string EntityParameter::ToString() const { return engine::Format("{0}:({1})", Name(), Index()); }

}  // namespace vantor

namespace engine {

using vantor::EntityParameter;
using vantor::StoredParameter;

std::string ValueTypeFor<EntityParameter>::Name() const { return "parameter"; }

// Starts from the present name and changes the value only after a successful read. The result is
// built from the name alone, so it isn't permanent even if the old value was.
bool ValueTypeFor<EntityParameter>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  StoredParameter stored{static_cast<const EntityParameter*>(value)->Name()};
  if (!TypeOf<StoredParameter>().Read(&stored, from, context)) return false;
  *static_cast<EntityParameter*>(value) = EntityParameter(stored._name);
  return true;
}

void ValueTypeFor<EntityParameter>::Write(const void* value, JsonWriter& to) const {
  const StoredParameter stored{static_cast<const EntityParameter*>(value)->Name()};
  TypeOf<StoredParameter>().Write(&stored, to);
}

}  // namespace engine

/*
 * Keeps a parameter by name, as data has it, next to its starting value, and looks the parameter
 * up when it is first needed.
 */
#pragma once

#include "configuration/types/EntityParameter.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A parameter with the value that it starts from.
struct EntityParameterBaseValue {
  static void Describe(engine::TypeBuilder& type);

  EntityParameterBaseValue() = default;
  EntityParameterBaseValue(std::string parameter, float value) : Parameter(std::move(parameter)), Value(value) {}
  EntityParameterBaseValue(const EntityParameter& parameter, float value)
      : Parameter(parameter.Name()), Value(value), _resolved(parameter) {}

  const EntityParameter& Resolved() const {
    // Data may overwrite the name after a lookup, so the names are compared on each call. This
    // writes to a const object, so concurrent calls need a lock.
    if (_resolved.Name() != Parameter) _resolved = EntityParameter(Parameter);
    return _resolved;
  }

  std::string Parameter;
  float Value = 0;

 private:
  mutable EntityParameter _resolved;
};

}  // namespace vantor

/*
 * Sums up the numbers that gear gives and translates them for the entities of a run. Add collects
 * values by type in an array with one optional entry each, and the getters and ToEntityParameters
 * read from it. An entry that is absent differs from one that is 0: only the latter is passed on.
 */
#include "loadout/items/EquipmentParameters.h"

#include <cmath>
#include <limits>

#include "configuration/types/EntityParameters.h"
#include "engine/base/Format.h"

namespace vantor {

using engine::ArgumentOutOfRangeError;

const EntityParameter& ToEntityParameter(EquipmentParameterType type) {
  switch (type) {
    case EquipmentParameterType::Health:
      return EntityParameters::MAX_HEALTH;
    case EquipmentParameterType::Attack:
      return EntityParameters::ATTACK;
    case EquipmentParameterType::Power:
      throw ArgumentOutOfRangeError("type", "Power is not a valid entity parameter");
  }
  // Reached only by a number cast to the enum that is none of its values.
  throw ArgumentOutOfRangeError("type");
}

EquipmentParameterType ToEquipmentParameter(const EntityParameter& entityParameter) {
  if (entityParameter == EntityParameters::MAX_HEALTH) return EquipmentParameterType::Health;
  if (entityParameter == EntityParameters::ATTACK) return EquipmentParameterType::Attack;
  throw ArgumentOutOfRangeError("entityParameter", "Invalid entity parameter for equipment parameter type conversion");
}

// Floats that differ by mere rounding count as equal: for 1000 and 1000.0005 the tolerance is
// 0.001, so there is no delta. For two zeros the tiny second term keeps the tolerance above 0, so
// 0 >= tolerance is false. A drop counts as a delta too.
bool EquipmentParameter::HasDelta() const {
  const float tolerance =
      std::max(1e-6f * std::max(std::abs(value), std::abs(nextValue)), 8 * std::numeric_limits<float>::denorm_min());
  return std::abs(nextValue - value) >= tolerance;
}

std::string EquipmentParameter::HumanReadableValue() const { return engine::FormatNumber(value, "N0"); }
std::string EquipmentParameter::HumanReadableDeltaValue() const {
  return engine::FormatNumber(nextValue - value, "F0");
}

// Points into this object, so it mustn't outlive it, and later additions show through it.
const EquipmentParameter* EquipmentParameters::GetParameter(EquipmentParameterType type) const {
  const std::optional<EquipmentParameter>& parameter = _parameters[type];
  return parameter ? &*parameter : nullptr;
}

float EquipmentParameters::GetValue(EquipmentParameterType type) const {
  const EquipmentParameter* parameter = GetParameter(type);
  return parameter != nullptr ? parameter->value : 0;
}

std::vector<EntityParameterBaseValue> EquipmentParameters::ToEntityParameters() const {
  std::vector<EntityParameterBaseValue> values;
  for (const auto& parameter : _parameters) {
    // Power has to be skipped here, as ToEntityParameter throws for it.
    if (parameter && IsValidEntityParameter(parameter->type))
      values.emplace_back(ToEntityParameter(parameter->type), parameter->value);
  }
  return values;
}

void EquipmentParameters::Add(EquipmentParameterType type, float value, float nextValue) {
  std::optional<EquipmentParameter>& sum = _parameters[type];
  // A new entry must get its type here, since other methods read the type from the entry, not from
  // its place in the array. Adding 5 and 7, then 3 and 4, gives value 8 and nextValue 11.
  if (!sum) sum = {.type = type};
  sum->value += value;
  sum->nextValue += nextValue;
}

void EquipmentParameters::Add(const EquipmentParameters& other) {
  for (const auto& parameter : other._parameters) {
    if (parameter) Add(parameter->type, parameter->value, parameter->nextValue);
  }
}

void EquipmentParameters::Clear() {
  for (auto& parameter : _parameters) {
    if (parameter) parameter = {.type = parameter->type};
  }
}

}  // namespace vantor

#pragma once

#include <optional>

#include "configuration/types/EntityParameterBaseValue.h"
#include "core/values/EnumArray.h"

namespace vantor {

// The numbers that gear and the train road give.
ENGINE_ENUM(EquipmentParameterType, Power, Health, Attack);

// Power is only there to be seen: entities have no such parameter. What has no counterpart throws
// ArgumentOutOfRangeError.
constexpr bool IsValidEntityParameter(EquipmentParameterType type) { return type != EquipmentParameterType::Power; }
const EntityParameter& ToEntityParameter(EquipmentParameterType type);
EquipmentParameterType ToEquipmentParameter(const EntityParameter& entityParameter);

struct EquipmentParameter {
  bool HasDelta() const;  // the next level brings more
  // Without decimals.
  std::string HumanReadableValue() const;
  std::string HumanReadableDeltaValue() const;

  EquipmentParameterType type = EquipmentParameterType::Power;
  float value = 0;
  float nextValue = 0;  // one level higher
};

// At most one number of each type: those of an item, or the sums of several.
class EquipmentParameters {
 public:
  // None where nothing has given this type.
  const EquipmentParameter* GetParameter(EquipmentParameterType type) const;
  float GetValue(EquipmentParameterType type) const;  // 0 for none
  // For the run, which knows nothing of power.
  std::vector<EntityParameterBaseValue> ToEntityParameters() const;

  void Add(EquipmentParameterType type, float value, float nextValue = 0);
  void Add(const EquipmentParameters& other);
  // The types stay, as 0: what took its number from here is to lose it.
  void Clear();

 private:
  EnumArray<std::optional<EquipmentParameter>, EquipmentParameterType> _parameters;
};

}  // namespace vantor

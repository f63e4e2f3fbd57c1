#pragma once

#include "core/values/KeyToIndexMapper.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

// Names a number that entities have, such as their speed. Parameters of one name are the same one, and cheap to copy;
// their index is small and stays the same as long as the program runs. Data has them as {"_name": "MAX_SPEED"}.
class EntityParameter {
 public:
  EntityParameter() = default;
  explicit EntityParameter(std::string_view name, bool permanent = false);

  const std::string& Name() const noexcept {
    static const std::string none;
    return _name != nullptr ? *_name : none;
  }
  int Index() const noexcept { return _index; }  // -1 without a name
  bool IsValid() const noexcept { return _index >= 0; }
  bool Permanent() const noexcept { return _permanent; }
  std::string ToString() const;  // "MAX_SPEED:(6)"

  friend bool operator==(const EntityParameter& a, const EntityParameter& b) noexcept { return a._index == b._index; }

 private:
  const std::string* _name = nullptr;  // the mapper's, which lasts
  int _index = -1;
  bool _permanent = false;
};

using EntityParameterMapper = KeyToIndexMapper<EntityParameter>;

}  // namespace vantor

template <>
struct engine::ValueTypeFor<vantor::EntityParameter> : PlainType<vantor::EntityParameter> {
  std::string Name() const override;
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

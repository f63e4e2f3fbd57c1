#include "framework/storage/Duration.h"

#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

const Duration Duration::Day(1, TIME_UNIT::Days);

void Duration::Describe(engine::TypeBuilder& type) {
  type.Class<Duration>("Zelkor.DataCacheLocalNS.Duration")
      .Field("value", &Duration::value)
      .Field("unitAsLong", &Duration::unitAsLong);
}

Duration::Duration(int value, std::string_view unit) : Duration(value, TIME_UNIT::Days) {
  if (const auto* entry = engine::EnumOf<TIME_UNIT>().Find(unit, true)) {
    unitAsLong = entry->value;
  } else {
    engine::LogError(engine::Format("[Duration] Failed to parse {0} into a TIME_UNIT, defaulting to {1}", unit,
                                    engine::EnumText(TIME_UNIT::Days)));
  }
}

std::string Duration::ToString() const { return engine::Format("{0} {1}", value, engine::EnumText(Unit())); }

}  // namespace vantor

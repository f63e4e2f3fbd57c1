/*
 * Decides whether a newly fetched location record should replace the one in use, and writes a
 * record as text. A newer record with a country wins at once, as does one that meets a record
 * without a country. Otherwise the fields are compared one by one, and their votes are added up
 * with codes counting double. The field list given to Describe also drives ToString.
 */
#include "backend/online/GeoLocationData.h"

#include "engine/types/Describe.h"

namespace vantor {

namespace {

// The values are votes that IsOtherMoreComplete adds up, so their signs and sizes matter.
enum PROPERTY_STATUS { OLD = -1, SAME, NEW };

// An empty text counts as unknown too, since an answer may hold a field without a value.
bool IsKnown(const std::string& text) { return !text.empty() && text != GeoLocationData::UNKNOWN; }

int PropToKeep(const std::string& oldProp, const std::string& newProp) {
  if (oldProp == newProp) return SAME;
  // The old text wins only when it is known and the new one isn't: "FR" against "unknown" gives
  // OLD. Two known texts that differ give NEW.
  return IsKnown(oldProp) && !IsKnown(newProp) ? OLD : NEW;
}
int PropToKeep(int oldProp, int newProp) {
  if (oldProp == newProp) return SAME;
  // Negative numbers stand for unknown, as the default -1 does; 0 is a real value, so going from 1
  // to 0 gives NEW.
  return newProp < 0 ? OLD : NEW;
}

}  // namespace

void GeoLocationData::Describe(engine::TypeBuilder& type) {
  // A field left out here is also missing from ToString, which walks this list.
  type.Class<GeoLocationData>("Zelkor.GeoLocation.GeoLocationData")
      .Field("geoplugin_request", &GeoLocationData::geoplugin_request)
      .Field("geoplugin_status", &GeoLocationData::geoplugin_status)
      .Field("geoplugin_delay", &GeoLocationData::geoplugin_delay)
      .Field("geoplugin_credit", &GeoLocationData::geoplugin_credit)
      .Field("geoplugin_city", &GeoLocationData::geoplugin_city)
      .Field("geoplugin_region", &GeoLocationData::geoplugin_region)
      .Field("geoplugin_regionCode", &GeoLocationData::geoplugin_regionCode)
      .Field("geoplugin_regionName", &GeoLocationData::geoplugin_regionName)
      .Field("geoplugin_areaCode", &GeoLocationData::geoplugin_areaCode)
      .Field("geoplugin_dmaCode", &GeoLocationData::geoplugin_dmaCode)
      .Field("geoplugin_countryCode", &GeoLocationData::geoplugin_countryCode)
      .Field("geoplugin_countryName", &GeoLocationData::geoplugin_countryName)
      .Field("geoplugin_inEU", &GeoLocationData::geoplugin_inEU)
      .Field("geoplugin_euVATrate", &GeoLocationData::geoplugin_euVATrate)
      .Field("geoplugin_continentCode", &GeoLocationData::geoplugin_continentCode)
      .Field("geoplugin_continentName", &GeoLocationData::geoplugin_continentName)
      .Field("geoplugin_latitude", &GeoLocationData::geoplugin_latitude)
      .Field("geoplugin_longitude", &GeoLocationData::geoplugin_longitude)
      .Field("geoplugin_locationAccuracyRadius", &GeoLocationData::geoplugin_locationAccuracyRadius)
      .Field("geoplugin_timezone", &GeoLocationData::geoplugin_timezone)
      .Field("geoplugin_currencyCode", &GeoLocationData::geoplugin_currencyCode)
      .Field("geoplugin_currencySymbol", &GeoLocationData::geoplugin_currencySymbol)
      .Field("geoplugin_currencySymbol_UTF8", &GeoLocationData::geoplugin_currencySymbol_UTF8)
      .Field("geoplugin_currencyConverter", &GeoLocationData::geoplugin_currencyConverter);
}

bool GeoLocationData::AreCriticalPropertiesSet() const { return IsKnown(geoplugin_countryCode); }

bool GeoLocationData::ShouldChangeFor(const GeoLocationData* newerData) const {
  if (newerData == nullptr) return false;
  // The order matters: the votes are counted only when this record has a country and the newer one
  // has none. A record without a country gives way to whatever record comes, even an emptier one.
  return newerData->AreCriticalPropertiesSet() || !AreCriticalPropertiesSet() || IsOtherMoreComplete(*newerData);
}

bool GeoLocationData::IsOtherMoreComplete(const GeoLocationData& otherData) const {
  int sum = PropToKeep(geoplugin_inEU, otherData.geoplugin_inEU);
  for (const auto code : {&GeoLocationData::geoplugin_continentCode, &GeoLocationData::geoplugin_countryCode,
                          &GeoLocationData::geoplugin_regionCode, &GeoLocationData::geoplugin_areaCode}) {
    // A code weighs as much as two names. When called from ShouldChangeFor, the lost country code
    // already costs 2 here.
    sum += 2 * PropToKeep(this->*code, otherData.*code);
  }
  for (const auto name :
       {&GeoLocationData::geoplugin_continentName, &GeoLocationData::geoplugin_countryName,
        &GeoLocationData::geoplugin_regionName, &GeoLocationData::geoplugin_region, &GeoLocationData::geoplugin_city}) {
    sum += PropToKeep(this->*name, otherData.*name);
  }
  // A tie goes to the other record. Losing "FR" (-2) and gaining a continent code (+2) gives 0, so
  // it is taken; losing a city as well gives -1, so it isn't.
  return sum >= 0;
}

std::string GeoLocationData::ToString() const {
  std::string text = "GeoLocationdata =";
  for (const engine::FieldInfo& field : engine::TypeInfoOf<GeoLocationData>().Fields()) {
    text += "\n" + field.name + ": " + field.type->ToText(field.In(this));
  }
  return text;
}

}  // namespace vantor

/*
 * Works out once per game start which device this is, and checks that against the filters of
 * baselines and A/B tests. A filter passes when environment, platform, country and app version all
 * fit. Versions are compared number by number, and a filter whose versions can't be read fits no
 * device.
 */
#include "configuration/remote/Segment.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/online/GeoLocationData.h"
#include "backend/online/GeoLocationService.h"
#include "configuration/remote/AbGroupPickHistory.h"
#include "core/log/ZelLog.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

// Two to four numbers; one that is missing ranks below 0.
using Version = std::array<int, 4>;

std::optional<Version> ParseVersion(const std::string& text) {
  Version version{-1, -1, -1, -1};
  size_t count = 0;
  const char* const end = text.data() + text.size();
  // The step at the end skips the dot. "1.2.3" becomes {1, 2, 3, -1}, while "1", "1.", "1.-2" and
  // five numbers give nothing.
  for (const char* at = text.data(); count < version.size(); ++at) {
    const auto [next, error] = std::from_chars(at, end, version[count++]);
    if (error != std::errc() || version[count - 1] < 0) return std::nullopt;
    if (next == end) return count >= 2 ? std::optional(version) : std::nullopt;
    if (*next != '.') return std::nullopt;
    at = next;
  }
  return std::nullopt;
}

bool IsWithin(const std::string& appVersion, const std::string& minVersion, const std::string& maxVersion) {
  if (minVersion.empty() && maxVersion.empty()) return true;
  const auto app = ParseVersion(appVersion);
  // A missing bound becomes the app's own version, so its comparison holds. As missing numbers
  // rank lowest, a maximum of "1.2" leaves out "1.2.0".
  const auto min = minVersion.empty() ? app : ParseVersion(minVersion);
  const auto max = maxVersion.empty() ? app : ParseVersion(maxVersion);
  if (app && min && max) return *min <= *app && *app <= *max;
  ZelLog::Error("A filter from version '" + minVersion + "' to '" + maxVersion + "' can't be compared to '" +
                appVersion + "'.");
  return false;
}

bool Contains(const std::vector<std::string>& list, const std::string& text) {
  return std::ranges::find(list, text) != list.end();
}

}  // namespace

const Segment& Segment::GetCurrent(const DataCacheLocal& dataCacheLocal, const GeoLocationService& geoLocation) {
  auto& current = engine::SceneEra::Static<std::optional<Segment>>();
  // Later calls in the same game return this answer and ignore their arguments.
  if (!current) {
    current.emplace();
    current->appVersion = ApplicationIdStatic::Version();
    current->countryCode = geoLocation.GetGeoLocationData()->CountryCode();
    // Has to be asked before PickAbGroup stores a history. Since the answer is kept, a new user
    // stays new until the next start.
    current->IsNewUser = !dataCacheLocal.HasDataKey(AbGroupPickHistory::kStoredKey);
  }
  return *current;
}

void SegmentFilter::Describe(engine::TypeBuilder& type) {
  type.Class<SegmentFilter>()
      .Field("environments", &SegmentFilter::environments)
      .Field("platforms", &SegmentFilter::platforms)
      .Field("minVersion", &SegmentFilter::minVersion)
      .Field("maxVersion", &SegmentFilter::maxVersion)
      .Field("countries", &SegmentFilter::countries)
      .Field("isCountriesWhitelist", &SegmentFilter::isCountriesWhitelist);
}

// Empty environments or platforms fit nothing, but empty countries without the whitelist fit every
// country. With "FR" listed and no whitelist, "FR" is out and "DE" is in.
bool SegmentFilter::Matches(const Segment& segment) const {
  return Contains(environments, segment.environment) && Contains(platforms, segment.platform) &&
         Contains(countries, segment.countryCode) == isCountriesWhitelist &&
         IsWithin(segment.appVersion, minVersion, maxVersion);
}

}  // namespace vantor

#include "session/tracker/PlayerActivity.h"

#include <algorithm>
#include <charconv>

#include "engine/types/Describe.h"

namespace vantor {

void FullVersion::Describe(engine::TypeBuilder& type) {
  type.Class<FullVersion>().Field("version", &FullVersion::version).Field("buildNumber", &FullVersion::buildNumber);
}

std::vector<int> FullVersion::VersionAsObject() const {
  std::vector<int> numbers;
  const char* const end = version.data() + version.size();
  const char* at = std::find_if(version.data(), end, [](char c) { return c >= '0' && c <= '9'; });
  for (int number = 0; at != end; ++at) {
    const auto [next, error] = std::from_chars(at, end, number);
    if (error != std::errc()) break;
    numbers.push_back(number);
    at = next;
    if (at == end || *at != '.') break;
  }
  return numbers;
}

void PlayerActivity::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerActivity>()
      .Field("versionsHistory", &PlayerActivity::versionsHistory)
      .Field("installDateTicks", &PlayerActivity::installDateTicks)
      .Field("totalPlaytime", &PlayerActivity::totalPlaytime)
      .Field("nbSessions", &PlayerActivity::nbSessions);
}

void PlayerStaticData::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerStaticData>()
      .Field("versionHistory", &PlayerStaticData::versionHistory)
      .Field("installDateTicks", &PlayerStaticData::installDateTicks)
      .Field("installCount", &PlayerStaticData::installCount);
}

const FullVersion& PlayerStaticData::InstallVersion() const {
  return *std::ranges::min_element(versionHistory, {}, &FullVersion::VersionAsObject);
}

bool PlayerStaticData::IsVersionOrBuildNumberDifferent(const FullVersion& running) const {
  return versionHistory.empty() || versionHistory.back() != running;
}

}  // namespace vantor

#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A version of the game that the player has run.
struct FullVersion {
  static void Describe(engine::TypeBuilder& type);
  friend bool operator==(const FullVersion&, const FullVersion&) = default;

  // The dotted number in the text, for comparisons: 1.10-beta is {1, 10}, and newer than 1.9.
  std::vector<int> VersionAsObject() const;

  std::string version;
  int buildNumber = 0;
};

// How much the player has played.
struct PlayerActivity {
  static void Describe(engine::TypeBuilder& type);

  std::vector<FullVersion> versionsHistory;  // where earlier versions kept it
  int64_t installDateTicks = 0;              // a file time: ticks of 100 ns since 1601-01-01 UTC
  float totalPlaytime = 0;                   // seconds
  int nbSessions = 0;                        // the current one included
};

// What of the player's past changes seldom.
struct PlayerStaticData {
  static void Describe(engine::TypeBuilder& type);

  // The oldest version, and the first of equal ones.
  const FullVersion& InstallVersion() const;
  bool IsVersionOrBuildNumberDifferent(const FullVersion& running) const;

  std::vector<FullVersion> versionHistory;  // in the order of their first runs
  int64_t installDateTicks = 0;
  int installCount = 0;  // counts installations after the first
};

}  // namespace vantor

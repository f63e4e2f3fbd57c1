#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCache;

// What became of an A/B test on this player's device.
struct AbGroupPick {
  static void Describe(engine::TypeBuilder& type);

  std::string abTestId;
  std::string abGroupId;  // empty when the player was left out, which is for good
  bool isPassed = false;  // he is no longer in the group
  int64_t timestamp = 0;  // milliseconds since 1970
};

// Every test that was ever offered to the player. It goes with his data.
struct AbGroupPickHistory {
  static constexpr const char* kStoredKey = "RemoteSettingsAbGroupPickHistory";
  static void Describe(engine::TypeBuilder& type);

  // The stored one, which may be changed and is set again to be stored; an empty one when there is none.
  static std::shared_ptr<AbGroupPickHistory> Get(const DataCache& dataCache);
  static void Set(DataCache& dataCache, std::shared_ptr<AbGroupPickHistory> history);
  // Ends a pick, and stores that.
  static void CleanByMarkingAsPast(DataCache& dataCache, const AbGroupPick& pick);

  bool Contains(std::string_view abTestId) const;
  // The newest one with a group: of those that haven't passed, and of all. None when there is no such one.
  const AbGroupPick* GetPickedAbGroup() const { return Newest(false); }
  const AbGroupPick* GetLastAbGroup() const { return Newest(true); }

  std::vector<AbGroupPick> abGroupPicks;

 private:
  const AbGroupPick* Newest(bool withPassed) const;
};

}  // namespace vantor

#pragma once

#include <string>
#include <vector>

namespace vantor {

// Something of the player has gone up a level, for analytics.
struct AnalyticsElementUpgradedEvent {
  std::string id;
  std::string type;
  int level = 0;
  std::string source;
  std::string category;
  std::string upgradesChosen;
  std::vector<std::string> upgradesOffered;
};

struct AnalyticsElementUnlockedEvent {
  std::string id;
};

}  // namespace vantor

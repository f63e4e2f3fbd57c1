#pragma once

#include <string>

namespace vantor {

// Which application this is, readable from anywhere. It was decided when the program was built.
struct ApplicationIdStatic {
  static const std::string& AppSlug();
  static const std::string& OrgSlug();
  static const std::string& EntityId();  // the servers' name for it: both slugs with a dot between them
  static const std::string& Version();
  static int BuildNumber();
  static int VersionCode();  // counted by the store
};

}  // namespace vantor

/*
 * Parses small JSON baselines and compares the text that NameOf makes of each segment filter with
 * the expected one.
 */
#include "devtools/liveops/RemoteSettingsCommands.h"

#include <gtest/gtest.h>

#include "configuration/remote/SegmentationFile.h"
#include "engine/base/Testing.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

TEST(RemoteSettingsCommandsTest, BaselinesAreNamedAfterThoseTheyAreFor) {
  const engine::TestApp test;
  const struct {
    const char *filter, *name;
  } cases[] = {
      {R"("environments": ["prod"], "platforms": ["android"], "minVersion": "1.2", "maxVersion": "1.5", "countries": ["FR", "DE"])",
       "Android | Prod | From 1.2 to 1.5 | WW \\ FR & DE"},
      {R"("environments": ["prod", "dev"], "platforms": ["android", "ios"], "isCountriesWhitelist": true)", "All"},
      {R"("environments": ["dev"], "platforms": ["ios"], "maxVersion": "3", "countries": ["A", "B", "C", "D"], "isCountriesWhitelist": true)",
       "iOS | Dev | Before 3 | 4 Countries"},
      {R"("environments": ["lab"], "platforms": ["ios"])", "mine"},
  };
  for (const auto& [filter, name] : cases) {
    // Each case holds only the members of the filter, so the braces and the tag are put around it
    // here. The tag is the same in all cases but shows up just in the last, where the environment
    // is "lab". Four countries are counted, while two are listed.
    const auto baseline =
        engine::FromJson<Baseline>(R"({"baselineTag": "mine", "segmentFilter": {)" + std::string(filter) + "}}");
    EXPECT_EQ(RemoteSettingsCommands::NameOf(baseline), name);
  }
}

}  // namespace
}  // namespace vantor

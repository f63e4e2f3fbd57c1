/*
 * Checks which haptic patterns reach the device by putting a recorder in its place. Start writes
 * the configuration, mounts it and then serves the data cache before the haptic service, which
 * depends on it. Tests move the clock by hand to get past the interval, or set the interval to 0
 * when it would be in the way.
 */
#include "ui/sound/HapticFeedbackService.h"

#include <gtest/gtest.h>

#include "assets/address/Testing.h"
#include "core/services/Testing.h"
#include "engine/sound/Testing.h"
#include "engine/system/Device.h"

namespace vantor {
namespace {

using namespace engine;
using Patterns = std::vector<HapticPattern>;

class HapticFeedbackTest : public testing::Test {
 protected:
  // The settings are further JSON fields that follow the type, so a text that isn't empty has to
  // begin with a comma.
  HapticFeedbackService& Start(const char* settings = "") {
    test.Put("ZelkorServices/Haptic Feedback/HapticFeedbackServiceConfig.asset.json",
             std::string(R"({"type": "Zelkor.HapticFeedback.HapticFeedbackServiceConfig")") + settings + "}");
    test.Mount();
    Serve<DataCacheLocal>(test);
    return *Serve<HapticFeedbackService>(test);
  }
  // Empties the recorder as well, so the next check sees new patterns alone.
  Patterns Take() { return std::exchange(motor.patterns, {}); }

  TestAssets test;
  HapticRecorder& motor = HapticRecorder::Install();
};

TEST_F(HapticFeedbackTest, KeepsAnIntervalOfRealTime) {
  HapticFeedbackHandler::Trigger(HapticFeedbackType::Success);  // before the start it does nothing
  Start();
  // The time of the last pattern starts as 0, so the clock has to be past the interval before the
  // first one can play.
  test.Seconds(1);
  // Stops scaled time. The interval has to pass all the same, as it is measured in real time.
  test.app.Time().timeScale = 0;
  HapticFeedbackHandler::Trigger(HapticFeedbackType::None);
  HapticFeedbackHandler::Trigger(HapticFeedbackType::ImpactLight);
  // At 0.06 seconds the medium impact is dropped. At 0.10 the heavy one plays, which shows that
  // the dropped request didn't start the interval anew.
  test.Seconds(0.06);
  HapticFeedbackHandler::Trigger(HapticFeedbackType::ImpactMedium);
  test.Seconds(0.04);
  HapticFeedbackHandler::Trigger(HapticFeedbackType::ImpactHeavy);
  EXPECT_EQ(Take(), Patterns({HapticPattern::LightImpact, HapticPattern::HeavyImpact}));
}

TEST_F(HapticFeedbackTest, PlaysAPatternForEachKind) {
  HapticFeedbackService& service = Start(R"(, "_hapticFeedbackCooldown": 0)");
  // The kinds follow each other without a pause, which an interval of 0 allows. Eight kinds give
  // seven patterns, because None plays nothing.
  for (const auto& entry : EnumOf<HapticFeedbackType>().Entries()) {
    service.Trigger(static_cast<HapticFeedbackType>(entry.value));
  }
  EXPECT_EQ(Take(), Patterns({HapticPattern::RigidImpact, HapticPattern::LightImpact, HapticPattern::MediumImpact,
                              HapticPattern::HeavyImpact, HapticPattern::Success, HapticPattern::Warning,
                              HapticPattern::Failure}));
}

TEST_F(HapticFeedbackTest, AndroidCanHaveOnePatternForAll) {
  HapticFeedbackService& service =
      Start(R"(, "_hapticFeedbackCooldown": 0, "_androidHapticOverride": true, "_androidOverrideType": "SoftImpact")");
  // The test device counts as Android at first, so the failure is felt as SoftImpact. As Linux it
  // gets its own pattern.
  service.Trigger(HapticFeedbackType::Failure);
  Device::Current().platform = "Linux";
  service.Trigger(HapticFeedbackType::Failure);
  EXPECT_EQ(Take(), Patterns({HapticPattern::SoftImpact, HapticPattern::Failure}));
}

TEST_F(HapticFeedbackTest, PlayersSwitchItOffForGood) {
  HapticFeedbackService& service = Start();
  test.Seconds(1);
  EXPECT_TRUE(service.IsHapticEnabled());
  service.SetHapticEnabled(false);
  service.Trigger(HapticFeedbackType::Success);
  EXPECT_EQ(Take(), Patterns());
  service.ResetService();
  // A second start reads the switch from the data cache again, so the false must have been stored.
  test.Await(service.AsyncInit());
  EXPECT_FALSE(service.IsHapticEnabled());
  service.SetHapticEnabled(true);
  // The switch is on again here, so the silence below comes from the missing support alone.
  service.SetIsSupportedForPlatform(false);
  service.Trigger(HapticFeedbackType::Success);
  EXPECT_EQ(Take(), Patterns());
}

}  // namespace
}  // namespace vantor

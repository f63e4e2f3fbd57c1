/*
 * Plays through the settings popup as a player would: it moves the sliders, taps the switch,
 * closes the popup and opens it again. The first part checks that choices reach the mixer and the
 * haptics service, the second that a new popup shows them, and the third that the haptics line
 * disappears where the platform has no support.
 */
#include "meta/settings/SettingsPopup.h"

#include <gtest/gtest.h>

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Slider.h"
#include "engine/picture/Sprite.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/Testing.h"
#include "engine/system/Application.h"
#include "meta/settings/SettingsService.h"
#include "ui/buttons/ToggleButton.h"
#include "ui/components/BackButton.h"
#include "ui/sound/AudioService.h"
#include "ui/sound/HapticFeedbackService.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(SettingsPopupTest, AppliesWhatPlayersChoose) {
  TestUi test;
  HapticRecorder::Install();
  const auto audio = Serve<AudioService>(test);
  const auto haptics = Serve<HapticFeedbackService>(test);
  Serve<SettingsService>(test);
  Serve<BackButtonService>(test);
  const auto mixer = Content::Current().Load<AudioMixer>("VantorAudioMixer");

  const auto open = [&] {
    const auto popup = test.Await(test.ui->EnqueuePopupAsync<SettingsPopupView>(New<SettingsPopupConfig>()));
    // Leaves a second for the opening animation before anything is touched.
    test.Seconds(1);
    return popup;
  };
  auto popup = open();
  const auto find = [&](const char* name) {
    return Ref(&popup->Transform().Find("Panel/Plate/" + std::string(name))->Owner());
  };
  // Compares the sprites themselves, which relies on Content giving the same object for the same
  // name.
  const auto shows = [&](const char* line, const char* icon) {
    return find(line)->Get<Image>()->Sprite() == Content::Current().Load<Sprite>(icon);
  };
  EXPECT_EQ(popup->Transform().Find("Panel/Version")->Get<Label>()->Text(),
            "Version " + std::string(Application::Version()));

  find("Sounds/Slider")->Get<Slider>()->SetValue(0.5f);
  // The mixer works in decibels: 20 * log10(0.5) is about -6.02.
  EXPECT_NEAR(*mixer->GetFloat("sfxVolume"), -6.02f, 0.01f);
  EXPECT_TRUE(shows("Sounds/Icon", "icons/Sound"));
  find("Music/Slider")->Get<Slider>()->SetValue(0);
  // The logarithm of 0 has no finite value, so silence is a floor of -80 decibels, which is an
  // amplitude of 0.0001.
  EXPECT_NEAR(*mixer->GetFloat("musicVolume"), -80, 0.01f);
  test.Tap(*find("Rumble/Switch"));
  EXPECT_FALSE(haptics->IsHapticEnabled());
  EXPECT_EQ(find("Rumble/State")->Get<Label>()->Text(), "Off");

  Input::Current().PressKey(Key::Escape);
  test.Seconds(1);
  // The reference turns empty once the closed popup has been destroyed.
  EXPECT_FALSE(popup);
  popup = open();  // silence is still silence
  // 0.5 has an exact binary form, so plain equality is enough here.
  EXPECT_EQ(find("Sounds/Slider")->Get<Slider>()->Value(), 0.5f);
  EXPECT_TRUE(shows("Music/Icon", "icons/MusicOff"));
  EXPECT_FALSE(find("Rumble/Switch")->Get<ToggleButton>()->CurrentState());
  EXPECT_TRUE(find("Rumble")->IsActive());

  Input::Current().PressKey(Key::Escape);
  test.Seconds(1);
  // Set while no popup is open, because the plate asks for support only when it wakes.
  haptics->SetIsSupportedForPlatform(false);
  popup = open();
  EXPECT_FALSE(find("Rumble")->IsActive());
  // Anything logged as a warning or an error during the whole run fails the test.
  for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
}

}  // namespace
}  // namespace vantor

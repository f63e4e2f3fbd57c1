#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "analytics/consent/GdprRemoteConfig.h"
#include "app/Start.h"
#include "configuration/game/GameConfigDTO.h"
#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/picture/Rendering.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "entities/model/EntityService.h"
#include "shop/ads/AdActionData.h"

namespace vantor {

// Ads that end as the test wants, when it wants. They take the place of the game's own once it has started.
class TestAds : public IRewardedAds {
 public:
  bool IsAdReady(const std::string&) const override { return isReady; }
  engine::Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string&, const AnalyticsContext&) override {
    return engine::New<AdDisplayData>();
  }
  engine::Task<AD_STATUS> ShowRewarded(engine::Ptr<AdDisplayData>) override {
    ad.emplace();
    return ad->GetTask();
  }
  bool isReady = true;
  std::optional<engine::TaskCompletionSource<AD_STATUS>> ad;
};

// The whole game as a new player has it, whose first run begins, and his fingers. Whatever else than plain words comes
// to the log is a failure.
class PlayedGame : public testing::Test {
 protected:
  PlayedGame() {
    engine::Application::Current().SetDataFolder(folder);
    engine::Device::Current().screen.SetSize(1080, 1920);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
    engine::Rendering::Current().SetDrawsForFeatures(false);
    RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
    config = engine::Content::Current().Load<GameConfigDTO>("ZelkorServices/Data/GameConfigDTO");
    std::swap(config->economy.tutorialRequirements, tutorials);
    engine::AudioDevice::Current().Started.Add([](const engine::AudioSource& source) {
      EXPECT_TRUE(source.Output()) << source.Clip()->Id() << " is as loud whatever the player has chosen";
    });
  }
  ~PlayedGame() override {
    for (const engine::LogEntry& entry : test.log) EXPECT_EQ(entry.kind, engine::LogKind::Log) << entry.text;
  }

  template <class T>
  static engine::Ref<T> Get() {
    return GetService<T>();
  }
  template <class T>
  static T& Find() {
    return *engine::SceneWorld::Current().FindFirst<T>(true);
  }
  static EntityController* Train() { return Get<EntityService>()->TryGettingPlayerEntity(); }
  static bool Shows(std::string_view text) { return engine::ScreenReader::Current().showsText(text); }
  static bool HasElement(std::string_view name) {
    return engine::ScreenReader::Current().findElement(name).has_value();
  }
  template <class Condition>
  void Await(Condition condition, std::string_view what = "") {
    for (int i = 0; i < 3000 && !condition(); ++i) test.Frames();
    ASSERT_TRUE(condition()) << what;
  }
  void AwaitElement(std::string_view name) {
    Await([&] { return HasElement(name); }, name);
  }
  void Tap(std::string_view element) {
    AwaitElement(element);
    Touch(engine::ScreenReader::Current().findElement(element).value());
  }
  void Touch(engine::Vector2 point) {
    engine::Input::Current().PressPointer(0, point);
    test.Frames();
    engine::Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
  // Watches the card that stands for an ad to its end.
  void SeeAd() {
    AwaitElement("CloseAd");
    test.Seconds(2.5);
    EXPECT_TRUE(Shows("All out. Tap the cross."));
    Tap("CloseAd");
  }
  void TakePicture(const std::string& name) {
    engine::SavePng(testing::TempDir() + name + ".png", test.Await(engine::Rendering::Current().TakePicture()));
  }

  engine::TestFolder folder;  // goes after the application, which writes to its end
  engine::TestApp test;
  engine::Ptr<GameConfigDTO> config;  // may be changed before the start
  // What starts tutorials. It is taken out: who tests with them swaps it back before the start.
  std::vector<TutorialRequirementsDTO> tutorials;
};

}  // namespace vantor

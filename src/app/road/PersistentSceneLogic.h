#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace vantor {

class AnalyticsService;
class ALoadingScreenView;
class ScenesService;

// Takes the program from the persistent scene to the main one, while the player sees the loading screen: starts the
// services and loads the scene. After a failure the player can try again, as often as it takes. All of it ends with
// this component.
class PersistentSceneLogic : public engine::Component {
 public:
  static constexpr double kSupportDelay = 7;  // seconds without a step until the player is offered the support
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void OnDestroy() override;

  // The game can't go on: covers all of it, and begins anew when the player wants that.
  void OnGameFailed();

 protected:
  // Throws when one of these services isn't there: the start-up itself gets over services that fail.
  static void Require(const std::vector<const engine::TypeInfo*>& services);
  // Further steps of a game. One that fails is a failed try.
  virtual engine::Task<> AfterServicesLoaded() { return engine::Task<>::From(); }
  virtual engine::Task<> AfterSceneLoaded() { return engine::Task<>::From(); }

 private:
  // One try. False when it failed, and the player is asked about another.
  engine::Task<bool> LoadGame();
  engine::Task<bool> InitializeZelkorServicesManager();
  void OnServicesInitProgress();
  engine::Task<> OnInitializationFailed();
  engine::Ref<ALoadingScreenView> CreateLoadingScreen() const;
  engine::Task<> OfferRestart();
  // Shows the view, and closes it after the first try if that was successful.
  engine::Task<> HandleLoadingViewAnimation(engine::Task<bool> gameLoadingTask);

  void SetLoadingProgress(float progress, std::string title, float durationSeconds);
  engine::Task<> ShowTimeoutSupportButtonAfterDelay();

  float _secondsDelay = 0.8f;  // for which the loading screen is seen at least
  engine::Ref<engine::Transform> _loadingScreenContainer;

  CachedService<AnalyticsService> _analyticsService;
  CachedService<ScenesService> _scenesService;
  engine::Ref<ALoadingScreenView> _loadingScreenView;
  engine::Task<> _supportTimer;
};

}  // namespace vantor

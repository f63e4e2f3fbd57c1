#pragma once

#include "core/services/Service.h"
#include "framework/tokens/Tokens.h"
#include "ui/views/Views.h"

namespace engine {
class AssetLoad;
}

namespace vantor {
class UIService;

class LoadingHudConfig : public AAssetConfig {
 public:
  std::string PrefabAddress() const override { return "LoadingHudView"; }
  bool IsReusable() const override { return true; }
};

// Covers the screen, and all HUDs that come meanwhile.
class LoadingHudView : public ZelTweenAnimatedHUDView<LoadingHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnLateFrame() override;
};

// Covers the screen while any part of the game is loading:
//
//   const TokenHold loading(_loadingService->ShowLoading());
class LoadingService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Until the token is disposed.
  engine::Ptr<IToken> ShowLoading() { return _tokenFactory.RequestToken(); }
  bool IsLoading() const { return _tokenFactory.IsStateActive(); }

  // Brings up a scene in the place of all others, or this one anew. They go when the screen is covered, and nobody can
  // touch anything until the new one is there. Answers false for a wish that comes during another switch, or that a
  // reset overtakes.
  engine::Task<bool> SwitchScene(std::string name);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _isSwitching = false; }

 private:
  void OnStateChanged();
  // Brings the HUD to what the tokens say by then, one change after another.
  engine::Task<> FollowTokens();
  engine::Task<> ShowHud();

  TokenFactory _tokenFactory{[this](bool) { OnStateChanged(); }};
  engine::Ref<UIService> _uiService;
  engine::Ref<LoadingHudView> _loadingHudView;
  engine::Ptr<engine::AssetLoad> _viewHandle;  // kept, so that the HUD is always there at once
  bool _isBusy = false, _isShown = false, _isSwitching = false;
};

}  // namespace vantor

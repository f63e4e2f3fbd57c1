#pragma once

#include "core/services/Service.h"
#include "framework/events/Tokens.h"
#include "ui/views/Views.h"

namespace engine {
class AssetLoad;
}

namespace Zelkor::UI {
class UIService;
}

namespace Game::Core::Loading {

class LoadingHudConfig : public Zelkor::UI::AAssetConfig {
 public:
  std::string PrefabAddress() const override { return "LoadingHudView"; }
  bool IsReusable() const override { return true; }
};

// Covers the screen.
class LoadingHudView : public Zelkor::UI::ZelTweenAnimatedHUDView<LoadingHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// Covers the screen while any part of the game is loading:
//
//   const Tokens::TokenHold loading(_loadingService->ShowLoading());
class LoadingService : public engine::Shared,
                       public Zelkor::ServicesManagerNS::IService,
                       public Zelkor::ServicesManagerNS::IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Until the token is disposed.
  engine::Ptr<Tokens::IToken> ShowLoading() { return _tokenFactory.RequestToken(); }
  bool IsLoading() const { return _tokenFactory.IsStateActive(); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<Zelkor::ServicesManagerNS::ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

 private:
  void OnStateChanged();
  // Brings the HUD to what the tokens say by then, one change after another.
  engine::Task<> FollowTokens();
  engine::Task<> ShowHud();

  Tokens::TokenFactory _tokenFactory{[this](bool) { OnStateChanged(); }};
  engine::Ref<Zelkor::UI::UIService> _uiService;
  engine::Ref<LoadingHudView> _loadingHudView;
  engine::Ptr<engine::AssetLoad> _viewHandle;  // kept, so that the HUD is always there at once
  bool _isBusy = false, _isShown = false;
};

}  // namespace Game::Core::Loading

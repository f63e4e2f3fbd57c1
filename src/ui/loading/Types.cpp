#include "ui/loading/Types.h"

#include "engine/types/Type.h"
#include "ui/loading/ContextualPopupService.h"
#include "ui/loading/LoadingService.h"
#include "ui/loading/VersionNumberView.h"
#include "ui/loading/ZelkorSplashScreenView.h"

void Zelkor::RegisterUiLoadingTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<GameLoading::LoadingScreenView, GameLoading::ZelkorSplashScreenView, GameLoading::AnimatedZelkorLogo,
            GameLoading::VersionNumberView>();
  types.Add<Game::Core::Loading::LoadingService, Game::Core::Loading::LoadingHudView>();
  types.Add<Game::Core::Context::GameContextService, Game::Core::Context::ContextualPopupService>();
}

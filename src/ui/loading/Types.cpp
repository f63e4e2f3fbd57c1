/*
 * Adds the loading views, the logo, the version label and the loading service to the current type
 * registry in one call.
 */
#include "engine/types/Type.h"
#include "ui/loading/LoadingService.h"
#include "ui/loading/VersionNumberView.h"
#include "ui/loading/ZelkorSplashScreenView.h"

namespace vantor {

void RegisterUiLoadingTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<LoadingScreenView, ZelkorSplashScreenView, AnimatedZelkorLogo, VersionNumberView>();
  types.Add<LoadingService, LoadingHudView>();
}

}  // namespace vantor

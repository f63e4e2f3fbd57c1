/*
 * Hands the startup analytics their reporter before scene 0 is loaded, so that it is in place when
 * the scene begins reporting.
 */
#include "app/Start.h"

#include "analytics/consent/GdprRemoteConfig.h"
#include "engine/scene/Scene.h"
#include "framework/analytics/StartupReporter.h"

namespace vantor {

void Start() {
  StartupAnalytics::SetReporter(engine::New<StartupReporter>());
  engine::SceneWorld::Current().Load(0);
}

void PrepareScene() {
  RemoteSettingsHandler::SetConfig({.consentTestFlow = static_cast<int>(ConsentTestFlow::NoPopupWithoutConsent)});
}

}  // namespace vantor

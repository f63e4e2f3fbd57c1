#include "app/Start.h"

#include "engine/scene/Scene.h"
#include "framework/analytics/StartupReporter.h"

namespace vantor {

void Start() {
  StartupAnalytics::SetReporter(engine::New<StartupReporter>());
  engine::SceneWorld::Current().Load(0);
}

}  // namespace vantor

/*
 * Describes a component to the engine's type system, with a restart of the game as its operation.
 */
#include "framework/scenes/ScenesCommands.h"

#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {

void ScenesCommands::Describe(engine::TypeBuilder& type) {
  type.Class<ScenesCommands>("Zelkor.Scenes.ScenesCommands")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("RestartGame", &ScenesCommands::RestartGame)
      .Option("ExposeMethod")
      .Option("AutoCloseEditor");
}

void ScenesCommands::RestartGame() {
  // The services are reset before the world begins anew. The initializer has to exist, since
  // Instance() is used unchecked.
  ServicesInitializer::Instance()->ResetAllServices();
  engine::SceneWorld::Current().BeginAnew();
}

}  // namespace vantor

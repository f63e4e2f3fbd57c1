/*
 * Starts and resets the scenes service. AsyncInit makes the controller that the settings name and
 * a scene object that carries ScenesCommands; ResetService has the controller forget its scenes
 * and destroys that object. The controller itself stays after a reset, until the next AsyncInit
 * puts a new one in its place.
 */
#include "framework/scenes/ScenesService.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"
#include "framework/scenes/AddressablesScenesController.h"
#include "framework/scenes/RegularScenesController.h"
#include "framework/scenes/ScenesCommands.h"

namespace vantor {

namespace {

engine::Ptr<IScenesController> MakeController(SCENES_CONTROLLER_TYPE type) {
  switch (type) {
    case SCENES_CONTROLLER_TYPE::REGULAR:
      return engine::New<RegularScenesController>();
    case SCENES_CONTROLLER_TYPE::ADDRESSABLES:
      return engine::New<AddressablesScenesController>();
  }
  // Reached only with a value that has no case above.
  throw engine::ArgumentOutOfRangeError("ScenesControllerType");
}

}  // namespace

void ScenesServiceSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ScenesServiceSettings>("Zelkor.Scenes.ScenesServiceSettings")
      .Base<engine::DataAsset>()
      .Field("_scenesControllerType", &ScenesServiceSettings::_scenesControllerType);
}

void ScenesService::Describe(engine::TypeBuilder& type) {
  type.Class<ScenesService>("Zelkor.Scenes.ScenesService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> ScenesService::AsyncInit() {
  const auto settings =
      ConfigGetter::GetConfigOrCreateInEditor<ScenesServiceSettings>("ZelkorServices/Core", "ScenesService");
  _scenesController = MakeController(settings->ScenesControllerType());
  _commands = engine::SceneObject::Create("ScenesCommands");
  _commands->Add<ScenesCommands>();
  co_return ServiceInitializationResponse::Success;
}

void ScenesService::ResetService() {
  // There is no controller yet when a reset comes before the first AsyncInit.
  if (_scenesController) _scenesController->Dispose();
  Destroy(std::exchange(_commands, {}));
}

}  // namespace vantor

/*
 * Passes typed values on to a controller that decides where they lie, if anywhere. The service
 * picks a controller at the start, gives it the local store and writes the application's version
 * and build through it. Without a controller, writes are dropped and reads give nothing.
 */
#include "backend/identity/SharedDataService.h"

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ApplicationIdService.h"
#include "core/services/ServicesManager.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {
// Keeps shared values apart from the store's other keys: "volume" becomes "SharedData_volume".
std::string Prefixed(std::string_view key) { return EditorController::PREFIX + std::string(key); }
}  // namespace

void EditorController::SetString(std::string_view key, std::string value) {
  _dataCacheLocal->SetString(Prefixed(key), std::move(value));
}
std::string EditorController::GetString(std::string_view key) const {
  return _dataCacheLocal->GetString(Prefixed(key));
}
void EditorController::SetInt(std::string_view key, int value) { _dataCacheLocal->SetInt(Prefixed(key), value); }
std::optional<int> EditorController::GetInt(std::string_view key) const {
  return _dataCacheLocal->GetInt(Prefixed(key));
}
void EditorController::SetFloat(std::string_view key, float value) { _dataCacheLocal->SetFloat(Prefixed(key), value); }
std::optional<float> EditorController::GetFloat(std::string_view key) const {
  return _dataCacheLocal->GetFloat(Prefixed(key));
}

void SharedDataService::Describe(engine::TypeBuilder& type) {
  type.Class<SharedDataService>("Zelkor.SharedData.SharedDataService").Base<IService>();
}

std::vector<const engine::TypeInfo*> SharedDataService::GetDependencyClasses() const {
  return ServiceTypes<ApplicationIdService, DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> SharedDataService::AsyncInit() {
  engine::Ref<DataCacheLocal> dataCacheLocal;
  BindService(dataCacheLocal);
  // One handed in through SetController before the start is kept; otherwise the platform's is
  // made.
  if (!_controller) _controller = engine::New<AndroidController>();
  _controller->Init(dataCacheLocal);
  // Has to follow Init, as it writes through the controller, and EditorController has no store
  // before that.
  SaveVersion();
  co_return ServiceInitializationResponse::Success;
}

void SharedDataService::ResetService() {
  // The member is emptied first, so the service already has no controller while the old one
  // resets. The next start makes a new one unless another is set.
  if (const auto controller = std::exchange(_controller, {})) controller->Reset();
}

// Builds that are installed past the store are another application.
void SharedDataService::SaveVersion() {
  const bool isOta = engine::Application::Identifier().ends_with(".ota");
  // With the slug "demo" the keys are "demo_version" and "demo_build", or "demo.ota_version" and
  // "demo.ota_build" when the identifier ends in ".ota". Both kinds can so be installed without
  // overwriting each other's entries.
  const std::string prefix = ApplicationIdStatic::AppSlug() + (isOta ? ".ota" : "");
  SetString(prefix + "_version", ApplicationIdStatic::Version());
  SetString(prefix + "_build", std::to_string(ApplicationIdStatic::BuildNumber()));
}

void SharedDataService::SetString(std::string_view key, std::string value) {
  if (_controller) _controller->SetString(key, std::move(value));
}
void SharedDataService::SetInt(std::string_view key, int value) {
  if (_controller) _controller->SetInt(key, value);
}
void SharedDataService::SetFloat(std::string_view key, float value) {
  if (_controller) _controller->SetFloat(key, value);
}
std::optional<std::string> SharedDataService::GetString(std::string_view key) const {
  // Nullopt means here that there is no controller. With one, the result holds a string even if
  // that is empty, as AndroidController's is.
  return _controller ? std::optional(_controller->GetString(key)) : std::nullopt;
}
std::optional<int> SharedDataService::GetInt(std::string_view key) const {
  // Unlike with strings, nullopt can mean a missing controller or a missing value.
  return _controller ? _controller->GetInt(key) : std::nullopt;
}
std::optional<float> SharedDataService::GetFloat(std::string_view key) const {
  return _controller ? _controller->GetFloat(key) : std::nullopt;
}

}  // namespace vantor

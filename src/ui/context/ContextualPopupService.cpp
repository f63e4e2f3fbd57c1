/*
 * Stores popup configurations by context and priority, and passes those of a context to UIService
 * when GameContextService announces it. AsyncInit binds both services before it starts to listen,
 * so OnContextChanged can use them. After a reset nothing is delivered until AsyncInit has
 * registered the listener again.
 */
#include "ui/context/ContextualPopupService.h"

#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

void ContextualPopupService::Describe(engine::TypeBuilder& type) {
  type.Class<ContextualPopupService>("Game.Core.Context.ContextualPopupService").Base<IService>();
}

std::vector<const engine::TypeInfo*> ContextualPopupService::GetDependencyClasses() const {
  return ServiceTypes<GameContextService, UIService>();
}

engine::Task<ServiceInitializationResponse> ContextualPopupService::AsyncInit() {
  BindService(_gameContextService);
  BindService(_uiService);
  _gameContextService->RegisterToContextChange({this, &ContextualPopupService::OnContextChanged});
  co_return ServiceInitializationResponse::Success;
}

void ContextualPopupService::ResetService() {
  _requests.clear();
  // A reset may come before AsyncInit has bound the service. The same object and method as in
  // AsyncInit tell which listener to remove.
  if (_gameContextService) {
    _gameContextService->UnregisterFromContextChange({this, &ContextualPopupService::OnContextChanged});
  }
}

void ContextualPopupService::EnqueuePopupForContext(EGameContext context, engine::Ptr<AAssetConfig> config,
                                                    int priority) {
  // Popups of equal priority keep the order in which they were added, as std::multimap inserts
  // behind equal keys.
  if (config) _requests[context].emplace(priority, std::move(config));
}

void ContextualPopupService::OnContextChanged(EGameContext newContext) {
  // Taken out first: what comes meanwhile waits for the next time.
  const auto requests = _requests.extract(newContext);
  if (!requests) return;
  const PopupBatch batch(_uiService);  // else each would come on top of the one before
  // The map is sorted from high to low, so priority 5 is queued before 0.
  for (const auto& [priority, config] : requests.mapped()) _uiService->EnqueuePopup(config);
}

}  // namespace vantor

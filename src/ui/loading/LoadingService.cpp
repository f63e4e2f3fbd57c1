#include "ui/loading/LoadingService.h"

#include "core/services/ServicesManager.h"
#include "engine/content/AssetLoader.h"
#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

void LoadingHudView::Describe(TypeBuilder& type) {
  type.Class<LoadingHudView>("Game.Core.Loading.LoadingHudView").Base<IHUD>();
}
void LoadingService::Describe(TypeBuilder& type) {
  type.Class<LoadingService>("Game.Core.Loading.LoadingService").Base<IService>();
}

std::vector<const TypeInfo*> LoadingService::GetDependencyClasses() const { return ServiceTypes<UIService>(); }

Task<ServiceInitializationResponse> LoadingService::AsyncInit() {
  _tokenFactory.Clear();  // whatever was loading before a restart won't end any more
  BindService(_uiService);
  if (!_viewHandle || !_viewHandle->Asset()) {
    _viewHandle = AssetLoader::Current().Load(LoadingHudConfig().PrefabAddress());
    co_await _viewHandle->Done();
    if (_viewHandle->Error()) std::rethrow_exception(_viewHandle->Error());
  }
  co_return ServiceInitializationResponse::Success;
}

void LoadingService::OnStateChanged() {
  if (!_isBusy) FollowTokens().Forget();
}

Task<> LoadingService::FollowTokens() {
  _isBusy = true;
  const Subscription end([this] { _isBusy = false; });
  while (_isShown != IsLoading()) {
    _isShown = IsLoading();
    co_await (_isShown ? ShowHud() : _uiService->HideHUDAsync(_loadingHudView));
  }
}

Task<> LoadingService::ShowHud() {
  const auto config = New<LoadingHudConfig>();
  const auto hasAppeared = std::make_shared<bool>(false);
  config->OnShowEnded.Add([hasAppeared] { *hasAppeared = true; });
  _loadingHudView = co_await _uiService->ShowHUDAsync<LoadingHudView>(config);
  co_await Until([this, hasAppeared] { return *hasAppeared || !_loadingHudView; });
}

}  // namespace vantor

/*
 * Keeps a loading HUD up while loading tokens are held, and switches scenes behind it. A change of
 * the token state reaches OnStateChanged, which starts FollowTokens unless one is running; that
 * loop shows or hides the HUD until it agrees with the tokens. SwitchScene takes a token of its
 * own, waits for that loop to end and then turns to the ScenesService. The loop uses the UIService
 * that AsyncInit binds, so tokens come after initialization.
 */
#include "ui/loading/LoadingService.h"

#include "core/services/GetService.h"
#include "engine/content/AssetLoader.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesService.h"
#include "ui/components/InputBlockerService.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

void LoadingHudView::Describe(TypeBuilder& type) {
  type.Class<LoadingHudView>("Game.Core.Loading.LoadingHudView").Base<IHUD>();
}
void LoadingHudView::OnLateFrame() {
  const engine::Transform* layer = Transform().Parent();
  // A HUD added later becomes the last child, so this one moves back to the end, but only when it
  // has lost that place.
  if (layer != nullptr && layer->Children().back() != &Transform()) SetLayerOrder(-1);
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

Task<bool> LoadingService::SwitchScene(std::string name) {
  // The flag is set before the first wait, so a second call is refused at once, even while the
  // first still waits for the cover.
  if (_isSwitching) co_return false;
  _isSwitching = true;
  const Subscription end([self = Ref(this)] {
    if (self) self->_isSwitching = false;
  });
  const TokenHold noInput(GetService<InputBlockerService>()->Block()), loading(ShowLoading());
  // The HUD covers the screen once FollowTokens has ended. ResetService ends this wait too, by
  // clearing _isSwitching.
  co_await Until([this] { return !_isBusy || !_isSwitching; });
  if (!_isSwitching) co_return false;  // the services were reset meanwhile
  const auto scenes = GetService<ScenesService>();
  const bool isThere = SceneWorld::Current().Active()->Name() == name;
  co_await (isThere ? scenes->TransitionToScene(name) : scenes->LoadScene(name, false, true));
  co_return true;
}

void LoadingService::OnStateChanged() {
  if (!_isBusy) FollowTokens().Forget();
}

Task<> LoadingService::FollowTokens() {
  _isBusy = true;
  const Subscription end([this] { _isBusy = false; });
  // Tokens may change during an animation, so they're compared again after each one. A token
  // dropped while the HUD appears lets it appear fully, then hides it.
  while (_isShown != IsLoading()) {
    _isShown = IsLoading();
    co_await (_isShown ? ShowHud() : _uiService->HideHUDAsync(_loadingHudView));
  }
}

Task<> LoadingService::ShowHud() {
  const auto config = New<LoadingHudConfig>();
  const auto hasAppeared = std::make_shared<bool>(false);
  // Added before the HUD is asked for, so that an early end of the animation isn't missed. The
  // shared flag outlives this coroutine if the config does.
  config->OnShowEnded.Add([hasAppeared] { *hasAppeared = true; });
  _loadingHudView = co_await _uiService->ShowHUDAsync<LoadingHudView>(config);
  // A HUD destroyed on its way in never reports its end; without the second condition _isBusy
  // would stay set.
  co_await Until([this, hasAppeared] { return *hasAppeared || !_loadingHudView; });
}

}  // namespace vantor

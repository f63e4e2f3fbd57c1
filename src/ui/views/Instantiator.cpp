/*
 * Runs the life of a view from load to reuse or destruction. GetView finds or loads one and ties
 * it to its configuration, Prepare lets it get ready, and UnloadView puts it back under its key or
 * hands it to Release. A view can be destroyed during a wait, so references are tested again
 * afterwards.
 */
#include "ui/views/Instantiator.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/async/MainThreadExecutor.h"
#include "core/async/TasksExtensions.h"
#include "engine/base/Waits.h"
#include "session/tracker/SessionTrackerService.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/AUIView.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

Instantiator::Instantiator(Ref<MainThreadExecutor> mainThreadExecutor, Ref<UIService> uiService,
                           Ref<SessionTrackerService> sessionTracker)
    : _mainThreadExecutor(std::move(mainThreadExecutor)),
      _uiService(std::move(uiService)),
      _sessionTracker(std::move(sessionTracker)) {}

// Queues an already finished task, so the wait lasts until the executor gets to it.
Task<> Instantiator::NextUpdate() const { return _mainThreadExecutor->RunTask(Task<>::From()); }

// --- coming ---

Task<Ref<AUIView>> Instantiator::LoadView(Ptr<AAssetConfig> config, Ref<Transform> parent, bool isPreloading) {
  const Ref<AUIView> view = co_await Prepare(co_await GetView(std::move(config), std::move(parent)));
  if (isPreloading) Keep(view);
  co_return view;
}

Task<Ref<AUIView>> Instantiator::GetView(Ptr<AAssetConfig> config, Ref<Transform> parent) {
  const std::string key = config->Key();
  const auto kept = _preservedViews.find(key);
  Ref<AUIView> view = kept != _preservedViews.end() ? kept->second : Ref<AUIView>();
  if (!view || view->IsDying()) view = co_await InternalLoad(config, std::move(parent));
  if (!view) {
    throw InvalidCastError("Could not instantiate and cast view " + key + " to " + TypeInfoOf<AUIView>().FullName());
  }
  if (view->IsDying()) throw CancelledError();  // the screens were reset while it loaded
  view->shouldShow = true;
  view->InternalInitialize(config, _uiService, _sessionTracker);
  // This is how a popup in use is withheld from the next request, while a reusable page or HUD is
  // shared from now on.
  if (IsView<IPopup>(*view)) {
    Forget(*view);
  } else if (config->IsReusable()) {
    _preservedViews[key] = view;
  }
  co_return view;
}

Task<Ref<AUIView>> Instantiator::Prepare(Ref<AUIView> view) {
  const Task<bool> preparation = view->Prepare();
  // Settled waits without throwing, so a failed view is taken back before the second co_await
  // passes the error on. One that is shown is in use elsewhere and stays.
  co_await Settled(preparation);
  if (!view) throw CancelledError();  // it was destroyed meanwhile
  if (!preparation.IsCompletedSuccessfully() && !view->isShown) UnloadView(view);
  view->isOk = co_await preparation;
  co_return view;
}

Task<Ref<AUIView>> Instantiator::InternalLoad(Ptr<AAssetConfig> config, Ref<Transform> parent) {
  co_await NextUpdate();
  if (!parent || parent->Owner().IsDying()) throw CancelledError();  // the screens were reset meanwhile
  co_return co_await AddressableAssetsUtility::InstantiateAssetAsync<AUIView>(config->PrefabAddress(),
                                                                              std::move(parent), false);
}

// --- going ---

void Instantiator::Forget(const AUIView& view) {
  std::erase_if(_preservedViews, [&](const auto& entry) { return entry.second == &view; });
}

void Instantiator::Keep(const Ref<AUIView>& view) {
  // While reusable view 1 under key B hides, a request may load view 2, which takes the key; view
  // 1 then finds it taken and is released.
  Ref<AUIView>& kept = _preservedViews[view->baseConfig->Key()];
  if (!kept) kept = view;
  if (kept != view) Release(view).Forget();  // another one has taken its place meanwhile
}

Task<> Instantiator::HideAndUnload(Ref<AUIView> view) {
  Forget(*view);
  const Task<> hiding = view->Hide();
  hiding.Forget(LogTaskException);
  co_await Settled(hiding);
  // One that failed to hide may still be seen, and others wait for its place.
  hiding.IsCompletedSuccessfully() ? UnloadView(view) : Release(view).Forget();
}

void Instantiator::UnloadView(const Ref<AUIView>& view) {
  if (!view) return;
  // Out first and then perhaps back in through Keep, so a preloaded view that isn't reusable
  // leaves the map too.
  Forget(*view);
  view->Withdraw();
  view->baseConfig->IsReusable() ? Keep(view) : Release(view).Forget();
}

Task<> Instantiator::Release(Ref<AUIView> view) {
  // Goes in steps over frames: dispose and switch off with the next update, destroy a frame later.
  co_await NextUpdate();
  if (!view) co_return;
  view->Dispose();
  view->Owner().SetActive(false);
  co_await NextFrame();
  if (view) Destroy(&view->Owner());
}

}  // namespace vantor

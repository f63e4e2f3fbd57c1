/*
 * Keeps one view per model and reuses views by id from build to build. Run checks the request,
 * then RunAlone waits its turn at a gate, removes views whose models are gone and starts
 * InitializeItem for all models together. That takes the old view or copies a template found by
 * FindPrefab, and hands it the model. When all are done, the views are put in order and the
 * layouts rebuilt. Lookups by id go through the same _views, which builds change.
 */
#include "ui/lists/ListView.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "core/services/Implementers.h"
#include "engine/interface/Layout.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void AListItemView::Describe(TypeBuilder& type) { type.Class<AListItemView>().Base<Component>(); }

bool AListItemView::IsMatching(std::string_view id) const {
  const IListItemModel* model = ShownModel();
  return model != nullptr && id.starts_with(model->Id());
}

bool AListItemView::IsShowing(const IListItemModel& model) const {
  const IListItemModel* shown = ShownModel();
  return shown != nullptr && shown->Id() == model.Id();
}

void AListViewController::Dispose() {
  for (const View& view : _views) {
    if (view) view->Dispose();
  }
  // The member is emptied before the gate is disposed of, so a later build makes itself a new one.
  if (_gate) std::exchange(_gate, nullptr)->Dispose();
}

AListViewController::View AListViewController::FindView(std::string_view id) const {
  const auto found = std::ranges::find_if(_views, [&](const View& view) { return view && view->IsMatching(id); });
  return found != _views.end() ? *found : View();
}
bool AListViewController::HasMatch(std::string_view id) const { return static_cast<bool>(FindView(id)); }
Ref<RectTransform> AListViewController::GetRectTransform(std::string_view id) const {
  const View view = FindView(id);
  return view ? view->GetRectTransform(id) : Ref<RectTransform>();
}

// --- builds ---

Task<> AListViewController::Run(Build build) {
  // This is no coroutine, so wrong arguments throw at the call itself and not first when somebody
  // awaits the task.
  if (!build.container) {
    throw ArgumentError("Either containerGetter or container must be provided.", "containerGetter");
  }
  if (!build.prefab && !build.address && !build.viewId && build.defaultAddress.empty() && !build.defaultPrefab) {
    throw ArgumentError(
        "Either prefabGetter, prefabAddressGetter, viewIdGetter, defaultPrefabAddress or defaultPrefab must be "
        "provided.",
        "prefabGetter");
  }
  // Shared and constant from here on, because the coroutines of all items read it across their
  // waits, long after the caller's arguments have gone.
  return RunAlone(std::make_shared<const Build>(std::move(build)));
}

Task<> AListViewController::RunAlone(SharedBuild build) {
  if (!_gate) _gate = New<AsyncSemaphore>();
  // Dispose may empty _gate while this build waits, so it holds on to the gate it has entered.
  const Ptr<AsyncSemaphore> gate = _gate;
  co_await gate->WaitAsync();
  // Opens the gate on every way out, also when an item throws; otherwise the builds after this one
  // would never start.
  const Subscription release([gate] { gate->Release(); });

  const auto& models = build->models;
  for (size_t i = 0; i < models.size(); ++i) {
    for (size_t j = i + 1; j < models.size(); ++j) {
      // Duplicates are only logged, and the build goes on. Comparing every pair is cheap enough
      // for some tens of models.
      if (models[i]->Id() == models[j]->Id()) ZelLog::Error("Duplicate id " + models[i]->Id() + " in list");
    }
  }
  std::erase_if(_views, [&](const View& view) {
    if (!view) return true;
    if (std::ranges::any_of(models, [&](const auto& model) { return view->IsShowing(*model); })) return false;
    view->Dispose();
    Destroy(Ref(&view->Owner()));
    return true;
  });

  std::vector<Ref<RectTransform>> containers;
  std::vector<Task<View>> items;
  // InitializeItem adds new views to _views, so the search for old ones goes through a copy that
  // stays as it is.
  const std::vector<View> reusable = _views;
  for (int i = 0; i < static_cast<int>(models.size()); ++i) {
    const Ref<RectTransform> container = build->container(i);
    // Models often share a container, and each is kept once so that its layout is rebuilt once.
    if (std::ranges::find(containers, container) == containers.end()) containers.push_back(container);
    const auto view = std::ranges::find_if(reusable, [&](const View& old) { return old->IsShowing(*models[i]); });
    items.push_back(InitializeItem(build, i, container, view != reusable.end() ? *view : View()));
  }
  const std::vector<View> views = co_await WhenAll(std::move(items));
  // Templates arrive in any order.
  for (size_t i = 0; i < views.size(); ++i) {
    // InitializeItem has set the same index already, but at that time views before it could still
    // be missing. A model without a view leaves its number unused.
    if (views[i]) views[i]->Transform().SetSiblingIndex(static_cast<int>(i));
  }
  for (const auto& container : containers) {
    if (container) RebuildLayout(*container);
  }
}

Task<AListViewController::View> AListViewController::InitializeItem(SharedBuild build, int index,
                                                                    Ref<RectTransform> container, View view) {
  if (!container) co_return View();  // it went before its turn came
  if (!view) {
    const View prefab = co_await FindPrefab(build, index, Ref(&container->Owner()));
    const std::string& id = build->models[index]->Id();
    if (!container) co_return View();  // it went meanwhile
    if (!prefab) {
      ZelLog::Error("No prefab found for model with id " + id);
      co_return View();
    }
    view = SceneObject::Instantiate(*prefab, container.Get());
    view->SetName(prefab->Name() + "_" + id);
    // Noted before its model is set, so that a later build or Dispose finds the view even if the
    // initialization fails.
    _views.push_back(view);
  }
  view->Transform().SetSiblingIndex(index);
  co_await build->initialize(*view, index);
  co_return view;
}

Task<AListViewController::View> AListViewController::FindPrefab(SharedBuild build, int index,
                                                                Ref<SceneObject> container) {
  // A template function settles the matter: if it yields nothing, the default template is taken
  // and no address is tried.
  if (build->prefab) {
    const View prefab = co_await build->prefab(index, container);
    co_return prefab ? prefab : build->defaultPrefab;
  }
  std::string address = build->address ? build->address(index) : "";
  if (address.empty() && build->viewId) {
    const std::string id = build->viewId(index);
    const auto* views = FindImplementer<ITemplatedViews>();
    if (!id.empty() && views != nullptr) address = views->PrefabAddressOf(id);
  }
  if (address.empty()) address = build->defaultAddress;
  if (address.empty()) co_return build->defaultPrefab;
  try {
    const View prefab = co_await AddressableAssetsUtility::LoadPrefabAsync<AListItemView>(address, container);
    // When the container has gone the result no longer matters, so nothing is logged. Otherwise
    // the type is checked too, since the load only asks for an AListItemView while the
    // initialization casts to the list's own view type without a check.
    if (!container || (prefab && build->isView(*prefab))) co_return prefab;
    ZelLog::Error("Load prefab is null: " + address);
  } catch (...) {
    // A failed load is logged and falls through to the default template, so that one bad address
    // doesn't end the whole build.
    ZelLog::Error("Failed to load prefab: " + address);
    ZelLog::Exception(std::current_exception());
  }
  co_return build->defaultPrefab;
}

}  // namespace vantor

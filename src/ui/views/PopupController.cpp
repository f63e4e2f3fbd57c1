/*
 * Shows popups one on top of another and queues the rest in a tree of nodes. The active node holds
 * the popup in front, its parents are those beneath it, and its children wait for their turn.
 * Outside a batch a loaded request leads to ShowNextPopup, which goes down to the first child that
 * loads; closing the front popup takes its node out, moves its children up and shows the next. The
 * background layer follows the topmost shown popup.
 */
#include "ui/views/PopupController.h"

#include <ranges>

#include "core/log/ZelLog.h"
#include "engine/base/Waits.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/scene/SceneObject.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/Instantiator.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UiAnalyticsController.h"

namespace vantor {

using namespace engine;

namespace {

constexpr float kDimming = 0.7f, kFadeSeconds = 0.2f;

}  // namespace

// --- ConfiguredUIView ---

ConfiguredUIView::ConfiguredUIView(Ptr<AAssetConfig> config, Ptr<Instantiator> instantiator, Ref<Transform> parent)
    : _config(std::move(config)), _instantiator(std::move(instantiator)), _parent(std::move(parent)) {}

// Loads once; later callers share the task, and with it the same result or failure.
const Task<Ref<AUIView>>& ConfiguredUIView::GetOrInstantiate() {
  if (!_viewTask) _viewTask = Load();
  return _viewTask;
}

Task<Ref<AUIView>> ConfiguredUIView::Load() {
  // Known before it is prepared, so the queue can find the entry by its view in the meantime.
  _view = (co_await _instantiator->GetView(_config, _parent)).Lock();
  const Ref<AUIView> view = co_await _instantiator->Prepare(_view);
  if (const auto popup = As<IPopup>(view)) _prompt = popup->Prompt();
  co_return view;
}

// Empty while the load runs, after it failed, and for a view that isn't a popup.
Ptr<IPopup> ConfiguredUIView::Popup() const {
  if (!_viewTask || !_viewTask.IsCompletedSuccessfully()) return {};
  return As<IPopup>(_viewTask.Result()).Lock();
}

std::string ConfiguredUIView::ToString() const { return _config->Key(); }

// --- the queue ---

PopupController::PopupController(Ref<UIRoot> uiRoot, Ptr<Instantiator> instantiator,
                                 Ptr<UiAnalyticsController> analyticsController)
    : _uiRoot(std::move(uiRoot)),
      _instantiator(std::move(instantiator)),
      _analyticsController(std::move(analyticsController)) {
  _uiRoot->BackgroundLayer()->Owner().SetActive(false);
}

void PopupController::Reset() {
  for (Node node = _activeQueuePopup; node; node = node->Parent) node->Clear();
  _activeQueuePopup = _popupsQueueTreeRoot;
}

// Takes matching entries out of the active node, its parents and their children. Children of a
// removed node go to the front of its parent's: with X active over the root, Y and Z waiting in X
// and W in the root, removing X leaves the root active with Y, Z, W. The root has no item and so
// stays.
template <class Test>
void PopupController::RemoveEntries(const Test& test) {
  for (Node* link = &_activeQueuePopup; *link;) {
    const Node node = *link;
    std::erase_if(node->Children, [&](const Node& child) { return test(*child->Item); });
    if (!node->Item || !test(*node->Item)) {
      link = &node->Parent;
      continue;
    }
    *link = node->Parent;
    for (const Node& child : node->Children) child->Parent = node->Parent;
    node->Parent->Children.insert(node->Parent->Children.begin(), node->Children.begin(), node->Children.end());
  }
}

Task<Ref<AUIView>> PopupController::LoadPopup(Ptr<AAssetConfig> config, bool isPreloading) {
  return _instantiator->LoadView(std::move(config), _uiRoot->PopupsHolder(), isPreloading);
}

Task<Ptr<ConfiguredUIView>> PopupController::EnqueuePopupAsync(Ptr<AAssetConfig> config) {
  if (!_uiRoot) throw CancelledError();  // the screens were reset meanwhile
  const bool isQueuing = _queuingCounter > 0;
  const Subscription block = isQueuing ? Subscription() : _uiRoot->BlockInput();
  const auto entry = New<ConfiguredUIView>(config, _instantiator, _uiRoot->PopupsHolder());
  // Entered before it loads, so the order is that of the requests and not of the loads.
  _activeQueuePopup->Enqueue(entry);
  co_await Settled(entry->GetOrInstantiate());
  const Ptr<IPopup> popup = entry->Popup();
  if (!popup) RemoveEntries([&](const ConfiguredUIView& other) { return &other == entry.Get(); });
  const Ref<AUIView> view = co_await entry->GetOrInstantiate();  // throws what made it fail
  if (!popup) {
    ZelLog::Error("[PopupsFlow][Enqueuing] Failed to instantiate popup: " + config->Key() + ". It will not be shown.");
    _instantiator->UnloadView(view);
    co_return {};
  }
  popup->SetLayerOrder(0);
  // Shows what is first in line, which needn't be this entry.
  if (!isQueuing) co_await ShowNextPopup();
  co_return entry;
}

Task<Ptr<IPopup>> PopupController::TakeNextPopup() {
  while (HasChildPopups()) {
    // The child becomes active before it has loaded; if it fails, RemoveEntries steps back to the
    // parent and the loop tries the next.
    _activeQueuePopup = _activeQueuePopup->Dequeue();
    const Ptr<ConfiguredUIView> entry = _activeQueuePopup->Item;
    co_await Settled(entry->GetOrInstantiate());
    if (const Ptr<IPopup> popup = entry->Popup()) co_return popup;
    // Whoever asked for it hears of the failure.
    RemoveEntries([&](const ConfiguredUIView& other) { return &other == entry.Get(); });
  }
  co_return {};
}

// Popups that were asked for while the one before it left are on the screen already, and stay on top of it.
void PopupController::BringToFront(const IPopup& popup) {
  std::vector<Ptr<AUIView>> views;
  for (Node node = _activeQueuePopup; node->Item; node = node->Parent) {
    if (node->Item->View().IsAlive()) views.push_back(node->Item->View());
    if (node->Item->View() == &popup) break;
  }
  // From the lower to the upper: with C over B over A and B given, B goes to the front and then C,
  // which leaves A, B, C.
  for (const Ptr<AUIView>& view : std::views::reverse(views)) view->SetLayerOrder(-1);
}

Task<Ptr<IPopup>> PopupController::ShowNextPopup(Ptr<IPopup> leaving) {
  const Ptr<IPopup> next = co_await TakeNextPopup();
  if (leaving) {
    std::vector<TaskBase> ends{TakeOff(leaving)};
    if (!next) ends.push_back(UpdateBackgroundLayer());
    co_await WhenAll(std::move(ends));
  }
  if (!next) co_return {};
  // Closed while it waited, destroyed, or refused by its own preparation: its waiter is told no,
  // and EndPopup goes on to the one after it.
  if (!next.IsAlive() || !next->isOk || !next->shouldShow) {
    next->EndWait(false);
    co_await EndPopup(next);
    co_return next;
  }
  BringToFront(*next);
  _currentPopup = next;
  _currentPopupConfig = next->baseConfig;
  _analyticsController->TrackShowPopupEvent(*next);
  // Show is started first, so FindTop looks at the popup after that.
  co_await WhenAll({next->Show(), UpdateBackgroundLayer()});
  co_return next;
}

// --- closing ---

void PopupController::SetPopupAsClosed(const IPopup& popup) {
  _activeQueuePopup->IsInQueue([&](ConfiguredUIView& entry) {
    if (entry.View() != &popup) return false;
    entry.isClosed = true;
    return true;
  });
}

Task<Ptr<IPopup>> PopupController::ClosePopup(Ptr<IPopup> popup) {
  // EndPopup clears shouldShow at once, so a second close ends here with an empty result.
  return popup->shouldShow ? EndPopup(std::move(popup)) : Task<Ptr<IPopup>>::From();
}

Task<Ptr<IPopup>> PopupController::EndPopup(Ptr<IPopup> popup) {
  popup->shouldShow = false;
  // Asked before the removal, which moves the active node. A popup that isn't in front is just
  // taken off, and nothing new is shown.
  const bool isOnTop = IsPopupShown() && _activeQueuePopup->Item->View() == popup;
  RemoveEntries([&](const ConfiguredUIView& entry) { return entry.View() == popup; });
  if (isOnTop) co_return co_await ShowNextPopup(popup);
  co_await TakeOff(popup);
  co_return {};
}

Task<> PopupController::TakeOff(Ptr<IPopup> popup) {
  if (!popup.IsAlive() || popup->IsDying()) co_return;
  co_await _instantiator->HideAndUnload(popup);
  if (!popup.IsAlive()) co_return;
  popup->SetLayerOrder(0);
  _analyticsController->TrackHidePopupEvent(*popup);
}

void PopupController::PopupDestroyed(IPopup& popup) {
  if (!_uiRoot || _uiRoot->IsDying()) return;
  // The queue still has to move on; TakeOff skips the dying view itself.
  ClosePopup(&popup).Forget();
}

Task<> PopupController::WaitForFirstChildPopupToBeReady() {
  if (HasChildPopups()) co_await Settled(_activeQueuePopup->Peek()->Item->GetOrInstantiate());
}

// --- batches ---

Task<> PopupController::FinishQueuingPopups() {
  if (_queuingCounter <= 0) co_return;
  --_queuingCounter;
  std::vector<Ptr<ConfiguredUIView>> entries;
  for (const Node& child : _activeQueuePopup->Children) entries.push_back(child->Item);
  if (entries.empty()) co_return;
  std::vector<TaskBase> prompts;
  for (const Ptr<ConfiguredUIView>& entry : entries) {
    co_await Settled(entry->GetOrInstantiate());
    if (entry->Prompt()) prompts.push_back(entry->Prompt());
  }
  // With nested batches the last to finish shows: from a count of 2 the first call leaves 1 and
  // shows nothing, the second leaves 0.
  if (_queuingCounter == 0 && _uiRoot) {  // or the screens were reset meanwhile
    const Subscription block = _uiRoot->BlockInput();
    co_await ShowNextPopup();
  }
  for (const TaskBase& prompt : prompts) co_await Settled(prompt);
}

// --- the background ---

Ptr<AUIView> PopupController::FindTop() const {
  for (Node node = _activeQueuePopup; node->Item; node = node->Parent) {
    const Ptr<AUIView>& view = node->Item->View();
    if (view.IsAlive() && view->isShown) return view;
  }
  return {};
}

Task<> PopupController::UpdateBackgroundLayer() {
  const Ref<Image> layer = _uiRoot->BackgroundLayer();
  const Ptr<AUIView> top = FindTop();
  if (top) {
    const int from = layer->Transform().SiblingIndex(), place = top->Transform().SiblingIndex();
    // Puts the layer just beneath the top popup. Taking it out from below shifts the popup down by
    // one: from 0 with the popup at 2 it goes to 1; from 3 with the popup at 1 it goes to 1, and
    // the popup moves to 2.
    layer->Transform().SetSiblingIndex(from < place ? place - 1 : place);
  } else if (_activeQueuePopup->IsInQueue([](const ConfiguredUIView& entry) { return !entry.isClosed; })) {
    co_return;  // the next one comes as soon as those that hand on to it have gone
  }
  if (std::exchange(_shouldBackgroundLayerBeActive, static_cast<bool>(top)) == static_cast<bool>(top)) co_return;
  if (!layer->Owner().IsActiveSelf()) layer->SetAlpha(0);
  layer->Owner().SetActive(true);
  co_await FadeBackgroundLayer(top ? kDimming : 0);
  // Another popup may have come during the fade and want the layer on.
  if (!top && layer && !_shouldBackgroundLayerBeActive) layer->Owner().SetActive(false);
}

// From where it is, in real time.
Task<> PopupController::FadeBackgroundLayer(float alpha) {
  Image& layer = *_uiRoot->BackgroundLayer();
  KillTweens(layer);
  co_await Settled(TweenAlpha(layer, alpha, kFadeSeconds).SetUnscaled().Done());
}

// --- questions ---

bool PopupController::IsPopupInQueue(std::string_view popupKey) const {
  return _activeQueuePopup->IsInQueue(
      [&](const ConfiguredUIView& entry) { return !entry.isClosed && entry.ToString() == popupKey; });
}

std::string PopupController::GetStateDescription() const {
  // The root has no parent, and a missing node reads as empty.
  const auto describe = [](const Node& node) {
    return node && node->Count() > 0 ? node->GetStateDescription(1) : " Empty";
  };
  return "Active Queue :" + describe(_activeQueuePopup) + "\nParent Queue :" + describe(_activeQueuePopup->Parent) +
         "\nRoot Queue :" + describe(_popupsQueueTreeRoot);
}

}  // namespace vantor

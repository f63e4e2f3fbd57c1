#pragma once

#include "ui/views/AUIView.h"
#include "ui/views/QueueTree.h"

namespace vantor {

class Instantiator;
class UiAnalyticsController;
class UIRoot;

// A popup that somebody asked for.
class ConfiguredUIView : public engine::Shared {
 public:
  ConfiguredUIView(engine::Ptr<AAssetConfig> config, engine::Ptr<Instantiator> instantiator,
                   engine::Ref<engine::Transform> parent);

  // Loads the view at the first call.
  const engine::Task<engine::Ref<AUIView>>& GetOrInstantiate();
  // The popup once it's loaded; none before, and when the load failed or brought something else.
  engine::Ptr<IPopup> Popup() const;
  // The view from its load on, also after its end.
  const engine::Ptr<AUIView>& View() const noexcept { return _view; }
  // What the popup is closed with, from its preparation on. It can't be asked any more once it serves somebody else.
  const engine::TaskBase& Prompt() const noexcept { return _prompt; }
  std::string ToString() const;

  bool isClosed = false;

 private:
  engine::Task<engine::Ref<AUIView>> Load();

  engine::Ptr<AAssetConfig> _config;
  engine::Ptr<Instantiator> _instantiator;
  engine::Ref<engine::Transform> _parent;
  engine::Ptr<AUIView> _view;
  engine::TaskBase _prompt;
  engine::Task<engine::Ref<AUIView>> _viewTask;
};

// Decides when each popup comes up, and what follows when it closes. One that is asked for while another is on the
// screen comes at once and lies on top of it. Inside a batch popups are loaded and wait; at the end of the outermost
// batch they come one after another, before those that waited behind the popup on the screen.
class PopupController : public engine::Shared {
 public:
  PopupController(engine::Ref<UIRoot> uiRoot, engine::Ptr<Instantiator> instantiator,
                  engine::Ptr<UiAnalyticsController> analyticsController);
  ~PopupController() override { Reset(); }

  engine::Task<engine::Ref<AUIView>> LoadPopup(engine::Ptr<AAssetConfig> config, bool isPreloading);
  // Ends when the popup is there, or when it waits in a batch. Answers none, after a word to the log, for a view that
  // is no popup.
  engine::Task<engine::Ptr<ConfiguredUIView>> EnqueuePopupAsync(engine::Ptr<AAssetConfig> config);

  void StartQueuingPopups() noexcept { ++_queuingCounter; }
  // Ends when all popups of the batch have closed.
  engine::Task<> FinishQueuingPopups();

  // Hides a popup, brings up what follows and answers that. For popups themselves, which close with a result.
  engine::Task<engine::Ptr<IPopup>> ClosePopup(engine::Ptr<IPopup> popup);
  // It doesn't count as waiting or shown any more.
  void SetPopupAsClosed(const IPopup& popup);
  void PopupDestroyed(IPopup& popup);

  // About the popups that were queued from the one on top and have not come up yet.
  bool HasChildPopups() const { return !_activeQueuePopup->Children.empty(); }
  engine::Task<> WaitForFirstChildPopupToBeReady();

  int PopupCount() const { return _activeQueuePopup->GetTotalCount(); }
  bool IsPopupShown() const { return static_cast<bool>(_activeQueuePopup->Item); }
  bool IsPopupInQueue(std::string_view popupKey) const;
  std::string GetStateDescription() const;

  // The popup that came up last, also after it has gone, and what it was shown with.
  const engine::Ref<IPopup>& CurrentPopup() const noexcept { return _currentPopup; }
  const engine::Ptr<AAssetConfig>& CurrentPopupConfig() const noexcept { return _currentPopupConfig; }

  void Reset();

 private:
  using Node = QueueTree<ConfiguredUIView>::Node;

  // Takes the popup off that leaves, if any, and brings up the first one that waits behind the active node.
  engine::Task<engine::Ptr<IPopup>> ShowNextPopup(engine::Ptr<IPopup> leaving = {});
  engine::Task<engine::Ptr<IPopup>> TakeNextPopup();
  void BringToFront(const IPopup& popup);
  // Takes a popup out of the queue and off the screen. Closing one that lies below others brings up nothing.
  engine::Task<engine::Ptr<IPopup>> EndPopup(engine::Ptr<IPopup> popup);
  engine::Task<> TakeOff(engine::Ptr<IPopup> popup);
  // What waited behind a node that goes comes next behind its parent.
  template <class Test>
  void RemoveEntries(const Test& test);

  // The popup that players look at; none when all of them leave.
  engine::Ptr<AUIView> FindTop() const;
  // It lies behind that popup, and goes with the last one.
  engine::Task<> UpdateBackgroundLayer();
  engine::Task<> FadeBackgroundLayer(float alpha);

  engine::Ref<UIRoot> _uiRoot;
  engine::Ptr<Instantiator> _instantiator;
  engine::Ptr<UiAnalyticsController> _analyticsController;
  Node _popupsQueueTreeRoot = engine::New<QueueTree<ConfiguredUIView>>();
  Node _activeQueuePopup = _popupsQueueTreeRoot;  // of the popup on top, or the root
  int _queuingCounter = 0;                        // open batches
  bool _shouldBackgroundLayerBeActive = false;
  engine::Ref<IPopup> _currentPopup;
  engine::Ptr<AAssetConfig> _currentPopupConfig;
};

}  // namespace vantor

#pragma once

#include "engine/base/Semaphore.h"
#include "engine/scene/Component.h"

namespace vantor {
class SessionTrackerService;

class AAssetConfig;
class UIService;

// The root component of everything that the UI service shows. A view fills itself from its configuration in Activate
// and undoes that in Deactivate; it is prepared so for each use, and shown afterwards. Concrete views derive from the
// animated bases in Views.h, and call them where they override OnWake or OnDestroy.
//
// Over its life it hears: InitializeAnimation when its object is made; for each use Deactivate, Activate, the show
// animation, OnShowEnded; then the hide animation, OnHideEnded, Deactivate. One that is reused stays awake in between.
class AUIView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Ref<UIService> uiService;
  engine::Ref<SessionTrackerService> sessionTrackerService;
  engine::Ptr<AAssetConfig> baseConfig;  // of the present use

  bool shouldShow = false;       // from each load until the view is closed
  bool isOk = false;             // whether its last activation lets it be shown; only popups ask
  bool isShown = false;          // from the beginning of Show to that of Hide
  int showPlaytimeDuration = 0;  // whole seconds of play time that it was shown the last time
  int totalPlaytimeWhenShown = 0;

  virtual void InternalInitialize(engine::Ptr<AAssetConfig> config, engine::Ref<UIService> ui,
                                  engine::Ref<SessionTrackerService> sessionTracker);
  // Makes it ready to be shown, one caller at a time. Answers what Activate did.
  engine::Task<bool> Prepare();
  // The same for another configuration, while it's on the screen.
  engine::Task<bool> UpdateView(engine::Ptr<AAssetConfig> newConfig);
  // They end with their animations. A shown view isn't shown again, and a hidden one not hidden.
  engine::Task<> Show();
  engine::Task<> Hide();
  // Its place among its siblings; a negative one is the last, on top of all.
  void SetLayerOrder(int order);
  // Undoes an activation that no hide has undone.
  void Withdraw();
  // Nobody will prepare it any more.
  void Dispose() { _prepareSemaphore->Dispose(); }

  void OnWake() override { InitializeAnimation(); }

 protected:
  virtual void InitializeAnimation() = 0;  // leaves the view hidden
  virtual engine::Task<> DoShowAnimation() = 0;
  virtual engine::Task<> DoHideAnimation() = 0;

  // Listens to an event for the present use, from Activate on: Listen(_ok->OnClick, this, &QuitPopup::Quit).
  template <class TEvent, class... Target>
  void Listen(TEvent& event, Target&&... target) {
    KeepForUse(event.Subscribe(std::forward<Target>(target)...));
  }
  // Ends with the present use, before Deactivate.
  void KeepForUse(engine::Subscription subscription) { _forUse.push_back(std::move(subscription)); }
  void StopListening() { _forUse.clear(); }

  // Players can't touch anything until it has ended. So it never waits for the answer of a popup: ask in OnShowEnded.
  virtual engine::Task<bool> Activate() { return engine::Task<bool>::From(true); }
  virtual void Deactivate() {}  // also comes without an activation
  virtual void OnShowEnded() {}
  virtual void OnHideEnded() {}
  virtual AAssetConfig& ShownConfig() const { return *baseConfig; }

 private:
  engine::Task<bool> Prepare(engine::Ptr<AAssetConfig> newConfig);
  engine::Task<> RunHide();
  void RunDeactivate();

  engine::Ptr<engine::AsyncSemaphore> _prepareSemaphore = engine::New<engine::AsyncSemaphore>();
  bool _isActivated = false;
  std::vector<engine::Subscription> _forUse;
  engine::Task<> _hiding;
};

// What a view is made from: the configuration class that it names as T::Config, and any for those that name none.
template <class T>
struct ConfigFor {
  using Type = AAssetConfig;
};
template <class T>
  requires requires { typename T::Config; }
struct ConfigFor<T> {
  using Type = typename T::Config;
};
template <class T>
using ConfigOf = engine::Ptr<typename ConfigFor<T>::Type>;

// Whether a view is of the class that a caller expects.
using ViewTest = bool (*)(const AUIView& view);
template <class T>
bool IsView(const AUIView& view) {
  return dynamic_cast<const T*>(&view) != nullptr;
}

// The three kinds of views. There is one page at a time; HUDs lie over it, as many as there are.
class IPage : public AUIView {
 public:
  static void Describe(engine::TypeBuilder& type);
};
class IHUD : public AUIView {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// Popups queue, and are closed by themselves.
class IPopup : public AUIView {
 public:
  static void Describe(engine::TypeBuilder& type);

  // For its close button and the like.
  virtual void CloseUnanswered() = 0;
  // Ends when the popup has gone and the next one, if any, is there. Cancelled when its object was destroyed instead.
  virtual engine::Task<> WaitForClose() = 0;
  // The result of the present use.
  virtual engine::TaskBase Prompt() const = 0;
  // For a popup that nobody closes: those who wait get the default result, or are cancelled.
  virtual void EndWait(bool isCancelled) = 0;

  void OnDestroy() override;

 protected:
  // Hands the screen on: first to the popups that were queued from this one, then to those behind it.
  engine::Task<> Leave();
  bool IsLeaving() const noexcept { return _isLeaving; }
  void StayFromNowOn() noexcept { _isLeaving = false; }

 private:
  bool _isLeaving = false;
};

}  // namespace vantor

#pragma once

#include <functional>

#include "core/services/Service.h"
#include "ui/views/HUDController.h"
#include "ui/views/PageController.h"
#include "ui/views/PopupController.h"

namespace vantor {
class MainThreadExecutor;

class AnalyticsObject;
class AnalyticsService;

// The one way by which screens come and go: one page, HUDs over it, and popups that queue and answer.
//
//   co_await ui->SetPageAsync<MarketPage>(engine::New<MarketPage::Config>());
//   if (co_await ui->PromptPopupAsync<QuitPopup>(engine::New<QuitPopup::Config>())) ...
//
// A view is named by its class and made from a configuration of its own class. The forms that answer nothing log their
// failures, and call back when they have succeeded.
class UIService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  template <class T>
  using Callback = std::function<void(engine::Ref<T>)>;
  static void Describe(engine::TypeBuilder& type);
  UIService();
  ~UIService() override;

  // --- pages: a new one takes the place of the old one ---

  template <class T = AUIView>
  engine::Task<engine::Ref<T>> SetPageAsync(ConfigOf<T> config) {
    return As<T>(_pageController->SetPageAsync(std::move(config), &IsView<T>));
  }
  template <class T = AUIView>
  void SetPage(ConfigOf<T> config, Callback<T> onLoaded = {}) {
    Start(SetPageAsync<T>(std::move(config)), std::move(onLoaded));
  }
  // These load and prepare a view without showing it, and keep it for its next use.
  template <class T = AUIView>
  engine::Task<engine::Ref<T>> PreloadPageAsync(ConfigOf<T> config) {
    return As<T>(_pageController->LoadPage(std::move(config), true));
  }
  engine::Task<> HidePageAsync() { return _pageController->HidePageAsync(); }
  void HidePage(std::function<void()> onDone = {});
  const engine::Ref<AUIView>& GetCurrentPage() const { return _pageController->CurrentPage(); }
  engine::Event<void(const engine::Ref<IPage>&)> OnPageChanged;

  // --- HUDs: below the popups, or above them ---

  // Ends when the HUD is there, not when its animation has ended.
  template <class T = AUIView>
  engine::Task<engine::Ref<T>> ShowHUDAsync(ConfigOf<T> config, bool usePopupHudsLayer = false) {
    return As<T>(_hudController->ShowHUDAsync(std::move(config), usePopupHudsLayer, &IsView<T>));
  }
  template <class T = AUIView>
  void ShowHUD(ConfigOf<T> config, bool usePopupHudsLayer = false, Callback<T> onLoaded = {}) {
    Start(ShowHUDAsync<T>(std::move(config), usePopupHudsLayer), std::move(onLoaded));
  }
  template <class T = AUIView>
  engine::Task<engine::Ref<T>> PreloadHUDAsync(ConfigOf<T> config, bool usePopupHudsLayer = false) {
    return As<T>(_hudController->LoadHUD(std::move(config), usePopupHudsLayer, true));
  }
  engine::Task<> HideHUDAsync(engine::Ref<AUIView> hud) { return _hudController->HideHUDAsync(std::move(hud)); }
  void HideHUD(engine::Ref<AUIView> hud, std::function<void()> onDone = {});

  // --- popups: see PopupController ---

  template <class T = IPopup>
  engine::Task<engine::Ref<T>> EnqueuePopupAsync(ConfigOf<T> config) {
    const engine::Ptr<ConfiguredUIView> entry = co_await Popups().EnqueuePopupAsync(std::move(config));
    co_return entry ? engine::Ref<T>(engine::As<T>(entry->View())) : engine::Ref<T>();
  }
  template <class T = IPopup>
  void EnqueuePopup(ConfigOf<T> config, Callback<T> onPopupLoaded = {}) {
    Start(EnqueuePopupAsync<T>(std::move(config)), std::move(onPopupLoaded));
  }
  template <class T = AUIView>
  engine::Task<engine::Ref<T>> PreloadPopupAsync(ConfigOf<T> config) {
    return As<T>(Popups().LoadPopup(std::move(config), true));
  }
  // What the popup is closed with.
  template <class TPopup>
  engine::Task<typename TPopup::Result> PromptPopupAsync(ConfigOf<TPopup> config) {
    using Result = typename TPopup::Result;
    ++_questionCount;
    const engine::Ptr<ConfiguredUIView> entry = co_await Popups().EnqueuePopupAsync(std::move(config));
    if (engine::As<TPopup>(entry->View())) {
      co_return co_await engine::Task<Result>(engine::As<engine::TaskResult<Result>>(entry->Prompt().State()));
    }
    co_await engine::Settled(entry->Prompt());
    co_return Result();
  }

  // Popups that are asked for in between come one after another. The task ends when all of them have closed. PopupBatch
  // finishes by itself.
  void StartQueuingPopups() { Popups().StartQueuingPopups(); }
  engine::Task<> FinishQueuingPopups() { return Popups().FinishQueuingPopups(); }
  int GetPopupCount() const { return Popups().PopupCount(); }
  // Whether a popup with the key of such a configuration waits or is on the screen.
  bool IsPopupInQueue(std::string_view popupKey) const { return Popups().IsPopupInQueue(popupKey); }

  // --- for the framework ---

  PopupController& Popups() const { return *_popupController; }
  int QuestionCount() const noexcept { return _questionCount; }  // since the start
  void TriggerOnPageChanged(const engine::Ref<AUIView>& page);
  // Adds the page and the popup that players see to each analytics event.
  void SetEventContext(AnalyticsObject& analyticsObject);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  template <class T, class Loaded>
  static engine::Task<engine::Ref<T>> As(engine::Task<Loaded> task) {
    co_return engine::Ref<T>(engine::As<T>(co_await std::move(task)));
  }
  template <class T>
  static void Start(engine::Task<engine::Ref<T>> task, Callback<T> callback) {
    Bridge(std::move(task), std::move(callback)).Forget();
  }
  template <class T>
  static engine::Task<> Bridge(engine::Task<engine::Ref<T>> task, Callback<T> callback) {
    const engine::Ref<T> view = co_await task;
    if (callback) callback(view);
  }

  engine::Ref<AnalyticsService> _analyticsService;
  engine::Ref<MainThreadExecutor> _mainThreadExecutor;
  engine::Ref<UIRoot> _uiRoot;
  engine::Ptr<PopupController> _popupController;
  engine::Ptr<PageController> _pageController;
  engine::Ptr<HUDController> _hudController;
  int _questionCount = 0;
};

// While it lives, popups that are asked for are loaded and wait; then they come one after another.
class PopupBatch {
 public:
  explicit PopupBatch(engine::Ref<UIService> uiService) : _uiService(std::move(uiService)) {
    _uiService->StartQueuingPopups();
  }
  PopupBatch(const PopupBatch&) = delete;
  PopupBatch& operator=(const PopupBatch&) = delete;
  ~PopupBatch() { Finish().Forget(); }

  // Before it goes, for those who wait until all of them have closed.
  engine::Task<> Finish() {
    const engine::Ref<UIService> uiService = std::exchange(_uiService, {});
    return uiService ? uiService->FinishQueuingPopups() : engine::Task<>::From();
  }

 private:
  engine::Ref<UIService> _uiService;
};

}  // namespace vantor

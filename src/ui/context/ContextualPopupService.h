#pragma once

#include <map>

#include "ui/context/GameContextService.h"

namespace vantor {
class AAssetConfig;
class UIService;

// Keeps popups until the player is in another part of the game:
//
//   popups->EnqueuePopupForContext(EGameContext::META, engine::New<NewChapterPopup::Config>(chapter));
class ContextualPopupService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The popup is queued the next time that the context is set, those of a higher priority first. No configuration does
  // nothing.
  void EnqueuePopupForContext(EGameContext context, engine::Ptr<AAssetConfig> config, int priority = 0);
  bool HasPopupFor(EGameContext context) const { return _requests.contains(context); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  // The highest priority first.
  using Requests = std::multimap<int, engine::Ptr<AAssetConfig>, std::greater<>>;
  void OnContextChanged(EGameContext newContext);

  std::map<EGameContext, Requests> _requests;
  engine::Ref<GameContextService> _gameContextService;
  engine::Ref<UIService> _uiService;
};

}  // namespace vantor

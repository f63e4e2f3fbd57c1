#pragma once

#include "core/services/ServicesManager.h"
#include "run/completion/EndGamePageConfig.h"
#include "ui/views/Views.h"

namespace vantor {

class AEndGameSubPage;
class EventDispatcherService;
class GameplayService;
class IToken;
class SimulationService;

// The end of a run, which stands still behind it: the delivery, the question whether to go on, or the defeat.
class EndGamePage : public ZelTweenAnimatedPageView<EndGamePageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;
  engine::Task<> DoShowAnimation() override;
  engine::Task<> DoHideAnimation() override;

 private:
  const engine::Ref<AEndGameSubPage>& GetSuitablePagePrefab() const;

  engine::Ref<AEndGameSubPage> _revivePagePrefab, _victoryPagePrefab, _finalePagePrefab, _defeatPagePrefab;
  engine::Ref<engine::Transform> _content;
  CachedService<SimulationService> _simulationService;
  CachedService<GameplayService> _gameplayService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  engine::Ptr<IToken> _pauseToken;
  engine::Ref<AEndGameSubPage> _openedPage;
};

}  // namespace vantor

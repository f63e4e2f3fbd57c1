#pragma once

#include "framework/events/EventSubscriptions.h"
#include "screens/hud/CastAbilityButton.h"

namespace vantor {

class EntityService;
class GameContextService;
class RequirementsService;
class TutorialService;

// Tells what happens in a run to those who wait for it, such as tutorials, as static requirements of these names. All
// of them are off again when the run is over.
class RunMoments : public engine::Component {
 public:
  static constexpr const char* kCardsShown = "cards_shown";          // those of a suitcase can be taken
  static constexpr const char* kSuitcaseOpened = "suitcase_opened";  // they have been
  static constexpr const char* kBurrsAboard = "burrs_aboard";        // the first ability is ready, and worth its steam
  static constexpr const char* kTrickUsed = "trick_used";  // an ability was cast, and no cards lie over the run
  static void Describe(engine::TypeBuilder& type);

  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  void Tell(const char* moment, bool isSo);
  void TellEnd();
  void FollowCards();
  static bool CanCardsBeTaken();
  bool IsTrickReady() const;
  bool AreBurrsAboard();
  void OnAbilityUsed(const AnalyticsAbilityUsedEvent&);

  int _burrs = 5;
  float _distance = 9;   // metres from the middle of a wagon, as far as a whistle reaches
  float _runIsSeen = 4;  // seconds that a run speaks for itself
  // So many seconds after a suitcase was opened, its cards are in their places; after it was closed, so is a new wagon.
  // A trick is to be seen before anybody speaks about it.
  float _cardsArrive = 0.4f, _wagonArrives = 1.5f, _trickIsSeen = 1.2f;
  bool _areCardsShown = false;
  double _secondsSoFar = 0, _secondsOfRun = 0;
  std::optional<double> _secondsSinceTrick;
  std::map<std::string_view, bool> _told;
  CachedService<RequirementsService> _requirementsService;
  CachedService<TutorialService> _tutorialService;
  CachedService<EntityService> _entityService;
  CachedService<GameContextService> _gameContextService;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor

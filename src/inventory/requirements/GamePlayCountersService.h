/*
 * Holds won and lost games per counter id, along with the listeners to tell when they change.
 * Owners register a counter and a listener under the same id, FinishGame feeds all counters at
 * once, and a reset sets one of them back to zero.
 */
#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class GamePlayCounter {
 public:
  explicit GamePlayCounter(std::string id) : _id(std::move(id)) {}
  const std::string& Id() const { return _id; }
  int NbGamesWon() const { return _nbGamesWon; }
  int NbGamesLost() const { return _nbGamesLost; }
  // Derived, so it can't disagree with the two counts.
  int NbGamesPlayed() const { return _nbGamesWon + _nbGamesLost; }

 private:
  // Lets the service alone change the counts; others only read them.
  friend class GamePlayCountersService;
  std::string _id;
  int _nbGamesWon = 0, _nbGamesLost = 0;
};

// Counts finished games, since the start or since something that resets a counter, such as an advertisement.
class GamePlayCountersService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void FinishGame(bool hasWon);
  bool IsLastGameWon() const { return _isLastGameWon; }
  // Raises no event, but the next FinishGame compares its result with this one.
  void SetIsLastGameWon(bool isWon) { _isLastGameWon = isWon; }
  engine::Event<void()> OnLastGameStatusChanged;

  void RegisterCounter(const std::string& counterId);
  // The pointer leads into the map, so don't keep it beyond a ResetService.
  const GamePlayCounter* TryGetCounter(std::string_view counterId) const;  // none, after a word to the log
  void ResetCounter(std::string_view counterId);

  // The same listener is held once.
  using Listener = engine::Delegate<void()>;
  void RegisterToGameCounterChanged(const std::string& counterId, const Listener& listener);
  void UnregisterFromGameCounterChanged(std::string_view counterId, const Listener& listener);

 private:
  void NotifyChange(std::string_view counterId) const;

  OrderedMap<std::string, GamePlayCounter> _counters;
  // Kept apart from the counters, so a listener can be registered before its counter.
  OrderedMap<std::string, std::vector<Listener>> _listeners;
  bool _isLastGameWon = false;
};

}  // namespace vantor

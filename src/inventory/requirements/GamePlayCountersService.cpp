/*
 * Adds each finished game to all registered counters and tells their listeners. The numbers are
 * changed first and listeners called afterwards, from copies, because a listener may call back
 * into the service and change the very maps being walked.
 */
#include "inventory/requirements/GamePlayCountersService.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"

namespace vantor {

void GamePlayCountersService::Describe(engine::TypeBuilder& type) {
  type.Class<GamePlayCountersService>("Zelkor.Requirements.GamePlayCountersService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> GamePlayCountersService::AsyncInit() {
  co_return ServiceInitializationResponse::Success;
}

void GamePlayCountersService::ResetService() {
  // Listeners go with the counters, so both must be registered again. The result of the last game
  // and the subscribers to its event stay.
  _counters.clear();
  _listeners.clear();
}

void GamePlayCountersService::FinishGame(bool hasWon) {
  // The flag is updated before anyone is told. As it starts as false, a first game that is lost is
  // no change.
  const bool isChange = std::exchange(_isLastGameWon, hasWon) != hasWon;
  std::vector<std::string> ids;  // listeners may register others, or reset everything
  for (auto& [id, counter] : _counters) {
    ++(hasWon ? counter._nbGamesWon : counter._nbGamesLost);
    ids.push_back(id);
  }
  // Starts only when all counters are up to date, so a listener that reads another counter finds
  // this game in it.
  for (const std::string& id : ids) NotifyChange(id);
  if (isChange) OnLastGameStatusChanged.Raise();
}

void GamePlayCountersService::RegisterCounter(const std::string& counterId) {
  _counters.try_emplace(counterId, counterId);
}

const GamePlayCounter* GamePlayCountersService::TryGetCounter(std::string_view counterId) const {
  const auto found = _counters.find(counterId);
  if (found != _counters.end()) return &found->second;
  ZelLog::Error("Couldn't find counter with id " + std::string(counterId));
  return nullptr;
}

void GamePlayCountersService::ResetCounter(std::string_view counterId) {
  // The lookup logs an unknown id but gives only const access, hence the second lookup below.
  if (TryGetCounter(counterId) == nullptr) return;
  GamePlayCounter& counter = _counters.at(counterId);
  counter._nbGamesWon = counter._nbGamesLost = 0;
  NotifyChange(counterId);
}

void GamePlayCountersService::RegisterToGameCounterChanged(const std::string& counterId, const Listener& listener) {
  std::vector<Listener>& listeners = _listeners[counterId];
  if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(listener);
}

void GamePlayCountersService::UnregisterFromGameCounterChanged(std::string_view counterId, const Listener& listener) {
  if (const auto found = _listeners.find(counterId); found != _listeners.end()) std::erase(found->second, listener);
}

// The first listener that fails ends the round.
void GamePlayCountersService::NotifyChange(std::string_view counterId) const {
  const auto found = _listeners.find(counterId);
  if (found == _listeners.end()) return;
  try {
    // Works on a copy, so listeners may come and go meanwhile; one removed during the round is
    // still called in it.
    for (const auto listeners = found->second; const Listener& listener : listeners) listener();
  } catch (...) {
    // The failure stops here, so FinishGame goes on to the next counter.
    ZelLog::Exception(std::current_exception());
  }
}

}  // namespace vantor

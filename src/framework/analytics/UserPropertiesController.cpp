/*
 * Holds the player's properties, stores them after a change, and raises them for the providers
 * once the centre may send. Changes during one wait share its trigger.
 */
#include "framework/analytics/UserPropertiesController.h"

#include "framework/analytics/StringHarmonization.h"

namespace vantor {

using engine::Task;

void UserPropertiesController::Start() {
  _userProperties = _dataCache->GetObject<UserProperties>(_dataCacheKey);
  if (!_userProperties) _userProperties = engine::New<UserProperties>();
  TriggerUserPropertyOnceWhenReady().Forget();
}

Task<> UserPropertiesController::Send(std::string key, ParameterValue value) {
  key = ToLowerSnakeCase(std::move(key));
  if (!AddParameter(_userProperties->Parameters(), key, value)) co_return;
  _analytics->NormalizeUserProperty(*_userProperties);
  _dataCache->SetObject(_dataCacheKey, _userProperties);
  co_await TriggerUserPropertyOnceWhenReady();
}

Task<> UserPropertiesController::TriggerUserPropertyOnceWhenReady() {
  if (_waitingTrigger) return _waitingTrigger;
  const Task<> trigger = TriggerWhenReady();
  // A trigger that completed at once must not be kept. It has already cleared the field, and
  // keeping it would make later changes return a finished task and raise nothing.
  if (!trigger.IsCompleted()) _waitingTrigger = trigger;
  return trigger;
}

Task<> UserPropertiesController::TriggerWhenReady() {
  co_await _analytics->WaitToBeReadyToProcess();
  _waitingTrigger = {};  // what changes from now on needs another one
  _analytics->OnUserProperty.Raise(_userProperties);
}

}  // namespace vantor

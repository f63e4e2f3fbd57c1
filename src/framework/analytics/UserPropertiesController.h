#pragma once

#include "core/services/ServicesManager.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

// Keeps what is known of the player, and tells the providers all of it after a change: once for all changes that came
// while nothing could leave.
class UserPropertiesController : public engine::Shared {
 public:
  UserPropertiesController(AnalyticsService& analytics, std::string dataCacheKey)
      : _analytics(&analytics), _dataCacheKey(std::move(dataCacheKey)) {}

  // Tells what is stored.
  void Start();
  engine::Task<> Send(std::string key, ParameterValue value);
  const engine::Ptr<UserProperties>& Properties() const { return _userProperties; }

 private:
  engine::Task<> TriggerUserPropertyOnceWhenReady();
  engine::Task<> TriggerWhenReady();

  engine::Ref<AnalyticsService> _analytics;
  CachedService<DataCacheLocal> _dataCache;
  std::string _dataCacheKey;
  engine::Ptr<UserProperties> _userProperties;
  engine::Task<> _waitingTrigger;
};

}  // namespace vantor

#pragma once

#include "analytics/inhouse/ZelalyticsController.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

namespace vantor {

class AnalyticsObject;
class DataCacheLocal;
class ExponentialBackOffAsync;
enum class AsyncResult;
enum class PUB_SUB_RESPONSE;

// Remembers what is known of the player, and publishes all of it after each change and once in each run.
class ZelalyticsUserPropertiesController : public ZelalyticsController {
 public:
  ZelalyticsUserPropertiesController(engine::Ref<DataCacheLocal> dataCache, engine::Ptr<PubSubClient> client);
  ~ZelalyticsUserPropertiesController() override;
  void Dispose();

  void SetUserProperty(const AnalyticsObject& properties);
  // Publishes what isn't yet, again and again until it is.
  void TriggerFlusher();

 private:
  void Migrate();
  void HarmonizeKeys();
  void OnFocusChanged(bool) { TriggerFlusher(); }
  engine::Task<AsyncResult> FlushUserProperties();

  const engine::Ref<DataCacheLocal> _dataCache;
  const engine::Ptr<ExponentialBackOffAsync> _userPropsFlusher;
  std::shared_ptr<ParametersList> _userProps, _userPropsAttributes;
  engine::Task<PUB_SUB_RESPONSE> _request;  // the last one
  bool _isDirty = true;
  engine::Subscription _focusChanged;
};

}  // namespace vantor

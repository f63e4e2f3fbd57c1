#pragma once

#include <array>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DummyEvent;
class PubSubClient;
class UserEvent;
class UserProperties;
class ZelalyticsEventsController;
class ZelalyticsUserPropertiesController;
struct AnalyticsEvent;

// Brings everything that the analytics centre tells to the maker's own server. It listens from the moment when it is
// made, so that nothing of the start-up is missed. A game without a server and a key gathers and sends nothing.
class ZelalyticsProvider : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  ZelalyticsProvider();
  ~ZelalyticsProvider() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  engine::Task<> FlushPendingData();

 private:
  // Each has batches of its own, so that revenue needn't wait for other events.
  enum Kind { User, Iap, Ad, Conversion, Count };
  template <Kind kind, bool isUrgent, class Event>
  void Take(const engine::Ptr<Event>& event);
  void Take(Kind kind, bool isUrgent, const UserEvent& event);
  void TakeProperties(const engine::Ptr<UserProperties>& properties);

  engine::Ptr<PubSubClient> _pubSubClient;  // none without a server and a key
  engine::Ptr<DummyEvent> _dummyEvent;
  std::array<engine::Ptr<ZelalyticsEventsController>, Count> _eventsControllers;
  engine::Ptr<ZelalyticsUserPropertiesController> _userPropertiesController;
  std::vector<std::pair<Kind, AnalyticsEvent>> _pending;  // from before the initialisation
};

}  // namespace vantor

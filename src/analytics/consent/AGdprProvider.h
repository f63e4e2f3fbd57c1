#pragma once

#include "analytics/consent/ConsentStorage.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class GDPRManager;
class OnlineCheckerService;

// A way to ask the player what his data may be used for. It stores the answer, and has GDPRManager send it.
class AGdprProvider : public engine::Shared {
 public:
  // What a service that asks is known by, in requests and events.
  virtual std::string ProviderName() const = 0;
  virtual std::string NoticeVersion() const = 0;
  virtual std::string NoticeId() const = 0;

  // False when it can't be used.
  virtual engine::Task<bool> Init() = 0;
  // These end when the answer is stored.
  virtual engine::Task<> ShowFirstOpenPopup() = 0;
  virtual engine::Task<> ShowPopup(std::string location) = 0;
  virtual engine::Task<bool> NeedsFirstPopup() = 0;
  virtual bool IsPortrait() const;
  // What is told of the last answer, an event for each.
  virtual std::vector<AnalyticsContext> ClosePopupAnalyticsParameters() const = 0;

  void AddAnalyticsParameters(AnalyticsContext& parameters) const;
  void SetDisplayId();  // for the next display

 protected:
  // From now on the storage keeps consent in this way.
  AGdprProvider(GDPRManager& manager, engine::Ref<ConsentStorage> storage,
                engine::Ref<OnlineCheckerService> onlineChecker, ConsentModeType mode);

  const engine::Ref<vantor::GDPRManager> GdprManager;
  const engine::Ref<vantor::ConsentStorage> ConsentStorage;
  const engine::Ref<OnlineCheckerService> OnlineChecker;

 private:
  std::string _cmpDisplayId;
};

}  // namespace vantor

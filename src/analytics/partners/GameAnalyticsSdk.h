#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace vantor {

// The SDK of the partner for analytics of games. It is called on the main thread.
class IGameAnalyticsSdk : public engine::Shared {
 public:
  virtual void Initialize() = 0;  // once
  virtual void NewDesignEvent(const std::string& eventId, float value) = 0;
  virtual void NewBusinessEvent(const std::string& currency, int amount, const std::string& itemType,
                                const std::string& itemId, const std::string& cartType) = 0;
  virtual void SetEnabledEventSubmission(bool isEnabled) = 0;
};

}  // namespace vantor

/*
 * Declares a counted reward whose id is that of a currency. Merging and scaling leave it as it is
 * and make another one through WithCount.
 */
#pragma once

#include "progress/rewards/CurrencyKey.h"
#include "progress/rewards/Reward.h"

namespace vantor {

struct CurrencyConfigDTO;

class CurrencyRewardResource : public ACountableRewardResource {
 public:
  CurrencyRewardResource(const std::string& currency, int count)
      : ACountableRewardResource({RewardGroup::Currency, currency}, count) {}

  CurrencyKey Currency() const { return CurrencyKey(Id()); }
  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 protected:
  engine::Ptr<ARewardResource> WithCount(int count) const override {
    return engine::New<CurrencyRewardResource>(Id(), count);
  }
};

// Calling it again changes nothing, since the first kind of a group stays.
void RegisterCurrencyRewards();

}  // namespace vantor

/*
 * Carries the reason of an inventory change along a flow and writes it into analytics parameters.
 * The constructor makes sure that a flow has a funnel id, Transfer hands that id on to the next
 * step, and AppendTrackingData reports it with the source and the reward.
 */
#include "inventory/resources/TransactionContext.h"

#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"

namespace vantor {

void TransactionContext::Describe(engine::TypeBuilder& type) {
  type.Class<TransactionContext>("Zelkor.PlayerInventoryNS.TransactionContext")
      .Field("source", &TransactionContext::source)
      .Field("rewardId", &TransactionContext::rewardId)
      .Field("funnelId", &TransactionContext::funnelId)
      .Field("sourcePosition", &TransactionContext::sourcePosition)
      .Field("analyticsContext", &TransactionContext::analyticsContext);
}

TransactionContext::TransactionContext(std::string source, std::string rewardId, std::string funnelId,
                                       vantor::AnalyticsContext analyticsContext, engine::Vector3 sourcePosition)
    : source(std::move(source)),
      rewardId(std::move(rewardId)),
      funnelId(!funnelId.empty() ? std::move(funnelId) : engine::NewUuid()),
      sourcePosition(sourcePosition),
      analyticsContext(std::move(analyticsContext)) {}

TransactionContext TransactionContext::Transfer(std::string newSource, std::optional<std::string> newRewardId,
                                                engine::Vector3 newSourcePosition) const {
  // A position within about 0.00001 of the origin counts as not given, so a step can't be moved to
  // the origin this way.
  const bool isNowhere = newSourcePosition.SquaredLength() < 9.99999944e-11f;
  // No reward id keeps the old one, while an empty string replaces it. The funnel id is passed on
  // filled, so the constructor makes no new one.
  return TransactionContext(std::move(newSource), newRewardId ? std::move(*newRewardId) : rewardId, funnelId,
                            analyticsContext, isNowhere ? sourcePosition : newSourcePosition);
}

void TransactionContext::AppendTrackingData(vantor::AnalyticsContext& parameters) const {
  parameters.AddParameter("source", source);
  parameters.AddParameter("reward_id", rewardId);
  parameters.AddParameter("funnel_id", funnelId);
  parameters.Add(analyticsContext);
}

}  // namespace vantor

#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

// Why a player gets or gives something. One flow, from an offer's showing to its purchase and what that brings, has the
// same funnel id throughout.
//
//   const TransactionContext context("chest", rewardId);
//   _inventory->AddQuantity("currency.gold", 50, &context);
class TransactionContext {
 public:
  static void Describe(engine::TypeBuilder& type);
  explicit TransactionContext(std::string source = {}, std::string rewardId = {}, std::string funnelId = {},
                              AnalyticsContext analyticsContext = {}, engine::Vector3 sourcePosition = {});
  TransactionContext(const TransactionContext&) = default;
  TransactionContext& operator=(const TransactionContext&) = default;
  virtual ~TransactionContext() = default;

  const std::string& Source() const { return source; }
  const std::string& RewardId() const { return rewardId; }
  const std::string& FunnelId() const { return funnelId; }           // a new one when none was given
  engine::Vector3 SourcePosition() const { return sourcePosition; }  // where it was started
  void SetSourcePosition(engine::Vector3 position) { sourcePosition = position; }
  const vantor::AnalyticsContext& AnalyticsContext() const { return analyticsContext; }
  void AddToAnalyticsContext(std::string_view key, const ParameterValue& value) {
    analyticsContext.AddParameter(key, value);
  }
  void AddToAnalyticsContext(const vantor::AnalyticsContext& parameters) { analyticsContext.Add(parameters); }

  // The next step of this flow. What isn't told anew stays.
  TransactionContext Transfer(std::string newSource, std::optional<std::string> newRewardId = {},
                              engine::Vector3 newSourcePosition = {}) const;
  // Position and parameters don't count.
  bool IsSame(const TransactionContext& other) const {
    return source == other.source && rewardId == other.rewardId && funnelId == other.funnelId;
  }
  // For events of others that belong to this flow.
  virtual void AppendTrackingData(vantor::AnalyticsContext& parameters) const;

 private:
  std::string source, rewardId, funnelId;
  engine::Vector3 sourcePosition;
  vantor::AnalyticsContext analyticsContext;
};

}  // namespace vantor

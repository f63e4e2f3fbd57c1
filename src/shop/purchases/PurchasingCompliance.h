#pragma once

#include "engine/base/Shared.h"

namespace vantor {

// Whether this player may buy anything at all, by the rules of his country and platform.
class IPurchasingComplianceAccessor : public engine::Shared {
 public:
  virtual bool IsPurchasingAllowed() const = 0;
  virtual std::string GetComplianceMessage() const = 0;  // why not
};

class IPurchasingComplianceController : public IPurchasingComplianceAccessor {
 public:
  // What a store says when it refuses may tell that he mayn't.
  virtual void CheckFailureMessageForCompliance(const std::string& errorMessage) = 0;
};

// Everybody may.
class PurchasingComplianceControllerAndroid : public IPurchasingComplianceController {
 public:
  bool IsPurchasingAllowed() const override { return true; }
  std::string GetComplianceMessage() const override { return {}; }
  void CheckFailureMessageForCompliance(const std::string&) override {}
};

}  // namespace vantor

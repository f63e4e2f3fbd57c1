#pragma once

#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace vantor {

class AnalyticsService;

ENGINE_ENUM(CoarseConversionValue, Low = 1, Medium, High);

// The system's own attribution of installations, where there is one.
class INativeAttribution : public engine::Shared {
 public:
  virtual bool IsAffected() const = 0;
  virtual void Init(engine::Ref<AnalyticsService> analytics) = 0;
  // The fine value that the system has accepted, or -1.
  virtual engine::Task<int> SetConversionValue(int value, CoarseConversionValue coarse) = 0;
};

class DisabledAttribution : public INativeAttribution {
 public:
  bool IsAffected() const override { return false; }
  void Init(engine::Ref<AnalyticsService>) override {}
  engine::Task<int> SetConversionValue(int value, CoarseConversionValue) override {
    return engine::Task<int>::From(value);
  }
};

// By a plug-in that answers "True|" or "False|why". There is one request at a time, whose answer all get.
class iOSAttribution : public INativeAttribution {
 public:
  static constexpr const char* kPlugin = "Attribution";
  bool IsAffected() const override { return true; }
  void Init(engine::Ref<AnalyticsService> analytics) override { _analytics = std::move(analytics); }
  engine::Task<int> SetConversionValue(int value, CoarseConversionValue coarse) override;

 private:
  engine::Task<int> Ask(int value, CoarseConversionValue coarse);

  engine::Ref<AnalyticsService> _analytics;
  engine::Task<int> _request;
};

}  // namespace vantor

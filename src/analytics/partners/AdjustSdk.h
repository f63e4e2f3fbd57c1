#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Shared.h"
#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(AdjustLogLevel, Verbose = 1, Debug, Info, Warn, Error, Assert, Suppress);

struct AdjustSdkConfig {
  std::string appToken;
  bool isProduction = false;  // or its sandbox
  bool allowsSuppressedLog = false;
  AdjustLogLevel logLevel = AdjustLogLevel::Verbose;
  std::string facebookAppId;  // may be empty
  bool sendsInBackground = false, opensDeferredDeeplinks = false, usesSkAdNetwork = true;
  std::function<void(std::string deeplink)> onDeferredDeeplink;
};

struct AdjustEvent {
  struct Revenue {
    double amount = 0;
    std::string currency;
  };
  struct Parameter {
    std::string key, value;
  };
  std::string token;
  std::string transactionId;  // of two events with the same one the second doesn't count
  std::vector<Parameter> callbackParameters;
  std::optional<Revenue> revenue;
};

struct AdjustAdRevenue {
  std::string source;
  double revenue = 0;
  std::string currency, network, adUnit, placement;
};

// The SDK of the partner for attribution. It is called on the main thread, and answers on any, some time, perhaps twice
// or never.
class IAdjustSdk : public engine::Shared {
 public:
  virtual void Start(AdjustSdkConfig config) = 0;
  virtual void IsEnabled(std::function<void(bool)> answer) = 0;  // once it runs
  virtual void GetAdid(std::function<void(std::string)> answer) = 0;
  virtual void GetGoogleAdId(std::function<void(std::string)> answer) = 0;
  // They go with every later request.
  virtual void AddGlobalCallbackParameter(const std::string& key, const std::string& value) = 0;
  virtual void RemoveGlobalCallbackParameter(const std::string& key) = 0;
  virtual void TrackEvent(const AdjustEvent& event) = 0;
  virtual void TrackAdRevenue(const AdjustAdRevenue& revenue) = 0;
};

}  // namespace vantor

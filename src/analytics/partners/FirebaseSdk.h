#pragma once

#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/Shared.h"

namespace vantor {

struct FirebaseParameter {
  std::string name;
  std::variant<std::string, int64_t, double> value;
};

// The SDK of the partner for mobile analytics. It is called on the main thread and answers on any.
class IFirebaseSdk : public engine::Shared {
 public:
  static constexpr const char* kAvailable = "Available";
  // Answers with kAvailable when the SDK can be used, or with another word for why not.
  virtual void CheckAndFixDependencies(std::function<void(std::string status)> answer) = 0;
  virtual void SetCollectionEnabled(bool isEnabled) = 0;
  virtual void SetConsent(bool adStorage, bool analyticsStorage) = 0;
  virtual void LogEvent(const std::string& name, const std::vector<FirebaseParameter>& parameters) = 0;
};

// The part of it that collects crashes.
class ICrashlyticsSdk : public engine::Shared {
 public:
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
  virtual void RecordException(const std::string& message, const std::string& stackTrace) = 0;  // the game went on
  virtual void SetReportsUncaughtExceptionsAsFatal(bool isFatal) = 0;
  virtual void SetCollectionEnabled(bool isEnabled) = 0;
};

}  // namespace vantor

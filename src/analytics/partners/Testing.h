#pragma once

#include "analytics/partners/AdjustSdk.h"
#include "analytics/partners/FirebaseSdk.h"
#include "analytics/partners/GameAnalyticsSdk.h"
#include "analytics/partners/PartnerSdk.h"
#include "engine/base/Format.h"

namespace vantor {

// SDKs of partners that write down what they are called with.
class Calls {
 public:
  // Leaves an empty list behind, so the next call returns only what came in between. Calls that
  // don't matter to a test can be taken and dropped.
  std::vector<std::string> Take() { return std::exchange(_calls, {}); }

 protected:
  template <class... Values>
  void Note(std::string_view text, const Values&... values) {
    _calls.push_back(engine::Format(text, values...));
  }

 private:
  std::vector<std::string> _calls;
};

class RecordedAdjust : public IAdjustSdk, public Calls {
 public:
  void Start(AdjustSdkConfig newConfig) override {
    config = std::move(newConfig);
    Note("start {0}", config.appToken);
    // Set to false beforehand, startsAtOnce plays an SDK that is still off after its start.
    isEnabled = startsAtOnce;
  }
  // Calls back twice before it returns, the second time with the opposite: true and then false for
  // an enabled SDK. A caller that keeps the last answer ends up with the wrong one.
  void IsEnabled(std::function<void(bool)> answer) override { answer(isEnabled), answer(!isEnabled); }
  void GetAdid(std::function<void(std::string)> answer) override { answer("adid-1"); }
  void GetGoogleAdId(std::function<void(std::string)> answer) override { answer("google-1"); }
  void AddGlobalCallbackParameter(const std::string& key, const std::string& value) override {
    Note("global {0}={1}", key, value);
  }
  void RemoveGlobalCallbackParameter(const std::string& key) override { Note("no {0}", key); }
  void TrackEvent(const AdjustEvent& event) override {
    std::string text = event.token + " " + event.transactionId;
    for (const auto& [key, value] : event.callbackParameters) text += " " + key + "=" + value;
    // An event without revenue is written with the amount -1 and an empty currency, which sets it
    // apart from one with revenue 0.
    Note("event {0} {1} {2}", text, event.revenue ? event.revenue->amount : -1,
         event.revenue ? event.revenue->currency : "");
  }
  void TrackAdRevenue(const AdjustAdRevenue& ad) override {
    Note("ad {0} {1} {2} {3} {4} {5}", ad.source, ad.revenue, ad.currency, ad.network, ad.adUnit, ad.placement);
  }

  AdjustSdkConfig config;
  bool startsAtOnce = true, isEnabled = false;
};

class RecordedFirebase : public IFirebaseSdk, public Calls {
 public:
  void CheckAndFixDependencies(std::function<void(std::string)> onChecked) override {
    // Kept even if it is called at once, so that a test can answer again later.
    answer = std::move(onChecked);
    if (!status.empty()) answer(status);
  }
  void SetCollectionEnabled(bool isEnabled) override { Note("collection {0}", isEnabled); }
  void SetConsent(bool adStorage, bool analyticsStorage) override {
    Note("consent {0} {1}", adStorage, analyticsStorage);
  }
  void LogEvent(const std::string& name, const std::vector<FirebaseParameter>& parameters) override {
    std::string text = name;
    for (const auto& [key, value] : parameters) {
      // The value is a variant, and the visitor formats it as the type it holds.
      text += " " + key + "=" + std::visit([](const auto& v) { return engine::Format("{0}", v); }, value);
    }
    // The text goes in as a value and not as the format, because braces in a name or parameter
    // would otherwise be read as placeholders.
    Note("{0}", text);
  }

  std::string status = kAvailable;  // empty for an answer that the test gives
  std::function<void(std::string)> answer;
};

class RecordedCrashlytics : public ICrashlyticsSdk, public Calls {
 public:
  void SetUserId(const std::string& userId) override { Note("user {0}", userId); }
  void SetCustomKey(const std::string& key, const std::string& value) override { Note("{0}={1}", key, value); }
  // The second argument isn't written down, so tests can compare only the message.
  void RecordException(const std::string& message, const std::string&) override { Note("exception {0}", message); }
  void SetReportsUncaughtExceptionsAsFatal(bool isFatal) override { Note("fatal {0}", isFatal); }
  void SetCollectionEnabled(bool isEnabled) override { Note("collection {0}", isEnabled); }
};

class RecordedGameAnalytics : public IGameAnalyticsSdk, public Calls {
 public:
  void Initialize() override { Note("initialize"); }
  void NewDesignEvent(const std::string& eventId, float value) override { Note("{0} {1}", eventId, value); }
  void NewBusinessEvent(const std::string& currency, int amount, const std::string& itemType, const std::string& itemId,
                        const std::string& cartType) override {
    Note("{0} {1} {2} {3} {4}", currency, amount, itemType, itemId, cartType);
  }
  void SetEnabledEventSubmission(bool isEnabled) override { Note("submission {0}", isEnabled); }
};

// For the application that runs.
template <class Interface, class Sdk>
engine::Ptr<Sdk> UseSdk() {
  // Registered under the interface, which is how the slot is found, but returned as the recorder,
  // so that the test can reach Take and its fields. The slot belongs to the current application,
  // so a TestApp has to exist before the call.
  const auto sdk = engine::New<Sdk>();
  PartnerSdk<Interface>::Use(sdk);
  return sdk;
}

}  // namespace vantor

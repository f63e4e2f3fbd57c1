#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/App.h"
#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(ConsentInteraction, AcceptAll, DenyAll, Granular, NoInteraction);

// The look of the SDK's first layer.
struct FirstLayerStyleSettings {
  struct Text {
    float size = 0;
    std::string color, background;
    float cornerRadius = 0;
    bool isAllCapitals = false;
  };
  std::string headerImageUrl;
  float headerImageHeight = 150;
  Text title{20, "#000000"}, message{12, "#000000"};
  std::string linkColor = "#8A8A8A";
  Text more{13, "#000000", "#FAFAFA", 12, true}, acceptAll{13, "#000000", "#6ece6b", 12, true};
  std::string backgroundColor = "#ffffff", overlayColor = "#009EFB";
  float cornerRadius = 30, overlayAlpha = 1;
};
struct BannerSettings {
  bool isBackButtonDisabled = true, isFullScreen = true, hasSecondLayerCloseButton = false;
  std::string statusBarColor = "#009EFB";
  FirstLayerStyleSettings firstLayer;
};

// A consent-management SDK, as far as the game calls it. There is none on this platform, so its start fails; tests put
// a scripted one in its place.
class ConsentSdk {
 public:
  struct Options {
    std::string settingsId;
    int timeoutMillis = 0;
    bool isDebug = false, isWorldwide = true, hasConsentMediation = false;
  };
  struct Status {
    bool shouldCollectConsent = false;
    std::string version, defaultLanguage;
  };
  struct ServiceConsent {
    std::string templateId;
    bool status = false;
    std::string dataProcessor, version;
    bool isEssential = false;
  };
  struct Answer {
    ConsentInteraction interaction = ConsentInteraction::NoInteraction;
    std::vector<ServiceConsent> consents;
  };
  using Answered = std::function<void(Answer)>;

  virtual ~ConsentSdk() = default;
  static ConsentSdk& Current();
  static void SetCurrent(std::unique_ptr<ConsentSdk> sdk);

  // Calls one of them back, some time.
  virtual void Initialize(Options options, std::function<void(Status)> onReady,
                          std::function<void(std::string)> onError) {
    onError("There is no consent-management SDK on this device.");
  }
  virtual void ShowFirstLayer(BannerSettings settings, Answered onDismissed) {}
  virtual void ShowSecondLayer(Answered onDismissed) {}
  virtual void GetTcfData(std::function<void(std::string tcString)> onData) {}
};

}  // namespace vantor

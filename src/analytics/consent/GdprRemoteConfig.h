#pragma once

#include <string>

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// What happens in tests in place of a question.
ENGINE_ENUM(ConsentTestFlow, Regular, NoPopupWithConsent, NoPopupWithoutConsent);

// The section "gdpr" of the settings document.
struct GdprRemoteConfig {
  static void Describe(engine::TypeBuilder& type);
  std::string ToString() const;

  std::string userCentricsNoticeId;  // of the consent-management SDK's settings
  bool useZelkorCmp = true;          // the game's own popup, and not the SDK
  std::string firstLayerImageUrl;    // the SDK's picture
  float firstLayerImageHeightScale = 1;
  int consentTestFlow = 0;  // a ConsentTestFlow
};

// The section as it was when it was first asked for.
class RemoteSettingsHandler {
 public:
  static const GdprRemoteConfig& GetConfig();
  // For programs without a player, who would wait for an answer: {.consentTestFlow = 1}.
  static void SetConfig(GdprRemoteConfig config);
};

}  // namespace vantor

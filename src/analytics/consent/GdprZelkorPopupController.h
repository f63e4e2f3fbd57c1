#pragma once

#include <optional>

#include "analytics/consent/ConsentStorage.h"
#include "engine/scene/SceneObject.h"

namespace vantor {

// Brings up the consent popup, during the start-up too, when there is no interface yet.
class GdprZelkorPopupController : public engine::Shared {
 public:
  using ConsentMap = ConsentStorage::ConsentMap;

  // Of the template, and of the notice that the player was shown.
  static std::string GetNoticeName(bool isPortrait) {
    return isPortrait ? "GDPR_LAYOUT_Portrait" : "GDPR_LAYOUT_Landscape";
  }
  // Ends with the answer; fails when there is no such template. There is one popup at a time.
  engine::Task<ConsentMap> ShowPopup(std::string noticeName);

 private:
  void Close(const ConsentMap& newConsentMap);

  engine::Ref<engine::SceneObject> _popup;
  std::optional<engine::TaskCompletionSource<ConsentMap>> _popupDisplayTcs;
};

}  // namespace vantor

/*
 * Holds what the ways of asking for consent have in common. Constructing a provider switches the
 * storage to its mode, and SetDisplayId must run before AddAnalyticsParameters for events to carry
 * the id of the present display.
 */
#include "analytics/consent/AGdprProvider.h"

#include "analytics/consent/GDPRManager.h"
#include "backend/online/OnlineCheckerService.h"
#include "engine/base/Uuid.h"
#include "engine/system/Device.h"

namespace vantor {

AGdprProvider::AGdprProvider(GDPRManager& manager, engine::Ref<vantor::ConsentStorage> storage,
                             engine::Ref<OnlineCheckerService> onlineChecker, ConsentModeType mode)
    : GdprManager(&manager), ConsentStorage(std::move(storage)), OnlineChecker(std::move(onlineChecker)) {
  // The storage must have been started by now, since it writes the mode through its data cache. A
  // provider made to replace another sets the mode anew.
  ConsentStorage->SetConsentMode(mode);
}

bool AGdprProvider::IsPortrait() const {
  const engine::ScreenOrientation orientation = engine::Device::Current().screen.orientation;
  return orientation == engine::ScreenOrientation::Portrait ||
         orientation == engine::ScreenOrientation::PortraitUpsideDown;
}

void AGdprProvider::AddAnalyticsParameters(AnalyticsContext& parameters) const {
  parameters.Add(
      {{"cmp_display_id", _cmpDisplayId}, {"cmp_provider", ProviderName()}, {"cmp_version", NoticeVersion()}});
}

void AGdprProvider::SetDisplayId() { _cmpDisplayId = engine::NewUuid(); }

}  // namespace vantor

/*
 * Asks for consent with the game's own popup and records the answer for each purpose. Both popup
 * methods run Show, which awaits the answer, stores it and then has GDPRManager send it on. The
 * analytics parameters are built from the stored map, so they reflect an answer only after Show
 * has saved it.
 */
#include "analytics/consent/ZelkorGdprProvider.h"

#include <algorithm>

#include "analytics/consent/GDPRManager.h"
#include "analytics/consent/GdprConfig.h"
#include "analytics/consent/GdprZelkorPopupController.h"
#include "backend/online/OnlineCheckerService.h"
#include "framework/storage/SavedTogether.h"

namespace vantor {

namespace {

// These names go into analytics as text, so renaming one changes the reported value.
ENGINE_ENUM(ZelkorCMPUserInteraction, AcceptAll, Granular);

}  // namespace

ZelkorGdprProvider::ZelkorGdprProvider(GDPRManager& manager, engine::Ref<vantor::ConsentStorage> storage,
                                       engine::Ref<OnlineCheckerService> onlineChecker)
    : AGdprProvider(manager, std::move(storage), std::move(onlineChecker), ConsentModeType::Boolean),
      _popupController(engine::New<GdprZelkorPopupController>()),
      _noticeId(GdprZelkorPopupController::GetNoticeName(IsPortrait())) {}

// Defined here because the header only declares the popup controller, and destroying its pointer
// needs the full type.
ZelkorGdprProvider::~ZelkorGdprProvider() = default;

engine::Task<> ZelkorGdprProvider::Show(bool isFirst) {
  const auto answer = co_await _popupController->ShowPopup(GdprZelkorPopupController::GetNoticeName(IsPortrait()));
  {
    const SavedTogether save;  // or a kill could leave a player who is never asked again
    ConsentStorage->FromDictionary(answer);
    if (isFirst) ConsentStorage->SetFirstDisplay();
  }
  const LanguageLocalisation* language = GdprConfig::Instance()->GetLanguageLocalisation();
  // Without a localisation the language code is sent empty.
  GdprManager->SendUserConsent(language != nullptr ? language->isoCode : "");
}

std::vector<AnalyticsContext> ZelkorGdprProvider::ClosePopupAnalyticsParameters() const {
  std::vector<AnalyticsContext> events;
  const auto& consents = ConsentStorage->GetConsentMap();
  // One refused purpose marks the whole answer: values 1 and 0 give Granular on both events, 1 and
  // 1 give AcceptAll.
  const bool isGranular = std::ranges::any_of(consents, [](const auto& entry) { return entry.second == 0; });
  for (const auto& [purpose, value] : consents) {
    AnalyticsContext& parameters = events.emplace_back();
    AddAnalyticsParameters(parameters);
    parameters.Add({{"purpose_id", purpose},
                    {"consent_given", value != 0},
                    {"consent_type", engine::EnumText(isGranular ? ZelkorCMPUserInteraction::Granular
                                                                 : ZelkorCMPUserInteraction::AcceptAll)}});
  }
  return events;
}

}  // namespace vantor

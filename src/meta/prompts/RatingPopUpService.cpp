/*
 * Decides whether the player is asked to rate the game, asks, and acts on the answer. Two flags
 * hold it back: one in memory for the session, which ResetService clears, and one in the local
 * cache that outlasts it. A call passes the session flag, reports to analytics, settles the link,
 * checks the cache and only then opens the popup.
 */
#include "meta/prompts/RatingPopUpService.h"

#include "core/services/ServicesManager.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"
#include "meta/prompts/RateUsPopup.h"
#include "session/reports/NavigationEventsService.h"
#include "ui/views/UIService.h"

namespace vantor {

using engine::Task;

namespace {

std::string StorePage() {
  const auto settings = engine::Content::Current().Load<RatingSettings>(RatingSettings::ADDRESS);
  // An empty result stands for "no page", and ShowRatePopUp then doesn't ask.
  if (!settings || settings->storeHost.empty()) return "";
  return "https://" + settings->storeHost + "/store/apps/details?id=" + std::string(engine::Application::Identifier());
}

}  // namespace

void RatingSettings::Describe(engine::TypeBuilder& type) {
  type.Class<RatingSettings>("vantor.RatingSettings").Base<DataAsset>().Field("storeHost", &RatingSettings::storeHost);
}

void RatingPopUpService::Describe(engine::TypeBuilder& type) {
  type.Class<RatingPopUpService>("Zelkor.Services.MetaGame.Rating.RatingPopUpService").Base<IService>();
}

std::vector<const engine::TypeInfo*> RatingPopUpService::GetDependencyClasses() const {
  // The same three that AsyncInit binds; keep both lists in step.
  return ServiceTypes<DataCacheLocal, NavigationEventsService, UIService>();
}

Task<ServiceInitializationResponse> RatingPopUpService::AsyncInit() {
  BindService(_dataCache);
  BindService(_navigationEvents);
  BindService(_uiService);
  co_return ServiceInitializationResponse::Success;
}

bool RatingPopUpService::HasAlreadyRated() const { return _dataCache->GetBool(ALREADY_RATED_CACHE_KEY); }

Task<MESSAGE_STATE> RatingPopUpService::ShowRatePopUp(std::string location, AndroidPopUpOptions options) {
  // exchange sets the flag and gives its old value: the first call gets false and goes on, the
  // second gets true and stops. It happens before the first co_await, so a call made while the
  // popup is open stops here too. A call that is turned away further down has used up the session
  // as well.
  if (std::exchange(_alreadyShownThisSession, true)) co_return MESSAGE_STATE::NOT_SHOWN;
  _navigationEvents->ShowPopup(ANALYTICS_POPUP_ID, location);
  if (options.appLink.empty()) options.appLink = StorePage();
  if (HasAlreadyRated() || options.appLink.empty()) co_return MESSAGE_STATE::NOT_SHOWN;

  // Copied first, because options is moved into the config on the next step and the link is needed
  // after the answer.
  const std::string appLink = options.appLink;
  const MESSAGE_STATE answer =
      co_await _uiService->PromptPopupAsync<RateUsPopup>(engine::New<RateUsPopupConfig>(std::move(options)));
  if (answer == MESSAGE_STATE::RATED) engine::Application::Current().OpenLink(appLink);
  // REMIND and CLOSED leave the key unset, so the next session may ask again.
  if (answer == MESSAGE_STATE::RATED || answer == MESSAGE_STATE::DECLINED) {
    _dataCache->SetBool(ALREADY_RATED_CACHE_KEY, true);
  }
  co_return answer;
}

}  // namespace vantor

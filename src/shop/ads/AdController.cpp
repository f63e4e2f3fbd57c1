/*
 * Takes ads from load to display and writes each outcome into the record of that load or display.
 * SafelyDisplayAd is the way in: it tries a skip, joins a display already under way, or runs
 * DisplayAd, which checks the requirement, loads an ad if none is there and asks the provider to
 * show it. Loads run through a back-off that calls AttemptToLoadAd for each try.
 * currentLoadingData and currentDisplayData tie the calls together, and the subclasses supply the
 * calls to the provider.
 */
#include "shop/ads/AdController.h"

#include <cmath>

#include "core/async/ExponentialBackOff.h"
#include "core/log/ZelLog.h"
#include "core/values/MathHelper.h"
#include "engine/base/TimeScaleHold.h"
#include "engine/base/Waits.h"
#include "engine/system/Device.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/time/GameTimerService.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

using namespace engine;

namespace {

// The provider may say that it has loaded an ad a moment before it can show it.
constexpr double kLoadSettles = 0.1;

int Milliseconds(float seconds) { return RoundToInt(seconds * 1000); }

// Code 500 makes CanRetry true and lets ShouldReloadAd ask for a new ad, so a thrown error counts
// as one that may pass.
AdResponse ResponseOf(const std::exception_ptr& error, std::string codeName) {
  return AdResponse::Failure(500, std::move(codeName), MessageOf(error));
}

}  // namespace

// An empty id means that the placement offers no free skip, so the answer is invalid.
// ShouldDisplay treats an empty id the other way round.
RequirementValidity AdsDependencies::FreeSkip(const AdsPlacementDto& placement) const {
  const std::string& id = placement.freeSkipRequirementId;
  return !id.empty() ? requirements->GetValidity(id) : RequirementValidity::DefaultInvalid;
}

// Compares only; TrySkip takes the price. HasSkipPrice comes first, or a price of zero would pass
// as one that can be paid.
bool AdsDependencies::CanPaySkip(const AdsPlacementDto& placement) const {
  const ResourceItem& price = placement.skipPrice;
  return placement.HasSkipPrice() && playerInventory->GetQuantity(price.resourceId) >= price.quantity;
}

AdController::AdController(AD_TYPE type, AdsDependencies dependencies) : type(type), shared(std::move(dependencies)) {
  // Read through shared, since dependencies has been moved from by now.
  const AdsFormatDto format = shared.settings->FormatOrDefault(type);
  // The callback holds a plain this. A Ptr would make the controller and its back-off own each
  // other, and neither would ever go.
  _loadingBackOff = New<ExponentialBackOffAsync>(
      [this](const std::string&, int attempt, CancellationToken token) {
        return AttemptToLoadAd(attempt, std::move(token));
      },
      Milliseconds(format.initialTimeToWaitInSeconds), Milliseconds(format.maximumTimeToWaitInSeconds),
      format.multiplier, Milliseconds(format.timeoutDelayInSeconds), format.maximumRepetition);
}

// Defined here because the header only declares ExponentialBackOffAsync, and destroying its Ptr
// needs the whole type.
AdController::~AdController() = default;

// The flag is never cleared: an attempt that begins later ends as FAILED_DEFINITE before it
// reaches the provider. It is set before the reset, so that whatever the reset wakes already sees
// it.
void AdController::Stop() {
  _isStopped = true;
  _loadingBackOff->Reset();
}

// Goes by the record of the latest load, not by the provider. Once LoadAd has put a new record in
// place this is false until that load succeeds, even if the provider still has an ad.
bool AdController::IsAdReady() const {
  return currentLoadingData && currentLoadingData->Status() == AD_STATUS::SUCCEEDED;
}

Ptr<AbstractAdMechanism> AdController::GetAdMechanismForDisplay(AdDisplayData&) {
  return shared.provider->GetAdMechanism(type);
}

// The response goes in first, because the event is built from the record.
void AdController::Finish(AdActionData& data, AdResponse response, AD_ANALYTICS_STATUS status) const {
  data.response = std::move(response);
  SendAnalyticsEvent(data, status);
}

// --- loading ---

Task<Ptr<AdLoadingData>> AdController::LoadAd(TransactionContext context) {
  const auto data = New<AdLoadingData>(type, std::move(context), *shared.gameTimer);
  // Must be set before the back-off starts, for the attempts find their record through this
  // member.
  currentLoadingData = data;
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::START);
  const bool isLoaded = co_await _loadingBackOff->Start();
  SendAnalyticsEvent(*data, isLoaded ? AD_ANALYTICS_STATUS::SUCCESS : AD_ANALYTICS_STATUS::FAILED);
  // Raised after a failure too, so listeners have to look at the record's status.
  LoadedEvent().Raise(data);
  co_return data;
}

Task<AsyncResult> AdController::AttemptToLoadAd(int attempt, CancellationToken token) {
  // Held for the whole attempt: a newer LoadAd may replace the member during the waits below, and
  // this attempt must go on writing to its own record.
  const Ptr<AdLoadingData> data = currentLoadingData;
  if (!data || _isStopped) co_return AsyncResult::FAILED_DEFINITE;
  data->AttemptIndex = attempt;
  AdResponse response;
  try {
    response = co_await LoadFromProvider(data);
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    response = ResponseOf(std::current_exception(), "FAILED_LOAD");
  }
  // Checked before the response is stored. Otherwise a late answer to an attempt that was given up
  // could overwrite what a later attempt has put into the same record.
  if (token.IsCancellationRequested()) co_return AsyncResult::FAILED_RETRYABLE;  // others go on from here
  data->response = std::move(response);
  co_await Delay(kLoadSettles, token);
  // One that came after the provider had said no: it says yes when it is asked again.
  const bool isToldMissing = IsOwnAdLoaded() && data->Status() != AD_STATUS::SUCCEEDED;
  // The provider is asked again instead of trusting the record. If the own ad failed but another
  // may take its place, IsOwnAdLoaded is false, isToldMissing is false too, and the load succeeds.
  // If the own ad is there but the record says it failed, the attempt is repeated.
  co_return IsProviderAdLoaded() && !isToldMissing ? AsyncResult::SUCCEEDED : AsyncResult::FAILED_RETRYABLE;
}

// --- displays ---

Task<Ptr<AdDisplayData>> AdController::SafelyDisplayAd(Ptr<AdDisplayData> data) {
  // Even without input the caller gets a record and not null. Its code 400 keeps ShouldReloadAd
  // false, and no analytics event is sent.
  if (!data) {
    ZelLog::Error("Called SafelyDisplayAd with null input. You need to call");
    data = New<AdDisplayData>();
    data->type = type;
    data->response = AdResponse::Failure(400, "MISSING_AD_DISPLAY_DATA", "Did not provide an ad display data");
    co_return data;
  }
  // Comes before the check for a running display, since a skip needs no ad: it succeeds at once
  // even while another ad is shown.
  if (TrySkip(*data)) co_return data;
  // The local Ptr keeps the running record for the return, as the member is already null when
  // DisplayTask ends.
  if (const Ptr<AdDisplayData> running = currentDisplayData) {
    ++running->nbSpams;
    SendAnalyticsEvent(*running, AD_ANALYTICS_STATUS::SPAMMING);
    co_await running->DisplayTask;
    co_return running;
  }

  const TaskCompletionSource<> shown;
  // The task and the member are both set before the first wait, so a second call finds the display
  // and has something to wait for.
  data->DisplayTask = shown.GetTask();
  currentDisplayData = data;
  // Runs on every way out. The member is cleared before the task completes, so a waiter that
  // resumes can start a display of its own and doesn't join the one that is over.
  const Subscription end([this, shown] {
    currentDisplayData = nullptr;
    shown.TrySetResult();
  });
  // Declared after end and therefore destroyed before it: the hold on time is gone when the
  // waiters resume.
  std::optional<TimeScaleHold> pause;
  if (data->placementDto && data->placementDto->shouldPauseTimeScale) pause.emplace(0);
  co_await DisplayAd(data);
  co_return data;
}

// True means that the record is finished with a success that gives the reward, though nothing was
// shown. Skips don't reach Count, so they don't add to the number of displays.
bool AdController::TrySkip(AdDisplayData& data) const {
  if (!data.placementDto) return false;
  const AdsPlacementDto& placement = *data.placementDto;
  if (const RequirementValidity free = shared.FreeSkip(placement); free.IsValid) {
    Finish(data, AdResponse::Success(300, "FREE_SKIP", free.RequirementId), AD_ANALYTICS_STATUS::FREE_SKIPPED);
    return true;
  }
  if (!shared.CanPaySkip(placement)) return false;
  const ResourceItem& price = placement.skipPrice;
  // With 7 owned and a price of 5, CanPaySkip holds and adding -5 leaves 2.
  shared.playerInventory->AddQuantity(price.resourceId, -price.quantity, &data.adContext);
  Finish(data, AdResponse::Success(300, "PAID_SKIP", "Paid Skip Display"), AD_ANALYTICS_STATUS::PAID_SKIPPED);
  return true;
}

RequirementValidity AdController::ShouldDisplay(const AdDisplayData& data) const {
  if (!data.placementDto || data.placementDto->requirementId.empty()) return RequirementValidity::DefaultValid;
  return shared.requirements->GetValidity(data.placementDto->requirementId);
}

Task<> AdController::DisplayAd(Ptr<AdDisplayData> data) {
  data->ResetStartedAt(*shared.gameTimer);
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::REQUEST);
  // Code 400 marks a refusal, so ShouldReloadAd stays false and the loaded ad is kept for a later
  // display.
  if (const RequirementValidity validity = ShouldDisplay(*data); !validity.IsValid) {
    Finish(*data, AdResponse::Failure(400, "REQUIREMENT_NOT_VALID", validity.RequirementId),
           AD_ANALYTICS_STATUS::FAILED);
    co_return;
  }
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::SHOULD);
  // Only FAILED ends the display here; the pending response means that there is an ad to show.
  if (AdResponse loaded = co_await LoadBeforeDisplayIfNeeded(data); loaded.status == AD_STATUS::FAILED) {
    Finish(*data, std::move(loaded), AD_ANALYTICS_STATUS::FAILED);
    co_return;
  }

  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::START);
  // Set only now, so IsAdShowing is still false during the checks and the load, although
  // currentDisplayData is set already.
  _isAdShowing = true;
  try {
    // Lives as long as the try block, so only payments told during the display are heard. Each
    // puts its own response into the record for its event, and the provider's final answer
    // replaces it afterwards.
    const Subscription paid = GetAdMechanismForDisplay(*data)->OnAdPaid.Subscribe([this, data](const AdResponse& ad) {
      Finish(*data, ad, AD_ANALYTICS_STATUS::PAID);
      shared.events->OnPaidDisplayEvent.Raise(data);
    });
    const Subscription quiet = type != AD_TYPE::BANNER ? HoldAnalytics() : Subscription();
    data->response = co_await DisplayAdFromProvider(data);
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    data->response = ResponseOf(std::current_exception(), "FAILED_DISPLAY");
  }
  // Stands after the catch, so that a display that threw clears the flag as well.
  _isAdShowing = false;
  const bool isShown = data->Status() == AD_STATUS::SUCCEEDED;
  if (isShown) Count(*data);
  SendAnalyticsEvent(*data, isShown ? AD_ANALYTICS_STATUS::SUCCESS : AD_ANALYTICS_STATUS::FAILED);
}

// Analytics would take the return from an ad's own page for the player's.
Subscription AdController::HoldAnalytics() const {
  // AddLock runs at once, while the lambda is built, and RemoveLock when the subscription ends.
  // The service is captured, not this, and checked because it may be gone by then.
  return Subscription([analytics = shared.analytics, lock = shared.analytics->AddLock()] {
    if (analytics) analytics->RemoveLock(lock);
  });
}

void AdController::Count(const AdDisplayData& data) const {
  // AddQuantity gives back the new total, which is also what analytics gets as the user's
  // property.
  const int count = shared.playerInventory->AddQuantity(DisplayCountId(data.type), 1, &data.adContext);
  shared.analytics->SetUserProperty(LowerCaseName(data.type) + "_count", count);
}

// A maximum of zero or less turns off loading before a display. Lack of a connection matters only
// to providers that need the network.
bool AdController::CanLoadNow() const {
  if (shared.settings->Global().loadingScreenMaxTimeSeconds <= 0) return false;
  return !shared.provider->NeedsNetwork() || Device::Current().reachability() != NetworkReachability::NotReachable;
}

Task<AdResponse> AdController::LoadBeforeDisplayIfNeeded(Ptr<AdDisplayData> data) {
  if (IsProviderAdLoaded()) {
    SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::READY);
    co_return AdResponse::PendingResponse;
  }
  if (!CanLoadNow()) {
    co_return AdResponse::Failure(500, "NOT_LOADED_WONT_LOAD",
                                  "Ad not loaded and loading screen max time is <= 0 or we don't have connectivity.");
  }
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::START_LOAD_BEFORE);
  const Task<Ptr<AdLoadingData>> load = LoadAd(data->adContext);
  // Whole seconds only: a setting of 2.9 waits for 2.
  const double patience = std::trunc(shared.settings->Global().loadingScreenMaxTimeSeconds);
  const bool isInTime = co_await WhenAny(load, Delay(patience)) == 0;
  // WhenAny gives the index of the task that ended first, and 0 is the load. Result is read only
  // if the load won. A load that ended without a response, as after Stop, is reported as timed out
  // too.
  if (!isInTime || !load.Result()->response) {
    co_return AdResponse::Failure(500, "LOAD_BEFORE_DISPLAY_TIMED_OUT",
                                  "Loading screen timed out before loading the ad.");
  }
  if (load.Result()->Status() != AD_STATUS::SUCCEEDED) co_return *load.Result()->response;
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::SUCCESS_LOAD_BEFORE);
  co_return AdResponse::PendingResponse;
}

}  // namespace vantor

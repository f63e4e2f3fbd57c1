#include "session/tracker/CrashDetectorService.h"

#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/time/SessionEvents.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

namespace {
constexpr const char* kSessionInfoKey = "session_info";
}

void SessionInfo::Describe(engine::TypeBuilder& type) {
  type.Class<SessionInfo>()
      .Field("sessionId", &SessionInfo::sessionId)
      .Field("hadNaturalOutOfFocus", &SessionInfo::hadNaturalOutOfFocus);
}

void CrashDetectorService::Describe(engine::TypeBuilder& type) {
  type.Class<CrashDetectorService>("Zelkor.CrashDetectorService").Base<IService>();
}

std::vector<const engine::TypeInfo*> CrashDetectorService::GetDependencyClasses() const {
  return ServiceTypes<SessionTrackerService, AnalyticsService, DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> CrashDetectorService::AsyncInit() {
  BindService(_sessionTracker);
  BindService(_analytics);
  BindService(_dataCacheLocal);
  const auto previous = _dataCacheLocal->GetObject<SessionInfo>(kSessionInfoKey);
  if (previous && !previous->hadNaturalOutOfFocus) {
    _analytics->SendEvent("previous_session_crashed", {{"item_id", previous->sessionId}});
  }
  _sessionInfo = std::make_shared<SessionInfo>(SessionInfo{_sessionTracker->SessionId()});
  Save();
  SessionEvents::OnFocusChanged().Add(this, &CrashDetectorService::OnFocusChanged);
  co_return ServiceInitializationResponse::Success;
}

void CrashDetectorService::ResetService() {
  SessionEvents::OnFocusChanged().Remove(this, &CrashDetectorService::OnFocusChanged);
  if (!_sessionInfo) return;
  _sessionInfo->hadNaturalOutOfFocus = true;
  Save();
}

void CrashDetectorService::Save() { _dataCacheLocal->SetObject(kSessionInfoKey, _sessionInfo); }

void CrashDetectorService::OnFocusChanged(bool focusIsOn) {
  if (focusIsOn) _sessionInfo->sessionId = _sessionTracker->SessionId();  // a long absence has ended the last one
  _sessionInfo->hadNaturalOutOfFocus = !focusIsOn;
  Save();
  // The system may end the program at any time now, and the store may have saved before this came.
  if (!focusIsOn) _dataCacheLocal->Save();
}

}  // namespace vantor

/*
 * Finds out the advertising id and the player's consent, and passes both to analytics when the
 * service starts. GetIdfa asks the device through AskDevice, turns to the stored id when the
 * answer is a default one, and otherwise stores the answer if it is new. The context setter
 * registered in AsyncInit uses the same path to add the id to events.
 */
#include "analytics/consent/IdfaManager.h"

#include "backend/platform/Plugins.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void IdfaManager::Describe(engine::TypeBuilder& type) {
  type.Class<IdfaManager>("Zelkor.Idfa.IdfaManager").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> IdfaManager::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal, PrivacyService>();
}

engine::Task<ServiceInitializationResponse> IdfaManager::AsyncInit() {
  engine::Ref<AnalyticsService> analytics;
  BindService(analytics);
  BindService(_dataCacheLocal);
  BindService(_privacyService);
  // Read once, before the consent is asked for, so that the two events below are sent either both
  // or not at all.
  const bool isAnswered = _dataCacheLocal->HasDataKey(IDFA_CONSENT_ANSWERED_CACHE_KEY);
  if (!isAnswered) analytics->SendEvent("idfa consent shown");
  const std::string consent(engine::EnumText(GetUserConsent()));
  const std::string id = GetIdfa();
  if (!isAnswered) analytics->SendEvent("idfa consent response", {{"consent", consent}});
  analytics->SetUserProperty("idfa consent", consent);
  analytics->SetUserProperty("idfa", id);
  analytics->AddEventContextSetter("IdfaManager", {this, &IdfaManager::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

std::string IdfaManager::GetIdfa() {
  std::string id = AskDevice();
  if (IsDefaultIdfa(id)) return _dataCacheLocal->GetString(IDFA_CACHE_KEY, std::move(id));
  if (_dataCacheLocal->GetString(IDFA_CACHE_KEY) != id) _dataCacheLocal->SetString(IDFA_CACHE_KEY, id);
  return id;
}

// A failure is no id: it must never be stored or sent as one.
std::string IdfaManager::AskDevice() {
  // One id or one failure settles it, and the device isn't asked again. An empty answer is
  // neither, so the next call asks once more.
  if (!_idfa.empty() || _hasFailed) return _idfa;
  try {
    const std::string answer = Plugins::Current().Call("com.zelkor.idfanative.IdfaRetriever", "getGaid");
    // Thrown so that it ends in the same handler as a failed call: it is logged, and _idfa stays
    // empty.
    if (answer == NATIVE_ERROR_IDFA) throw PluginError("The device can't tell its advertising id.");
    _idfa = answer;
  } catch (...) {
    engine::LogCallbackError();
    _hasFailed = true;
  }
  return _idfa;
}

void IdfaManager::SetEventContext(AnalyticsObject& item) {
  if (const std::string id = GetIdfa(); !id.empty()) AddParameter(item.Parameters(), "idfa", id);
}

}  // namespace vantor

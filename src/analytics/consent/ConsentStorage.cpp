/*
 * Keeps the player's consent in two maps, one by purpose and one by partner, and mirrors them in
 * the local data cache. The mode picks the map that lookups, JSON and new answers work on, so the
 * same key can be allowed in one mode and unknown in the other. AsyncInit must run first, because
 * it binds the cache that the setters write through. An answer is merged and stored before
 * listeners are told.
 */
#include "analytics/consent/ConsentStorage.h"

#include <algorithm>
#include <array>

#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace vantor {

namespace {

// Indexed by the numeric value of ConsentKeys, so both lists must keep the same order:
// InAppMonetisation is 3 and gives "in_app_monetisation". These strings are also the stored keys,
// so changing one orphans answers already given.
constexpr std::array<std::string_view, 8> kPurposes = {"debug_maintain",
                                                       "first_party_analytics",
                                                       "third_party_analytics",
                                                       "in_app_monetisation",
                                                       "user_acquisition_performance_opti",
                                                       "revenue_attribution",
                                                       "install_attribution",
                                                       "product_functionality"};

}  // namespace

void ConsentStorage::Describe(engine::TypeBuilder& type) {
  type.Class<ConsentStorage>("Zelkor.GDPR.Consent.ConsentStorage").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> ConsentStorage::GetDependencyClasses() const {
  return ServiceTypes<DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> ConsentStorage::AsyncInit() {
  BindService(_dataCache);
  const auto read = [this](std::string_view key) {
    auto map = _dataCache->GetDictionary<std::string, int>(key);
    // An absent entry becomes an empty map, since the maps are dereferenced elsewhere without a
    // null check.
    return map ? map : std::make_shared<ConsentMap>();
  };
  try {
    consentMap = read(CONSENT_CACHE_KEY);
    consentMapTcfv2 = read(CONSENT_CACHE_KEY_TCFV2);
    tcfv2Consent = _dataCache->GetString(TCF_V2_CONSENT_KEY);
    _consentMode =
        _dataCache->GetInt(PREVIOUS_CONSENT_MODE_KEY) == 1 ? ConsentModeType::TcfV2 : ConsentModeType::Boolean;
    SplitOldDictionaries();
  } catch (const engine::Error&) {
    // Unreadable data counts as no answer, and the start still succeeds.
    consentMap = std::make_shared<ConsentMap>();
    consentMapTcfv2 = std::make_shared<ConsentMap>();
    _consentMode = ConsentModeType::Boolean;
  }
  co_return ServiceInitializationResponse::Success;
}

// Earlier versions kept purposes and partners together.
void ConsentStorage::SplitOldDictionaries() {
  const auto isPurpose = [](const auto& entry) { return IsConsentKeys(entry.first); };
  // Also true of an empty map. Once split, the first map holds only purposes, so later starts
  // return here.
  if (std::ranges::all_of(*consentMap, isPurpose)) return;
  const auto purposes = std::make_shared<ConsentMap>(), partners = std::make_shared<ConsentMap>();
  // For example, {debug_maintain: 2, vendor: 1} leaves debug_maintain in the purposes and moves
  // vendor to the partners.
  for (const auto& entry : *consentMap)
    (isPurpose(entry) ? purposes : partners)->insert_or_assign(entry.first, entry.second);
  consentMap = purposes;
  consentMapTcfv2 = partners;
  _dataCache->SetDictionary(CONSENT_CACHE_KEY, consentMap);
  _dataCache->SetDictionary(CONSENT_CACHE_KEY_TCFV2, consentMapTcfv2);
}

void ConsentStorage::SetConsentMode(ConsentModeType mode) {
  _consentMode = mode;
  _dataCache->SetInt(PREVIOUS_CONSENT_MODE_KEY, static_cast<int>(mode));
}

void ConsentStorage::SetTcfV2Consent(std::string text) {
  tcfv2Consent = text;
  _dataCache->SetString(TCF_V2_CONSENT_KEY, std::move(text));
}

bool ConsentStorage::GetConsent(std::string_view key) const {
  // The override comes before the key check, so while it is set even an empty key gets an answer.
  if (testFlowHasConsent) return *testFlowHasConsent;
  if (key.empty()) throw engine::ArgumentError("key parameter cannot be null.");
  const auto found = Current()->find(key);
  // Accepted (1) and Mandatory (2) both allow; Declined (0) and a key that was never stored do
  // not.
  return found != Current()->end() && found->second > 0;
}

bool ConsentStorage::GetConsent(ConsentKeys key) const { return GetConsent(ConvertConsentKeys(key)); }

bool ConsentStorage::AllowsAds(std::string_view vendorId) const {
  // Without partner-level answers the vendor is ignored, and one purpose decides for all of them.
  return _consentMode == ConsentModeType::TcfV2 ? GetConsent(vendorId) : GetConsent(ConsentKeys::InAppMonetisation);
}

std::string_view ConsentStorage::ConvertConsentKeys(ConsentKeys key) {
  const auto index = static_cast<size_t>(key);
  return index < kPurposes.size() ? kPurposes[index] : std::string_view();
}

bool ConsentStorage::IsConsentKeys(std::string_view text) {
  return std::ranges::find(kPurposes, text) != kPurposes.end();
}

std::string ConsentStorage::GetJson() const {
  engine::JsonWriter json;
  engine::TypeOf<ConsentMap>().Write(Current().get(), json);
  return json.TakeResult();
}

void ConsentStorage::FromDictionary(const ConsentMap& newConsentMap) {
  const bool isTcf = _consentMode == ConsentModeType::TcfV2;
  const Map map = Current();
  // This changes the live map through a shared pointer. Keys that the new answer leaves out keep
  // their old value.
  for (const auto& [key, value] : newConsentMap) map->insert_or_assign(key, value);
  _dataCache->SetDictionary(isTcf ? CONSENT_CACHE_KEY_TCFV2 : CONSENT_CACHE_KEY, map);
  OnUserConsentChanged.Raise();
}

}  // namespace vantor

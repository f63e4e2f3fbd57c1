#pragma once

#include "core/services/Service.h"
#include "framework/storage/DataCacheLocal.h"
#include "shop/mediation/IAdConsent.h"

namespace vantor {

// How consent is kept: for each purpose, or for each partner of the consent-management SDK.
ENGINE_ENUM(ConsentModeType, Boolean, TcfV2);
ENGINE_ENUM(Consent, Declined, Accepted, Mandatory);
// What data may be used for.
ENGINE_ENUM(ConsentKeys, DebugMaintain, FirstPartyAnalytics, ThirdPartyAnalytics, InAppMonetisation, UserAcquisition,
            RevenueAttribution, InstallAttribution, ProductFunctionality);

// What the player has allowed. Whoever uses data for a purpose asks here, and again when it changes:
//
//   if (_consent->GetConsent(ConsentKeys::ThirdPartyAnalytics)) ...
class ConsentStorage : public engine::Shared, public IService, public IServiceWithDependencies, public IAdConsent {
 public:
  using ConsentMap = OrderedMap<std::string, int>;
  static constexpr const char* CONSENT_CACHE_KEY = "consent_key_cache";
  static constexpr const char* CONSENT_CACHE_KEY_TCFV2 = "consent_key_cache_TCFV2";
  static constexpr const char* TCF_V2_CONSENT_KEY = "tcf_v2_consent";
  static constexpr const char* PREVIOUS_CONSENT_MODE_KEY = "previous_consent_mode_key";
  static constexpr const char* FIRST_DISPLAY_INSTALL = "consent_first_install";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { testFlowHasConsent.reset(); }

  ConsentModeType ConsentMode() const noexcept { return _consentMode; }
  void SetConsentMode(ConsentModeType mode);
  const std::string& TcfV2Consent() const noexcept { return tcfv2Consent; }
  void SetTcfV2Consent(std::string text);
  // Whether nobody has answered yet.
  bool NeedsStartPopup() const { return !GetFirstDisplay(); }
  bool GetFirstDisplay() const { return _dataCache->GetBool(FIRST_DISPLAY_INSTALL); }
  void SetFirstDisplay() { _dataCache->SetBool(FIRST_DISPLAY_INSTALL, true); }

  bool GetConsent(std::string_view key) const;                  // a purpose as it is stored, or a partner's template id
  bool GetConsent(ConsentKeys key) const;                       // throws ArgumentError for what is no purpose
  static std::string_view ConvertConsentKeys(ConsentKeys key);  // empty for what is no purpose
  static bool IsConsentKeys(std::string_view text);
  bool HasAnyConsent() const { return !consentMap->empty() || !consentMapTcfv2->empty(); }
  // Of the present mode.
  const ConsentMap& GetConsentMap() const { return *Current(); }
  std::string GetJson() const;

  bool AllowsAds(std::string_view vendorId) const override;
  engine::Event<void()>& AdConsentChanged() override { return OnUserConsentChanged; }

  // Takes an answer over what is there, and stores it.
  void FromDictionary(const ConsentMap& newConsentMap);
  engine::Event<void()> OnUserConsentChanged;

  std::optional<bool> testFlowHasConsent;  // answers everything while it is there

 private:
  using Map = Dictionary<std::string, int>;
  const Map& Current() const { return _consentMode == ConsentModeType::TcfV2 ? consentMapTcfv2 : consentMap; }
  void SplitOldDictionaries();

  engine::Ref<DataCacheLocal> _dataCache;
  Map consentMap = std::make_shared<ConsentMap>(), consentMapTcfv2 = std::make_shared<ConsentMap>();
  std::string tcfv2Consent;
  ConsentModeType _consentMode = ConsentModeType::Boolean;
};

}  // namespace vantor

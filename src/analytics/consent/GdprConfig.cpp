/*
 * Holds what the consent popup shows and where its links lead. Texts go by the device's culture:
 * GetTranslation first finds the entry for the language and then looks up the key in it, while the
 * font is chosen from the same culture by a rule of its own. The purposes are fixed in code and
 * shared, whereas texts and addresses are fields of the asset that Instance fetches. A purpose
 * names its partners, and GetPartnerUrl turns such a name into the address of a page if the name
 * is in the list here.
 */
#include "analytics/consent/GdprConfig.h"

#include <algorithm>
#include <array>

#include "core/services/ConfigGetter.h"
#include "core/values/StringExtensions.h"
#include "engine/content/Content.h"
#include "engine/system/Device.h"
#include "engine/text/Font.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// With a page about what they do with data.
constexpr std::string_view kPartners[] = {"AdColony",
                                          "Adjust",
                                          "Adnet.qq",
                                          "Appier",
                                          "Apple Search Ads",
                                          "AppLovin",
                                          "Chartboost",
                                          "Digital Turbine",
                                          "Facebook",
                                          "Firebase",
                                          "Fyber",
                                          "Google AdMob",
                                          "Google Ads",
                                          "Helpshift",
                                          "HyperMX",
                                          "InMobi",
                                          "InMobi EEA",
                                          "IronSource",
                                          "Jetfuel",
                                          "Keywords",
                                          "Liftoff",
                                          "Mintegral",
                                          "MoPub",
                                          "MyTarget",
                                          "Nativex",
                                          "Ogury",
                                          "Pangle",
                                          "CSJ",
                                          "ShareIt",
                                          "Smaato",
                                          "TapJoy",
                                          "TikTok",
                                          "Verizon Media",
                                          "Vungle",
                                          "GameAnalytics",
                                          "Amazon Web Services",
                                          "Google Cloud Platform"};

// By the language that a culture's name contains.
constexpr std::pair<std::string_view, std::string_view> kFonts[] = {
    {"zh", "NotoSansTC-Regular SDF"}, {"ko", "NotoSansKR-Regular SDF"}, {"ja", "NotoSansJP-Regular SDF"}};

const std::string& Culture() { return engine::Device::Current().culture; }

}  // namespace

void LanguageLocalisation::Describe(engine::TypeBuilder& type) {
  type.Class<LanguageLocalisation>()
      .Field("isoCode", &LanguageLocalisation::isoCode)
      .Field("localisationMap", &LanguageLocalisation::localisationMap);
}

const std::string* LanguageLocalisation::GetTranslation(std::string_view key) const {
  const auto found = localisationMap.find(key);
  return found != localisationMap.end() ? &found->second : nullptr;
}

void GdprConfig::Describe(engine::TypeBuilder& type) {
  type.Class<GdprConfig>("Zelkor.GDPR.GdprConfig")
      .Base<engine::DataAsset>()
      .Field("debugCulture", &GdprConfig::debugCulture)
      .Field("customTermsUrl", &GdprConfig::customTermsUrl)
      .Field("customPrivacyPolicyUrl", &GdprConfig::customPrivacyPolicyUrl)
      .Field("forceLandscapeInEditor", &GdprConfig::forceLandscapeInEditor)
      .Field("LanguageLocalisations", &GdprConfig::LanguageLocalisations)
      .Field("indexPageToUse", &GdprConfig::indexPageToUse)
      .Field("consentApiUrl", &GdprConfig::consentApiUrl)
      .Field("siteUrl", &GdprConfig::siteUrl)
      .Field("partnersUrl", &GdprConfig::partnersUrl)
      .Field("contentUrl", &GdprConfig::contentUrl);
}

engine::Ptr<GdprConfig> GdprConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<GdprConfig>("ZelkorServices/Core", "GDPR");
}

const LanguageLocalisation* GdprConfig::GetLanguageLocalisation() const {
  // For "en-GB" this is "en". A culture without a hyphen is taken whole, since find then gives
  // npos and substr runs to the end.
  const std::string language = Culture().substr(0, Culture().find('-'));
  for (const LanguageLocalisation& localisation : LanguageLocalisations) {
    // The first entry that fits wins, whether by the full culture or by the language alone. With
    // "en" listed before "en-GB", a device set to "en-GB" gets "en", so the entry for a country
    // has to stand before the one for its language.
    if (localisation.isoCode == Culture() || localisation.isoCode == language) return &localisation;
  }
  return LanguageLocalisations.empty() ? nullptr : &LanguageLocalisations.front();
}

const std::string* GdprConfig::GetTranslation(std::string_view key) const {
  const LanguageLocalisation* localisation = GetLanguageLocalisation();
  // Null has two causes, no language at all or no such key in the chosen one. A key missing there
  // isn't looked up in the other languages.
  return localisation != nullptr ? localisation->GetTranslation(key) : nullptr;
}

engine::Ptr<engine::Font> GdprConfig::GetFontAsset() {
  for (const auto& [language, font] : kFonts) {
    // The code may stand anywhere in the culture's name, unlike in GetLanguageLocalisation.
    // "ja-JP" contains "ja" and loads the font listed beside it; "en-GB" contains none of the
    // three and ends with null, on which the popup's labels keep their own font.
    if (Culture().find(language) == std::string::npos) continue;
    return engine::Content::Current().Load<engine::Font>("GDPRInternal/Fonts", font);
  }
  return nullptr;
}

// siteUrl is joined as it stands, so one that ends in a slash would give two in a row. A custom
// address replaces the whole, path included.
std::string GdprConfig::GetTermsUrl() const { return customTermsUrl.empty() ? siteUrl + "/terms/" : customTermsUrl; }
std::string GdprConfig::GetPrivacyPolicyUrl() const {
  return customPrivacyPolicyUrl.empty() ? siteUrl + "/privacy-policy" : customPrivacyPolicyUrl;
}

const std::vector<PurposeConfig>& GdprConfig::Purposes() {
  // Built at the first call and constant after that, so the popup's rows can keep pointers to the
  // elements. Each id is also the key by which a stored answer is looked up: under a changed id,
  // an answer already given would no longer be found.
  static const std::vector<PurposeConfig> purposes = {
      {"debug_maintain", true, {"Helpshift", "Keywords"}, "PURPOSE_1_TITLE", "PURPOSE_1_DESCRIPTION"},
      {"first_party_analytics", true, {}, "PURPOSE_2_TITLE", "PURPOSE_2_DESCRIPTION"},
      {"third_party_analytics", false, {"GameAnalytics"}, "PURPOSE_3_TITLE", "PURPOSE_3_DESCRIPTION"},
      {"in_app_monetisation",
       false,
       {"AdColony", "Adnet.qq", "Applovin", "Chartboost", "Pangle", "Facebook", "Fyber", "Google AdMob", "InMobi",
        "IronSource", "Mintegral", "MyTarget", "Ogury", "TapJoy", "Vungle", "Yandex"},
       "PURPOSE_4_TITLE",
       "PURPOSE_4_DESCRIPTION"},
      {"user_acquisition_performance_opti",
       true,
       {"AdColony", "Applovin", "Chartboost", "IronSource", "Mintegral", "TapJoy", "Vungle", "Facebook"},
       "PURPOSE_5_TITLE",
       "PURPOSE_5_DESCRIPTION"},
      {"revenue_attribution",
       true,
       {"Adjust", "Firebase", "Applovin", "Zelalytics"},
       "PURPOSE_6_TITLE",
       "PURPOSE_6_DESCRIPTION"},
      {"install_attribution",
       true,
       {"Adjust", "Applovin", "Zelalytics", "Firebase", "Facebook"},
       "PURPOSE_7_TITLE",
       "PURPOSE_7_DESCRIPTION"},
      {"product_functionality", true, {}, "PURPOSE_8_TITLE", "PURPOSE_8_DESCRIPTION"}};
  return purposes;
}

std::string GdprConfig::GetPartnerUrl(std::string_view partnerName) const {
  for (const std::string_view partner : kPartners) {
    // Purposes spell some names with other capitals than the list does, and an exact comparison
    // would miss them.
    if (!EqualsIgnoringCase(partner, partnerName)) continue;
    std::string page = LowerCased(std::string(partner));
    // "Google AdMob" becomes "google-admob". Only spaces are replaced; a dot in a name stays.
    std::ranges::replace(page, ' ', '-');
    return partnersUrl + "/" + page;
  }
  // PartnersPage leaves out the line of a partner for whom this is empty. "Zelalytics" is one:
  // purposes name it, but the list doesn't.
  return {};
}

}  // namespace vantor

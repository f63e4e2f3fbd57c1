#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/values/OrderedMap.h"
#include "engine/content/DataAsset.h"

namespace engine {
class Font;
}

namespace vantor {

// The popup's texts in one language, by their keys.
struct LanguageLocalisation {
  static void Describe(engine::TypeBuilder& type);
  const std::string* GetTranslation(std::string_view key) const;  // none when the key is missing

  std::string isoCode;  // "en", or for one country "en-GB"
  OrderedMap<std::string, std::string> localisationMap;
};

struct PurposeConfig {
  std::string Id;  // as ConsentStorage stores it
  bool Mandatory = false;
  std::vector<std::string> Partners;
  std::string TitleKey, DescriptionKey;
};

// The asset "ZelkorServices/Core/GDPR": what the consent popup says.
class GdprConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<GdprConfig> Instance();

  // Of the device's language; the first one for languages that aren't there, none when there is no language at all.
  const LanguageLocalisation* GetLanguageLocalisation() const;
  const std::string* GetTranslation(std::string_view key) const;
  // For languages whose letters have forms of their own; none for others.
  static engine::Ptr<engine::Font> GetFontAsset();
  std::string GetTermsUrl() const;
  std::string GetPrivacyPolicyUrl() const;

  // The eight purposes, and the page of a partner; empty for one who has none.
  static const std::vector<PurposeConfig>& Purposes();
  std::string GetPartnerUrl(std::string_view partnerName) const;

  std::string debugCulture, customTermsUrl, customPrivacyPolicyUrl;
  bool forceLandscapeInEditor = false;
  int indexPageToUse = 0;
  std::vector<LanguageLocalisation> LanguageLocalisations;
  std::string consentApiUrl;                     // where answers are sent; nothing is sent without it
  std::string siteUrl, partnersUrl, contentUrl;  // the maker's pages, those of partners, and pictures
};

}  // namespace vantor

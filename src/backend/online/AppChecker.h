#pragma once

#include <string>
#include <vector>

#include "engine/content/DataAsset.h"
#include "engine/types/Enum.h"

namespace vantor {

// Apps of other makers.
ENGINE_ENUM(AppName, FACEBOOK, MESSENGER);

struct AppListerElement {
  static void Describe(engine::TypeBuilder& type);
  std::string appName;          // of AppName, in whatever case
  std::string androidBundleId;  // the package
  std::string iosURLScheme, iosAppId;
};

class AppCheckerLister : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<AppCheckerLister> Instance();

  const AppListerElement* TryGetAppListerElement(AppName appName) const;  // none when the app isn't listed
  std::string GetUrlFromAppName(AppName appName) const;                   // its package

  std::vector<AppListerElement> elements;
};

// Opens what lies outside the program.
class AppChecker {
 public:
  // Puts the values of LinkFormatterService into the link first, when that service runs. Only web, mail and store links
  // are opened.
  static void OpenURL(std::string url);
  static bool IsInstalled(AppName appName);
  static void OpenAppInMobileStore(AppName appName);
};

}  // namespace vantor

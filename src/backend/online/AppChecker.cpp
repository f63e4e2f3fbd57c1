/*
 * Opens links and store pages outside the program and asks a platform plugin whether another app
 * is installed. The apps are found by AppName in a content asset that holds their package ids,
 * which the plugin and the store link both need. Store pages go through OpenURL too, so their
 * links get the same template values as other links.
 */
#include "backend/online/AppChecker.h"

#include <algorithm>

#include "backend/online/LinkFormatterService.h"
#include "backend/platform/Plugins.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"

namespace vantor {

void AppListerElement::Describe(engine::TypeBuilder& type) {
  type.Class<AppListerElement>("Zelkor.AppChecker.AppListerElement")
      .Field("appName", &AppListerElement::appName)
      .Field("androidBundleId", &AppListerElement::androidBundleId)
      .Field("iosURLScheme", &AppListerElement::iosURLScheme)
      .Field("iosAppId", &AppListerElement::iosAppId);
}

void AppCheckerLister::Describe(engine::TypeBuilder& type) {
  type.Class<AppCheckerLister>("Zelkor.AppChecker.AppCheckerLister")
      .Base<engine::DataAsset>()
      .Field("elements", &AppCheckerLister::elements);
}

engine::Ptr<AppCheckerLister> AppCheckerLister::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<AppCheckerLister>("ZelkorServices/AppChecker", "AppCheckerLister");
}

const AppListerElement* AppCheckerLister::TryGetAppListerElement(AppName appName) const {
  // The case of the listed name doesn't matter, so an entry "Facebook" answers for FACEBOOK. When
  // two entries name the same app, the first one counts.
  const auto found = std::ranges::find_if(elements, [appName](const AppListerElement& element) {
    return engine::ParseEnum<AppName>(element.appName, true) == appName;
  });
  // The result points into elements, so it holds only until that vector changes.
  return found != elements.end() ? &*found : nullptr;
}

std::string AppCheckerLister::GetUrlFromAppName(AppName appName) const {
  const AppListerElement* element = TryGetAppListerElement(appName);
  return element != nullptr ? element->androidBundleId : "";
}

void AppChecker::OpenURL(std::string url) {
  if (const auto formatter = TryGetService<LinkFormatterService>()) {
    url = formatter->FormatLink(std::move(url));
  }
  engine::Application::Current().OpenLink(url);
}

bool AppChecker::IsInstalled(AppName appName) {
  const auto lister = AppCheckerLister::Instance();
  // Without the asset or an entry for the app, the plugin is asked about an empty package.
  const std::string package = lister ? lister->GetUrlFromAppName(appName) : "";
  // Only the exact text "true" means installed; another reply counts as not installed.
  return Plugins::Current().Call("vantor.plugins.AppChecker", "IsApplicationInstalled", package) == "true";
}

void AppChecker::OpenAppInMobileStore(AppName appName) {
  const auto lister = AppCheckerLister::Instance();
  const AppListerElement* element = lister ? lister->TryGetAppListerElement(appName) : nullptr;
  // An app that isn't listed ends in the log and opens nothing, as the link below reads the
  // package through this pointer.
  if (element == nullptr) {
    return ZelLog::Error("AppChecker",
                         engine::Format("Could not find any element for app: {0}", engine::EnumText(appName)));
  }
  OpenURL("market://details?id=" + element->androidBundleId);
}

}  // namespace vantor

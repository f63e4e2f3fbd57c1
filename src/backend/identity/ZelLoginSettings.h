#pragma once

#include <vector>

#include "backend/clients/OverridableRemoteSettingsAsset.h"

namespace vantor {

class ZelLoginSettings : public OverridableRemoteSettingsAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<ZelLoginSettings> Instance();

  bool _offlineMode = false;           // the game starts without a token, and sends nothing for one
  int _authTimeoutSeconds = 10;        // of each step of the login
  std::vector<std::string> Providers;  // full names of classes that implement IZelLoginProvider

  // For the developer tools: whom the game takes for its player from the next start on.
  std::string _authId, _authToken;
  void SaveAuthID();
  void SaveAuthToken();

 protected:
  const std::string& OverridableUrl(const ModuleUrls& urls) const override { return urls.zel_login; }
};

}  // namespace vantor

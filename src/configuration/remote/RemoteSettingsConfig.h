#pragma once

#include "configuration/remote/SettingsDocument.h"

namespace vantor {

// The settings asset "ZelkorServices/LiveOps/RemoteSettings".
class RemoteSettingsConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<RemoteSettingsConfig> Instance();

  // The address of a file for this application; empty when the server or the application has no name.
  std::string AppUrl(std::string_view fileName) const;
  // Empty when none is shipped.
  std::shared_ptr<const engine::JsonDocument> DefaultBaselineData() const;

  std::string baseUrl;  // of the files' server; nothing is asked without one
  std::string segmentationFileNameDev = "segmentation.json";
  std::string segmentationFileNameProd = "segmentation-prod.json";
  int webRequestTimeoutSeconds = 2;  // that the start waits for each of its two files
  std::string fallbackPlatform = "ios";
  // The settings document that comes with the game, for as long as there is no other, and what developers call it.
  engine::Ptr<SettingsDocument> defaultBaselineData;
  std::string defaultBaselineName, defaultBaselineId, defaultBaselineEtag;
};

}  // namespace vantor

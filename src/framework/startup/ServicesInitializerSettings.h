#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// Which services the program has, and how they start.
class ServicesInitializerSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<ServicesInitializerSettings> Instance();
  void OnLoad() override;  // tells of services that aren't there

  bool instantiateServicesOnAwake = true;  // else somebody calls InstantiateServices
  bool initializeServicesOnAwake = true;   // else somebody calls InitializeServices
  int serviceInitTimeout = 10;             // of one service, in seconds
  bool failIfOneServiceFails = false;
  bool forceSequentialInitialization = false;
  bool activateAllTrackers = false;             // report every service to analytics
  std::vector<std::string> registeredServices;  // full names of their classes, in the order in which they are made
};

}  // namespace vantor

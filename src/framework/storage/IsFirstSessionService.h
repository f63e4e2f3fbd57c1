#pragma once

#include <string>
#include <vector>

#include "core/services/Service.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class DataCacheLocal;

class IsFirstSessionConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<IsFirstSessionConfig> Instance();

  // Whether the first session has passed as soon as all services have started.
  bool markFirstSessionPassAutomatically = true;
  // Keys of the local store. When there are any, they decide: a session is the first one while one of them is missing.
  std::vector<std::string> customDetectionKeys;
};

// Knows whether the game runs for the first time since it was installed. The answer of the start holds for the whole
// run.
class IsFirstSessionService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* DefaultDetectionKey = "IsFirstSession.Flag";
  static void Describe(engine::TypeBuilder& type);

  bool Detected() const noexcept { return _detected; }
  void MarkFirstSessionPass();

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  bool _detected = false;
};

}  // namespace vantor

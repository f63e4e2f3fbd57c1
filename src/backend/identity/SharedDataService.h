#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCacheLocal;

// Where values lie that several applications of the maker read.
class ISharedDataController : public engine::Shared {
 public:
  virtual void Init(engine::Ref<DataCacheLocal> dataCacheLocal) = 0;
  virtual void SetString(std::string_view key, std::string value) = 0;
  virtual std::string GetString(std::string_view key) const = 0;
  virtual void SetInt(std::string_view key, int value) = 0;
  virtual std::optional<int> GetInt(std::string_view key) const = 0;
  virtual void SetFloat(std::string_view key, float value) = 0;
  virtual std::optional<float> GetFloat(std::string_view key) const = 0;
  virtual bool CanShareData() const = 0;
  virtual void Reset() = 0;
};

// The platform lets applications share nothing.
class AndroidController : public ISharedDataController {
 public:
  void Init(engine::Ref<DataCacheLocal>) override {}
  void SetString(std::string_view, std::string) override {}
  std::string GetString(std::string_view) const override { return {}; }
  void SetInt(std::string_view, int) override {}
  std::optional<int> GetInt(std::string_view) const override { return {}; }
  void SetFloat(std::string_view, float) override {}
  std::optional<float> GetFloat(std::string_view) const override { return {}; }
  bool CanShareData() const override { return false; }
  void Reset() override {}
};

// Keeps the values in the local store, for runs outside a device.
class EditorController : public ISharedDataController {
 public:
  static constexpr const char* PREFIX = "SharedData_";
  void Init(engine::Ref<DataCacheLocal> dataCacheLocal) override { _dataCacheLocal = std::move(dataCacheLocal); }
  void SetString(std::string_view key, std::string value) override;
  std::string GetString(std::string_view key) const override;
  void SetInt(std::string_view key, int value) override;
  std::optional<int> GetInt(std::string_view key) const override;
  void SetFloat(std::string_view key, float value) override;
  std::optional<float> GetFloat(std::string_view key) const override;
  bool CanShareData() const override { return true; }
  void Reset() override { _dataCacheLocal = {}; }

 private:
  engine::Ref<DataCacheLocal> _dataCacheLocal;
};

// Values that other applications of the maker may read, where the platform allows it; among them which version of this
// one is installed. Without a controller it knows nothing.
class SharedDataService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // In place of the platform's, from the next start to the reset after it.
  void SetController(engine::Ptr<ISharedDataController> controller) { _controller = std::move(controller); }

  void SetString(std::string_view key, std::string value);
  void SetInt(std::string_view key, int value);
  void SetFloat(std::string_view key, float value);
  std::optional<std::string> GetString(std::string_view key) const;
  std::optional<int> GetInt(std::string_view key) const;
  std::optional<float> GetFloat(std::string_view key) const;
  bool CanShareData() const { return _controller && _controller->CanShareData(); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void SaveVersion();
  engine::Ptr<ISharedDataController> _controller;
};

}  // namespace vantor

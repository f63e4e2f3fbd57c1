/*
 * Lets a test decide what remote settings hold. ServeDocument registers the service and then sets
 * its JSON text, which is read over a record whenever settings are asked for.
 */
#pragma once

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {

// Serves the settings document that a test gives it.
class TestRemoteSettings : public engine::Shared, public IService, public IRemoteSettings {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<TestRemoteSettings>().Base<IService>(); }
  engine::Task<ServiceInitializationResponse> AsyncInit() override { co_return ServiceInitializationResponse::Success; }
  void ResetService() override {}

  // An empty object names no member, so it overwrites nothing.
  std::string document = "{}";

 private:
  void Overwrite(const engine::TypeInfo& type, void* record) const override {
    engine::RecordFromJson(type, record, document);
  }
};

inline void ServeDocument(engine::TestApp& test, std::string document) {
  // The text is set after Serve returns; settings read while the service is being served still
  // come from "{}".
  Serve<TestRemoteSettings>(test)->document = std::move(document);
}

}  // namespace vantor

/*
 * Looks through the services of the ServicesManager for those that implement IRemoteSettings, and
 * holds the list of record types that read the document. Find() takes the first match, while
 * DependencyClasses() names the types of all.
 */
#include "configuration/remote/IRemoteSettings.h"

#include "core/services/ServicesManager.h"

namespace vantor {

namespace {

const IRemoteSettings* AsRemoteSettings(const ServiceWrapper& service) {
  return dynamic_cast<const IRemoteSettings*>(service.Instance().Get());
}

}  // namespace

const IRemoteSettings* IRemoteSettings::Find() {
  for (const auto& service : ServicesManager::Instance().Services()) {
    if (const IRemoteSettings* settings = AsRemoteSettings(*service)) return settings;
  }
  return nullptr;
}

std::vector<IRemoteSettings::Reader>& IRemoteSettings::ListedReaders() {
  // Local to the function, so that it exists as soon as the first kIsReader adds to it during
  // static initialisation, whose order across files isn't fixed.
  static std::vector<Reader> readers;
  return readers;
}

std::vector<const engine::TypeInfo*> IRemoteSettings::Readers() {
  std::vector<const engine::TypeInfo*> records;
  for (const Reader reader : ListedReaders()) records.push_back(&reader());
  return records;
}

std::vector<const engine::TypeInfo*> IRemoteSettings::DependencyClasses() {
  std::vector<const engine::TypeInfo*> types;
  for (const auto& service : ServicesManager::Instance().Services()) {
    if (AsRemoteSettings(*service) != nullptr) types.push_back(&service->Type());
  }
  return types;
}

}  // namespace vantor

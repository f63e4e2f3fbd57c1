#pragma once

#include <vector>

#include "engine/types/Type.h"

namespace vantor {

// Implemented by the service that knows the settings document: the one that the maker's server gave to this device, or
// else the one that came with the game. Each reader maps the whole of it onto a record of its own, by field names.
class IRemoteSettings {
 public:
  // The document of the game, for services that name DependencyClasses() among their dependencies. A game without such
  // a service has an empty document.
  template <class T>
  static T Get() {
    const IRemoteSettings* settings = Find();
    return settings != nullptr ? settings->GetConfig<T>() : T();
  }
  static const IRemoteSettings* Find();
  static std::vector<const engine::TypeInfo*> DependencyClasses();

  // What the document doesn't name has its default.
  template <class T>
  T GetConfig() const {
    T record;
    GetConfigOverwrite(record);
    return record;
  }
  // What the document doesn't name keeps its value; lists are replaced. Throws FormatError for a malformed document.
  template <class T>
  void GetConfigOverwrite(T& record) const {
    static_cast<void>(kIsReader<T>);
    Overwrite(engine::TypeInfoOf<T>(), &record);
  }

  // All records that this program reads the document with: what none of them has, nobody reads.
  static std::vector<const engine::TypeInfo*> Readers();

 protected:
  ~IRemoteSettings() = default;

 private:
  using Reader = const engine::TypeInfo& (*)();
  static std::vector<Reader>& ListedReaders();
  // Written down before the program begins, for each record that it names above.
  template <class T>
  inline static const bool kIsReader = (ListedReaders().push_back(&engine::TypeInfoOf<T>), true);

  virtual void Overwrite(const engine::TypeInfo& type, void* record) const = 0;
};

}  // namespace vantor

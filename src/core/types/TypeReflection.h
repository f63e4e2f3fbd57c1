#pragma once

#include <string>
#include <vector>

#include "engine/types/Type.h"

namespace engine {
class DataAsset;
}

namespace vantor {

// The classes of the program by what they implement or derive from. Registries of plug-ins are filled this way:
//
//   for (const auto& controller : GetInstances<IPromptController>()) controller->Initialize();
//
// A class joins them by naming the base in its description, and by being listed among the types of its room.
// In the order in which the rooms listed them.
inline const std::vector<const engine::TypeInfo*>& GetAllTypes() { return engine::TypeRegistry::Current().All(); }
// Those that aren't abstract, the class itself included.
std::vector<const engine::TypeInfo*> GetTypesThatImplementsInterface(const engine::TypeInfo& type);
template <class T>
std::vector<const engine::TypeInfo*> GetTypesThatImplementsInterface() {
  return GetTypesThatImplementsInterface(engine::TypeInfoOf<T>());
}
template <class T>
std::vector<const engine::TypeInfo*> GetTypesThatInheritFrom() {
  return GetTypesThatImplementsInterface<T>();
}

// None, after a word to the log, when its constructor fails or wants arguments.
engine::Ptr<engine::Shared> TryCreate(const engine::TypeInfo& type);

// A new instance of each. The list misses those that can't be made.
template <class T>
std::vector<engine::Ptr<T>> GetInstances() {
  std::vector<engine::Ptr<T>> instances;
  for (const engine::TypeInfo* type : GetTypesThatImplementsInterface<T>()) {
    if (const engine::Ptr<engine::Shared> made = TryCreate(*type)) instances.push_back(engine::As<T>(made));
  }
  return instances;
}
// The same, but the first that can't be made ends it with its error.
template <class T>
std::vector<engine::Ptr<T>> GetClassesThatImplementsInterface() {
  std::vector<engine::Ptr<T>> instances;
  for (const engine::TypeInfo* type : GetTypesThatImplementsInterface<T>()) {
    instances.push_back(engine::As<T>(type->Create()));
  }
  return instances;
}
template <class T>
std::vector<engine::Ptr<T>> GetClassesThatInheritFrom() {
  return GetClassesThatImplementsInterface<T>();
}

// One asset for each class that derives from the given one, unless the caller has one already: the first that is
// loaded, or else a new one.
std::vector<engine::Ptr<engine::DataAsset>> GetScriptableInstances(
    const engine::TypeInfo& base, const std::vector<engine::Ptr<engine::DataAsset>>& alreadyFoundClasses);

// Without namespaces and outer classes: "Wagon", "List<Wagon>".
std::string GetSimpleName(const engine::TypeInfo& type);
std::string GetSimpleName(const engine::ValueType& type);

// --- class templates: any class that was made from one stands for it ---

// Whether the class or one above it was made from the template.
bool IsSubclassOfRawGeneric(const engine::TypeInfo& toCheck, const engine::TypeInfo& generic);
// Those whose direct base was, and those with such a base anywhere above.
std::vector<const engine::TypeInfo*> GetTypesThatImplementsGenericClass(const engine::TypeInfo& generic);
std::vector<const engine::TypeInfo*> GetAllTypesImplementingOpenGenericInterface(const engine::TypeInfo& generic);

}  // namespace vantor

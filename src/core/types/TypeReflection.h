#pragma once

#include <string>
#include <vector>

#include "engine/types/Type.h"

namespace engine {
class DataAsset;
}

namespace Zelkor {

struct ReflectionVersion {
  static constexpr const char* Version = "2.1.2";
};

// The classes of the program by what they implement or derive from. Registries of plug-ins are filled this way:
//
//   for (const auto& controller : TypeReflection::GetInstances<IPromptController>()) controller->Initialize();
//
// A class joins them by naming the base in its description, and by being listed among the types of its room.
namespace TypeReflection {

using engine::Ptr, engine::TypeInfo;
using Types = std::vector<const TypeInfo*>;

// In the order in which the rooms listed them.
inline const Types& GetAllTypes() { return engine::TypeRegistry::Current().All(); }
// Those that aren't abstract, the class itself included.
Types GetTypesThatImplementsInterface(const TypeInfo& type);
template <class T>
Types GetTypesThatImplementsInterface() {
  return GetTypesThatImplementsInterface(engine::TypeInfoOf<T>());
}
template <class T>
Types GetTypesThatInheritFrom() {
  return GetTypesThatImplementsInterface<T>();
}

// None, after a word to the log, when its constructor fails or wants arguments.
Ptr<engine::Shared> TryCreate(const TypeInfo& type);

// A new instance of each. The list misses those that can't be made.
template <class T>
std::vector<Ptr<T>> GetInstances() {
  std::vector<Ptr<T>> instances;
  for (const TypeInfo* type : GetTypesThatImplementsInterface<T>()) {
    if (const Ptr<engine::Shared> made = TryCreate(*type)) instances.push_back(engine::As<T>(made));
  }
  return instances;
}
// The same, but the first that can't be made ends it with its error.
template <class T>
std::vector<Ptr<T>> GetClassesThatImplementsInterface() {
  std::vector<Ptr<T>> instances;
  for (const TypeInfo* type : GetTypesThatImplementsInterface<T>()) {
    instances.push_back(engine::As<T>(type->Create()));
  }
  return instances;
}
template <class T>
std::vector<Ptr<T>> GetClassesThatInheritFrom() {
  return GetClassesThatImplementsInterface<T>();
}

// One asset for each class that derives from the given one, unless the caller has one already: the first that is
// loaded, or else a new one.
std::vector<Ptr<engine::DataAsset>> GetScriptableInstances(
    const TypeInfo& base, const std::vector<Ptr<engine::DataAsset>>& alreadyFoundClasses);

// Without namespaces and outer classes: "Wagon", "List<Wagon>".
std::string GetSimpleName(const TypeInfo& type);
std::string GetSimpleName(const engine::ValueType& type);

// --- class templates: any class that was made from one stands for it ---

// Whether the class or one above it was made from the template.
bool IsSubclassOfRawGeneric(const TypeInfo& toCheck, const TypeInfo& generic);
// Those whose direct base was, and those with such a base anywhere above.
Types GetTypesThatImplementsGenericClass(const TypeInfo& generic);
Types GetAllTypesImplementingOpenGenericInterface(const TypeInfo& generic);

}  // namespace TypeReflection

}  // namespace Zelkor

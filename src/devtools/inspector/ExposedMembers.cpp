/*
 * Finds what the inspector can list: the exposed classes, their marked fields, properties and
 * methods, and the living instances of a type. The three searches for members share ForEachSeen,
 * which goes from the class up through its bases and reports a name once, from the first class
 * that has it. Static members are listed only for the class that declares them, so derived classes
 * don't repeat them.
 */
#include "devtools/inspector/ExposedMembers.h"

#include <algorithm>
#include <set>

#include "core/objects/GameObjectExtensions.h"
#include "core/types/TypeReflection.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"

namespace vantor {

namespace {

// Calls the function with each member that the class sees, and the class that has it.
template <class Member, class F>
void ForEachSeen(const engine::TypeInfo& type, const std::vector<Member>& (engine::TypeInfo::*members)() const,
                 bool isInherited, std::set<std::string_view>& names, const F& function) {
  // Own members come before those of the bases, so a name declared again hides the inherited one.
  // Inherited names that start with an underscore are passed over without being recorded.
  for (const Member& member : (type.*members)()) {
    const bool isHidden = isInherited && member.name.starts_with('_');
    if (!isHidden && names.insert(member.name).second) function(type, member);
  }
  // The names are shared by the whole climb, so a base that is reached along two ways reports its
  // members once.
  for (const engine::TypeInfo* base : type.Bases()) ForEachSeen(*base, members, true, names, function);
}

// The marks of an operation are those of the nearest class that marks it.
const engine::Options* FindMarked(const engine::TypeInfo& type, std::string_view name) {
  // Operations are matched by name alone. An unmarked one doesn't end the search, which goes on in
  // the bases.
  for (const engine::OperationInfo& operation : type.Operations()) {
    if (operation.name == name && operation.options.Has("ExposeMethod")) return &operation.options;
  }
  for (const engine::TypeInfo* base : type.Bases()) {
    if (const engine::Options* marked = FindMarked(*base, name)) return marked;
  }
  return nullptr;
}

template <class Representation, class Member>
ExposedMembers FindValues(const engine::TypeInfo& type, const std::vector<Member>& (engine::TypeInfo::*members)() const,
                          const char* mark) {
  ExposedMembers found;
  std::set<std::string_view> names;
  ForEachSeen(type, members, false, names, [&](const engine::TypeInfo& owner, const Member& member) {
    // By now the name is taken, so an unmarked field in a derived class also hides a marked one of
    // the same name above it.
    if (!member.options.Has(mark)) return;
    const auto exposed = engine::New<Representation>(type, owner, member);
    // Type infos are compared by address: the owner is the type itself only for members that it
    // declares.
    if (&owner == &type || !exposed->isStatic) found.push_back(exposed);
  });
  return found;
}

}  // namespace

std::vector<const engine::TypeInfo*> FindExposedClasses() {
  std::vector<const engine::TypeInfo*> exposed;
  std::ranges::copy_if(GetAllTypes(), std::back_inserter(exposed),
                       [](const engine::TypeInfo* type) { return IsExposedClass(*type); });
  return exposed;
}

ExposedMembers FindExposedFields(const engine::TypeInfo& type) {
  return FindValues<ExposedFieldRepresentation>(type, &engine::TypeInfo::Fields, "ExposeField");
}
ExposedMembers FindExposedProperties(const engine::TypeInfo& type) {
  return FindValues<ExposedPropertyRepresentation>(type, &engine::TypeInfo::Properties, "ExposeProperty");
}

ExposedMembers FindExposedMethods(const engine::TypeInfo& type) {
  ExposedMembers found;
  std::set<std::string_view> names;
  ForEachSeen(type, &engine::TypeInfo::Operations, false, names,
              [&](const engine::TypeInfo& owner, const engine::OperationInfo& method) {
                // Unlike with values, an override needs no mark of its own: if a class declares
                // Hit without one and its base marks Hit, the method is the derived one and the
                // options are the base's.
                const engine::Options* marked = FindMarked(owner, method.name);
                if (marked == nullptr || (&owner != &type && method.isStatic)) return;
                found.push_back(engine::New<ExposedMethodRepresentation>(type, owner, method, *marked));
              });
  return found;
}

std::vector<engine::Ref<engine::Object>> GetInstancesOfType(const engine::TypeInfo& type) {
  std::vector<engine::Ref<engine::Object>> instances;
  if (type.Is(engine::TypeInfoOf<engine::Component>())) {
    engine::SceneWorld::Current().ForEachObject(true, [&](engine::SceneObject& object) {
      for (engine::Component* component : object.Components()) {
        // Components that are being destroyed are left out, since the inspector would hold on to
        // objects about to go.
        const bool matches = !component->IsDying() && type.From(component) != nullptr;
        if (matches && IsSceneObject(engine::Ref(&object))) instances.emplace_back(component);
      }
      return true;
    });
  } else if (type.Is(engine::TypeInfoOf<engine::DataAsset>())) {
    // Goes through loaded assets only, so one that hasn't been loaded yet isn't found.
    for (const auto& asset : engine::Content::Current().Loaded<engine::DataAsset>()) {
      if (type.From(asset.Get()) != nullptr) instances.emplace_back(asset.Get());
    }
  } else {
    // The list stays empty, as it does when there are no instances; only the log tells the two
    // cases apart.
    engine::LogInfo("Could not find instances of '" + GetSimpleName(type) + "': This type is not supported yet!");
  }
  return instances;
}

// Null means the static members here too, as it does in the groups of CellTree.
std::string GetInstanceName(engine::Object* instance) { return instance != nullptr ? instance->Name() : "STATIC"; }

}  // namespace vantor

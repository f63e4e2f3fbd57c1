/*
 * Picks classes out of the type registry by what they derive from, and makes instances of them.
 * The queries go through Select, which runs a condition over all registered types, so results keep
 * the order of registration and a class that isn't registered can't appear. Class templates are
 * recognised by comparing full names up to the "<".
 */
#include "core/types/TypeReflection.h"

#include <algorithm>
#include <iterator>

#include "core/types/IntrospectionExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"

using namespace engine;

namespace vantor {

namespace {

template <class Condition>
std::vector<const TypeInfo*> Select(Condition condition) {
  std::vector<const TypeInfo*> found;
  std::ranges::copy_if(GetAllTypes(), std::back_inserter(found),
                       [&](const TypeInfo* type) { return condition(*type); });
  return found;
}

template <class Condition>
bool HasBase(const TypeInfo& type, Condition condition) {
  return std::ranges::any_of(type.Bases(), [&](const TypeInfo* base) { return condition(*base); });
}

// Without a "<", find gives npos and the whole name is kept.
std::string_view TemplateOf(const TypeInfo& type) {
  const std::string_view name = type.FullName();
  return name.substr(0, name.find('<'));
}

// The template arguments don't count: RuleOf<3> matches RuleOf<9>. The first type must itself end
// in ">", so an ordinary class never matches.
bool IsSameTemplate(const TypeInfo& type, const TypeInfo& generic) {
  return type.FullName().ends_with('>') && TemplateOf(type) == TemplateOf(generic);
}

}  // namespace

std::vector<const TypeInfo*> GetTypesThatImplementsInterface(const TypeInfo& type) {
  return Select([&](const TypeInfo& each) { return !each.IsAbstract() && each.Is(type); });
}

// Any exception ends here as a log entry and an empty pointer, which lets GetInstances go on with
// the next class.
Ptr<engine::Shared> TryCreate(const TypeInfo& type) {
  try {
    return type.Create();
  } catch (...) {
    engine::LogException(std::current_exception());
    return {};
  }
}

std::vector<Ptr<engine::DataAsset>> GetScriptableInstances(
    const TypeInfo& base, const std::vector<Ptr<engine::DataAsset>>& alreadyFoundClasses) {
  // Taken once before the loop, so assets made below aren't among them.
  const auto loaded = engine::Content::Current().Loaded<engine::DataAsset>();
  std::vector<Ptr<engine::DataAsset>> instances;
  for (const TypeInfo* type : GetTypesThatImplementsInterface(base)) {
    // The base is in the list when it isn't abstract, hence the test for it. An asset of the
    // caller counts only for its exact class, while a loaded one further down may also be of a
    // derived class.
    if (type == &base || std::ranges::any_of(alreadyFoundClasses, [&](const Ptr<engine::DataAsset>& asset) {
          return asset && &asset->Type() == type;
        })) {
      continue;
    }
    const auto present = std::ranges::find_if(loaded, [&](const auto& asset) { return asset->Type().Is(*type); });
    instances.push_back(present != loaded.end() ? *present : engine::As<engine::DataAsset>(type->Create()));
  }
  return instances;
}

std::string GetSimpleName(const TypeInfo& type) { return std::string(type.ShortName()); }

// Lists go by their element, however deeply nested. For a name without a dot, npos + 1 wraps to 0
// and the whole name stays, as with "float".
std::string GetSimpleName(const engine::ValueType& type) {
  if (IsList(type)) return "List<" + GetSimpleName(*type.Element()) + ">";
  const std::string name = type.Name();
  return name.substr(name.rfind('.') + 1);
}

bool IsSubclassOfRawGeneric(const TypeInfo& toCheck, const TypeInfo& generic) {
  return IsSameTemplate(toCheck, generic) ||
         HasBase(toCheck, [&](const TypeInfo& base) { return IsSubclassOfRawGeneric(base, generic); });
}

// Looks one step up only: FailingRule is found through its base RuleOf<3>, but a class derived
// from FailingRule wouldn't be.
std::vector<const TypeInfo*> GetTypesThatImplementsGenericClass(const TypeInfo& generic) {
  return Select([&](const TypeInfo& type) {
    return HasBase(type, [&](const TypeInfo& base) { return IsSameTemplate(base, generic); });
  });
}

// Climbs all the way, but starts at the bases, so being made from the template isn't enough for a
// class itself.
std::vector<const TypeInfo*> GetAllTypesImplementingOpenGenericInterface(const TypeInfo& generic) {
  return Select([&](const TypeInfo& type) {
    return HasBase(type, [&](const TypeInfo& base) { return IsSubclassOfRawGeneric(base, generic); });
  });
}

}  // namespace vantor

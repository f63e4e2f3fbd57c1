/*
 * Collects the game's own parameters as their constants are initialized, and searches them by
 * name.
 */
#include "configuration/types/EntityParameters.h"

#include <algorithm>

namespace vantor {
namespace {

std::vector<EntityParameter>& All() {
  // Created on first use, since constants are initialized before main, and never destroyed, so it
  // also serves late destructors.
  static auto& all = *new std::vector<EntityParameter>;
  return all;
}

}  // namespace

EntityParameter EntityParameters::BuiltIn(std::string_view name, bool permanent) {
  return All().emplace_back(name, permanent);
}

const EntityParameter* EntityParameters::Find(std::string_view name) {
  const auto found = std::ranges::find(All(), name, &EntityParameter::Name);
  return found != All().end() ? &*found : nullptr;
}

}  // namespace vantor

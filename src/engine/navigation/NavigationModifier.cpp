/*
 * Describes a modifier's fields to the type system and keeps the modifier in the current
 * navigation world's list while it is enabled. The rules made for a surface read that list, so a
 * disabled one has no say there.
 */
#include "engine/navigation/NavigationModifier.h"

#include "engine/navigation/NavigationWorld.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationModifier::Describe(TypeBuilder& type) {
  type.Class<NavigationModifier>()
      .Base<Component>()
      .Field("agentType", &NavigationModifier::_agentType)
      .Field("area", &NavigationModifier::_area)
      .Field("ignored", &NavigationModifier::_ignored)
      .Field("links", &NavigationModifier::_links)
      .Single();
}

void NavigationModifier::OnEnable() { NavigationWorld::Current().modifiers.push_back(this); }
void NavigationModifier::OnDisable() { std::erase(NavigationWorld::Current().modifiers, this); }

}  // namespace engine

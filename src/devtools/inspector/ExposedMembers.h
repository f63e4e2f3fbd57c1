#pragma once

#include "devtools/inspector/ExposedRepresentation.h"

namespace vantor {

using ExposedMembers = std::vector<engine::Ptr<ParentExposedRepresentation>>;

// In the order in which the rooms listed them.
std::vector<const engine::TypeInfo*> FindExposedClasses();
// Own members first, then what the class inherits: no static ones, and none that belong to the base alone, whose names
// begin with "_". What a class describes anew is listed once, and marked when the base's is.
ExposedMembers FindExposedFields(const engine::TypeInfo& type);
ExposedMembers FindExposedProperties(const engine::TypeInfo& type);
ExposedMembers FindExposedMethods(const engine::TypeInfo& type);

// Components in the scenes, active or not, or the assets that are loaded. For other classes there are none, after a
// word to the log.
std::vector<engine::Ref<engine::Object>> GetInstancesOfType(const engine::TypeInfo& type);
// "STATIC" stands for none.
std::string GetInstanceName(engine::Object* instance);

}  // namespace vantor

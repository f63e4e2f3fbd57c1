#pragma once

#include "configuration/types/EntityParameters.h"
#include "entities/model/EntityTag.h"

// Names that were written by hand, as parameters and tags of the game: case and blanks around them don't matter.
namespace vantor {

struct EntityParameterProvider {
  // None when the game has no such parameter.
  static const EntityParameter* GetParameter(std::string_view name);
};

struct EntityTagProvider {
  // Empty when the game has no such tag.
  static EntityTag GetTag(std::string_view name);
  // Those that there are.
  static EntityTagList GetTags(const std::vector<std::string>& names);
};

}  // namespace vantor

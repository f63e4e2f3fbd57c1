/*
 * Adds the two text types to the type registry and makes .ttf and .otf files load as Font objects.
 */
#include "engine/content/Content.h"
#include "engine/text/Font.h"
#include "engine/text/FontMaterial.h"

namespace engine {

void RegisterTextTypes() {
  TypeRegistry::Current().Add<Font, FontMaterial>();
  const auto read = [](const std::filesystem::path& file) { return New<Font>("", file.string()); };
  Content::Current().AddKind(".ttf", read);
  Content::Current().AddKind(".otf", read);
}

}  // namespace engine

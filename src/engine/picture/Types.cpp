#include "engine/picture/Types.h"

#include "engine/content/Content.h"
#include "engine/picture/AuthoredMaterial.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/LodGroup.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Surroundings.h"
#include "engine/picture/Texture.h"

namespace engine {

void RegisterPictureTypes() {
  TypeRegistry::Current()
      .Add<Texture, Sprite, Mesh, AuthoredMesh, Material, AuthoredMaterial, Camera, Light, MeshRenderer, LodGroup,
           Surroundings>();
  Content& content = Content::Current();
  content.AddKind(".sprite.json", TypeInfoOf<Sprite>());
  content.AddKind(".mesh.json", TypeInfoOf<AuthoredMesh>());
  content.AddKind(".material.json", TypeInfoOf<AuthoredMaterial>());
  content.AddKind(".page.png", [](const std::filesystem::path& file) { return Texture::FromFile(file); });
  content.AddKind(".tile.png", [](const std::filesystem::path& file) {
    return Texture::FromFile(file, {.repeat = true, .mipmaps = true});
  });
}

}  // namespace engine

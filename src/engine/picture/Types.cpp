/*
 * Makes the picture types known by name and ties file endings to what is loaded from them. The two
 * JSON endings map to authored types, while the image endings map to functions that hand the path
 * to BuiltPictures.
 */
#include "engine/content/Content.h"
#include "engine/picture/AuthoredMaterial.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/BuiltPictures.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/LodGroup.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/picture/Texture.h"

namespace engine {

void RegisterPictureTypes() {
  TypeRegistry::Current()
      .Add<Texture, Sprite, Mesh, AuthoredMesh, Material, AuthoredMaterial, Camera, Light, MeshRenderer, LodGroup,
           SpriteRenderer>();
  Content& content = Content::Current();
  content.AddKind(".mesh.json", TypeInfoOf<AuthoredMesh>());
  content.AddKind(".material.json", TypeInfoOf<AuthoredMaterial>());
  for (const char* ending : {".svg", ".png"}) {
    // BuiltPictures is looked up when a file is loaded, not here, so registering doesn't need it
    // yet.
    content.AddKind(ending, [](const std::filesystem::path& file) { return BuiltPictures::Current().Load(file); });
    content.AddKind(std::string(".tile") + ending,
                    [](const std::filesystem::path& file) { return BuiltPictures::Current().LoadTile(file); });
  }
}

}  // namespace engine

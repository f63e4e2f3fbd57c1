#pragma once

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class Graphics;
class Material;
class Mesh;
class RenderTexture;
class Texture;

// Materials of standard shaders, without values of their own.
struct StandardMaterials {
  static StandardMaterials& Current();
  StandardMaterials();
  Ptr<Material> interface, copy, sky, shadowCaster;
};

// One unit wide around the origin. It faces cameras that look along z.
Mesh& UnitSquare();

// Draws over the whole target of `graphics`.
void DrawScreen(Graphics& graphics, const Material& material, size_t pass = 0);
// Copies a region, in texture coordinates, to all of a texture, which becomes the target.
void CopyRegion(Graphics& graphics, const Ptr<Texture>& from, Rect region, RenderTexture& to);
// Gives the shader the numbers of a material that isn't drawn as instances.
void SetNumbers(const Material& material);

}  // namespace engine

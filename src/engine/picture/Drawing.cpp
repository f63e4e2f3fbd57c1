/*
 * Holds the drawing steps that several users share: standard materials, a square, a pass over the
 * whole target and a copy between textures. Materials and square live in the application's
 * statics, so they are made on first use. CopyRegion builds on DrawScreen, which in turn hands the
 * material's numbers over with SetNumbers.
 */
#include "engine/picture/Drawing.h"

#include <GLES3/gl3.h>

#include "engine/base/App.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Texture.h"

namespace engine {

StandardMaterials& StandardMaterials::Current() { return App::Current().Static<StandardMaterials>(); }

StandardMaterials::StandardMaterials()
    : interface(New<Material>("Interface")),
      copy(New<Material>("Copy")),
      sky(New<Material>("Sky")),
      shadowCaster(New<Material>("ShadowCaster")) {}

Mesh& UnitSquare() {
  struct Square {
    Square() {
      // The corners run clockwise as a camera looking along z sees them, which is the front side
      // that Graphics sets. Another order would have the square culled.
      mesh->SetVertices({{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}});
      mesh->SetNormals(std::vector<Vector3>(4, -kForward));
      mesh->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
      mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    }
    Ptr<Mesh> mesh = New<Mesh>();
  };
  return *App::Current().Static<Square>().mesh;
}

void SetNumbers(const Material& material) {
  constexpr GLuint kFirst = 7;  // where Shader puts them
  for (size_t i = 0; i < material.Numbers().size(); ++i) {
    // Sets the constant value of an attribute, which the shader reads as long as no array is
    // enabled at that index.
    glVertexAttrib4fv(kFirst + static_cast<GLuint>(i), &material.Numbers()[i].x);
  }
}

void DrawScreen(Graphics& graphics, const Material& material, size_t pass) {
  if (!material.GetShader()->Use(graphics, pass, material)) return;
  graphics.SetState(material.GetShader()->Passes()[pass].state);
  // No vertex data is bound: the shader gets three vertices without attributes and has to place
  // them by their number.
  graphics.BindArray(0);
  SetNumbers(material);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  ++graphics.Counters().draws;
  ++graphics.Counters().triangles;
}

void CopyRegion(Graphics& graphics, const Ptr<Texture>& from, Rect region, RenderTexture& to) {
  graphics.SetTarget(to);
  Material& copy = *StandardMaterials::Current().copy;
  copy.SetVector("_Region", {region.x, region.y, region.width, region.height});
  ShaderGlobals::Current().SetTexture("_MainTex", from);
  // Pass 1 is taken when the region has over 1.5 times the target's width. Half of a texture 1024
  // wide is 512: into 256 that exceeds 384 and shrinks, into 400 it stays below 600 and takes pass
  // 0. Heights don't count.
  const bool shrinks = static_cast<float>(from->Width()) * region.width > static_cast<float>(to.Width()) * 1.5f;
  DrawScreen(graphics, copy, shrinks ? 1 : 0);
  ShaderGlobals::Current().SetTexture("_MainTex", nullptr);
}

}  // namespace engine

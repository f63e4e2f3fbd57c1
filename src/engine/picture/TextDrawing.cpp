/*
 * Turns laid-out letters into triangles for the interface and keeps a texture for each page of the
 * glyph atlas. AddText writes vertices for one page, which are to be drawn with the texture that
 * GlyphPage returns for it. That texture fetches changed pixels from the atlas when it is used.
 */
#include "engine/picture/TextDrawing.h"

#include "engine/base/App.h"
#include "engine/picture/InterfaceBatch.h"
#include "engine/picture/Texture.h"
#include "engine/text/FontMaterial.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace engine {

namespace {

class GlyphTexture : public Texture {
 public:
  explicit GlyphTexture(int page)
      : Texture(GlyphAtlas::kPageSize, GlyphAtlas::kPageSize, {.format = TextureFormat::Mask}), _page(page) {
    // A new texture has none of the page's pixels yet, so changes handed out earlier have to be
    // handed out again.
    GlyphAtlas::Current().ForgetTaken(page);
  }
  uint32_t Use(Graphics& graphics) override {
    GlyphAtlas& atlas = GlyphAtlas::Current();
    const GlyphAtlas::Region changed = atlas.TakeChanges(_page);
    // This has to come before Texture::Use, so that letters added since the last draw are there in
    // this one.
    if (!changed.IsEmpty()) {
      constexpr size_t kStride = GlyphAtlas::kPageSize;
      const uint8_t* pixels = atlas.Pixels(_page) + static_cast<size_t>(changed.y) * kStride + changed.x;
      SetPixels(changed.x, changed.y, changed.width, changed.height, pixels, kStride);
    }
    return Texture::Use(graphics);
  }

 private:
  int _page;
};

void Add(const TextQuad& quad, const TextLayer& layer, std::vector<InterfaceVertex>& vertices,
         std::vector<uint32_t>& indices) {
  const float height = quad.corners[1].y - quad.corners[0].y;
  // A layer's offset is relative to the font size, which is found from the quad: its height
  // divided by its pixels in the atlas, times kGlyphSize.
  const float fontSize = height * GlyphAtlas::kGlyphSize / (quad.texture.height * GlyphAtlas::kPageSize);
  const uint32_t color = PackColor(layer.ColorOf(quad));
  const auto first = static_cast<uint32_t>(vertices.size());
  for (int i = 0; i < 4; ++i) {
    const Vector2 uv = quad.TextureAt(i);
    vertices.push_back({quad.corners[i] + layer.offset * fontSize,
                        color,
                        {uv.x, uv.y, 0, InterfaceVertex::Letter(layer.edge, layer.softness)},
                        {},
                        {}});
  }
  // Two triangles that share the diagonal from corner 0 to 2, counted from the vertices already
  // there.
  for (const uint32_t i : {0, 1, 2, 0, 2, 3}) indices.push_back(first + i);
}

}  // namespace

Ptr<Texture> GlyphPage(int page) {
  struct Pages {
    std::vector<Ptr<Texture>> textures;
  };
  auto& textures = App::Current().Static<Pages>().textures;
  // Pages are made without gaps, so that the index is the page's number.
  while (static_cast<int>(textures.size()) <= page) {
    textures.push_back(New<GlyphTexture>(static_cast<int>(textures.size())));
  }
  return textures[static_cast<size_t>(page)];
}

void AddText(std::span<const TextQuad> quads, int page, const FontMaterial& look,
             std::vector<InterfaceVertex>& vertices, std::vector<uint32_t>& indices) {
  // Layers are the outer loop so that a shadow or outline never covers the neighbouring letter's
  // face.
  for (const TextLayer& layer : look.Layers()) {
    for (const TextQuad& quad : quads) {
      if (quad.page == page) Add(quad, layer, vertices, indices);
    }
  }
}

}  // namespace engine

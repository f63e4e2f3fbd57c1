#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Shared.h"

namespace engine {

class FontMaterial;
class Texture;
struct InterfaceVertex;
struct TextQuad;

// The letters of a page of the glyph atlas, for InterfaceBatch::Piece::glyphs. It takes over new ones when it is drawn.
Ptr<Texture> GlyphPage(int page);

// Adds triangles for the letters of a text that lie on one page, layer by layer. Nearly every text has its letters on
// page 0.
void AddText(std::span<const TextQuad> quads, int page, const FontMaterial& look,
             std::vector<InterfaceVertex>& vertices, std::vector<uint32_t>& indices);

}  // namespace engine

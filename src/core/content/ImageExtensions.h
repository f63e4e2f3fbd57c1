#pragma once

#include <string>
#include <string_view>

#include "engine/picture/Bitmap.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"

// Textures as pictures in main memory and as PNG. Reading one back takes the graphics card and time.
namespace vantor {

std::string GetBytes(const engine::Ptr<engine::Texture>& texture);
// None without bytes. Throws FormatError for what is no PNG.
engine::Ptr<engine::Texture> LoadTexture(std::string_view bytes);
// What the sprite shows: its texture, or a copy of its part of one.
engine::Ptr<engine::Texture> GetSpecificTexture(const engine::Ptr<engine::Sprite>& sprite);
engine::Bitmap DecompressTexture2D(const engine::Ptr<engine::Texture>& source);
// A copy with each colour multiplied, without regard to alpha.
engine::Ptr<engine::Texture> Colorize(const engine::Ptr<engine::Texture>& texture, engine::Color c);

}  // namespace vantor

#pragma once

#include <string>
#include <string_view>

#include "engine/picture/Bitmap.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"

// Textures as pictures in main memory and as PNG. Reading one back takes the graphics card and time.
namespace Zelkor::Extensions::ImageExtensions {

using engine::Ptr, engine::Texture;

std::string GetBytes(const Ptr<Texture>& texture);
// None without bytes. Throws FormatError for what is no PNG.
Ptr<Texture> LoadTexture(std::string_view bytes);
// What the sprite shows: its texture, or a copy of its part of one.
Ptr<Texture> GetSpecificTexture(const Ptr<engine::Sprite>& sprite);
engine::Bitmap DecompressTexture2D(const Ptr<Texture>& source);
// A copy with each colour multiplied, without regard to alpha.
Ptr<Texture> Colorize(const Ptr<Texture>& texture, engine::Color c);

}  // namespace Zelkor::Extensions::ImageExtensions

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

// Where texts learn about the pictures that their sprite tags name.
class TextSprites {
 public:
  // The picture's width in relation to its height; 0 when there is no such picture, and then the tag is shown as text.
  virtual float AspectOf(std::string_view name) const = 0;

 protected:
  ~TextSprites() = default;
};

// A text with its tags read:
//
//   <color=#RRGGBB> <color=#RRGGBBAA> <color=red>   <b> <i> <u>   <size=20> <size=120%>   <link="id">
//   <sprite="coin"> <sprite name="coin" tint="1">   tinted pictures take the colour of the text
//
// Each but sprite holds until its closing tag, such as </color>, or to the end. What isn't one of these is text.
struct RichText {
  struct Span {
    Color color = kWhite;
    bool hasColor = false;
    bool bold = false, italic = false, underline = false;
    bool tinted = false;
    float size = 0;        // a size of its own, or 0
    float sizeFactor = 1;  // of the text's size, without one of its own
    int link = -1;         // index in `links`
    int sprite = -1;       // index in `sprites`
  };
  struct Sprite {
    std::string name;
    float aspect = 1;
  };
  static constexpr char32_t kSpriteCharacter = 0xFFFC;

  std::u32string characters;     // what is seen
  std::vector<uint32_t> spanOf;  // for each character, the index in `spans`
  std::vector<Span> spans;
  std::vector<std::string> links;
  std::vector<Sprite> sprites;

  // Without `tags` every character is text. Without `sprites` every picture is known and a square.
  void Read(std::string_view text, bool tags, const TextSprites* sprites = nullptr);
};

// The characters that a reader sees, without tags and pictures.
std::string PlainText(std::string_view richText);

}  // namespace engine

#pragma once

#include <string>
#include <vector>

#include "engine/content/DataAsset.h"

namespace engine {

class FontFace;

// A font as texts use it: faces in the order in which they are asked for a character, regular and bold. Written from
// the left to the right.
//
// Every font ends with the system's faces for Latin, Greek, Cyrillic, Chinese, Japanese and Korean letters and for
// signs. Its language, such as "en" or "zh-TW", chooses among the forms of a letter. A font file in content/ is a font
// that asks its own letters first, and so does one whose field `letters` names such a font.
class Font : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  // With the path of a font file, or without one. Faces that can't be read are left out with a warning; FileError when
  // none is left.
  explicit Font(std::string language = {}, std::string file = {});

  // The font of texts that name none.
  static const Ptr<Font>& Default();

  // Above and below the base line, in parts of the font size; of the first face, whatever letters a line has.
  float Ascent() const noexcept { return _ascent; }
  float Descent() const noexcept { return _descent; }
  const std::string& Language() const noexcept { return _language; }

  // The first face that has the character, or the first one when none has.
  FontFace& FaceOf(char32_t character, bool bold) const;

 private:
  void Open();

  std::string _language, _file;
  Ptr<Font> _letters;
  std::vector<FontFace*> _regular, _bold;
  float _ascent = 0, _descent = 0;
};

}  // namespace engine

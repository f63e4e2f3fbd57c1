/*
 * Builds two lists of faces, regular and bold, and finds in them the face that can draw a
 * character. Open fills the lists, with the font's own file before the system's. Faces owns what
 * is opened, one FontFace for each path and index, and the lists only point to it. Open runs in
 * the constructor and again after the fields are read.
 */
#include "engine/text/Font.h"

#include <map>
#include <memory>

#include "engine/base/App.h"
#include "engine/text/FontFace.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// The faces of an application. Fonts share them, and with them their glyphs in the atlas.
struct Faces {
  // None when it can't be read.
  FontFace* Open(const std::string& path, int index) {
    // A new entry starts out null and stays so when opening fails, so the same file is neither
    // tried nor warned about again.
    auto [known, isNew] = faces.try_emplace({path, index});
    try {
      if (isNew) known->second = std::make_unique<FontFace>(path, index);
    } catch (const FileError& error) {
      LogWarning(error.Message());
    }
    return known->second.get();
  }
  std::map<std::pair<std::string, int>, std::unique_ptr<FontFace>> faces;
};

struct DefaultFont {
  Ptr<Font> font = New<Font>();
};

// The Chinese, Japanese and Korean collection has a face for each region's way of writing.
int RegionFace(std::string_view language) {
  static constexpr std::pair<std::string_view, int> kFaces[] = {{"ja", 0},    {"ko", 1},    {"zh-HK", 4},
                                                                {"zh-TW", 3}, {"zh-MO", 3}, {"zh-Hant", 3}};
  // Only the start has to match: "ja-JP" gives 0, while "en" and "zh-CN" match nothing and get 2.
  for (const auto& [prefix, face] : kFaces) {
    if (language.starts_with(prefix)) return face;
  }
  return 2;
}

}  // namespace

void Font::Describe(TypeBuilder& type) {
  type.Class<Font>()
      .Base<DataAsset>()
      .Field("language", &Font::_language)
      .Field("letters", &Font::_letters)
      .AfterRead(&Font::Open);
}

Font::Font(std::string language, std::string file) : _language(std::move(language)), _file(std::move(file)) { Open(); }

const Ptr<Font>& Font::Default() { return App::Current().Static<DefaultFont>().font; }

void Font::Open() {
  // Takes over the other font's file but not its language, which still chooses the region below.
  if (_letters) _file = _letters->_file;
  auto& faces = App::Current().Static<Faces>();
  const auto add = [&](std::vector<FontFace*>& list, const std::string& path, int index = 0) {
    if (FontFace* face = faces.Open(path, index)) list.push_back(face);
  };
  const std::string letters = "/usr/share/fonts/truetype/noto/NotoSans";
  const std::string characters = "/usr/share/fonts/opentype/noto/NotoSansCJK";
  const int region = RegionFace(_language);
  for (const bool bold : {false, true}) {
    auto& list = bold ? _bold : _regular;
    // Open may have filled the lists before, with another language or file.
    list.clear();
    // Comes first, so that its letters win over the system's and list[0] below is its face, if it
    // could be read.
    if (!_file.empty()) add(list, _file);
    // The letters that a bold file lacks are as bold as its own.
    const bool thick = bold || (!list.empty() && list[0]->IsBold());
    add(list, letters + (thick ? "-Bold.ttf" : "-Regular.ttf"));
    add(list, characters + (thick ? "-Bold.ttc" : "-Regular.ttc"), region);
  }
  // Signs go to the regular list alone; bold text finds them there too, as FaceOf goes on to it.
  add(_regular, letters + "Symbols2-Regular.ttf");
  add(_regular, letters + "Symbols-Regular.ttf");
  // From here on _regular has a first face, which FaceOf relies on; _bold may be empty.
  if (_regular.empty()) throw FileError("There is no font that can be read.");
  _ascent = _regular[0]->Ascent();
  _descent = _regular[0]->Descent();
}

// Glyph 0 means that a face lacks the character. Bold text prefers a regular face that has it to a
// bold one that doesn't.
FontFace& Font::FaceOf(char32_t character, bool bold) const {
  if (bold) {
    for (FontFace* face : _bold) {
      if (face->GlyphOf(character) != 0) return *face;
    }
  }
  for (FontFace* face : _regular) {
    if (face->GlyphOf(character) != 0) return *face;
  }
  return *(bold && !_bold.empty() ? _bold : _regular)[0];
}

}  // namespace engine

/*
 * Hands out the pictures that the build has drawn, found by the path of their source file within
 * the content folder. The first Load reads pictures.json, which fills the entries and the pages
 * they point into; later calls only look things up until SetFolder asks for a new reading. Tiles
 * go past the index, straight to a file of their own.
 */
#include "engine/picture/BuiltPictures.h"

#include <set>

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/content/Content.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/system/Files.h"
#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"

namespace engine {

namespace {

template <class T>
T Read(const JsonValue& from) {
  T value{};
  ReadContext context;
  TypeOf<T>().Read(&value, from, context);
  return value;
}

// So that no frame waits for them later: they are read on other threads, and each of the next frames takes one.
Task<> BringToGraphics(std::vector<Ptr<Texture>> pages) {
  // All pages start to be read before the first wait, so their reading can overlap. The list is a
  // copy of this task's own, which a later change of folder doesn't touch.
  for (const Ptr<Texture>& page : pages) page->Prepare();
  for (const Ptr<Texture>& page : pages) {
    co_await NextFrame();
    if (Rendering::Current().IsWanted()) page->Use(Graphics::Current());
  }
}

}  // namespace

BuiltPictures& BuiltPictures::Current() { return App::Current().Static<BuiltPictures>(); }

BuiltPictures::BuiltPictures() : _folder(BUILT_PICTURES), _content(Content::ProjectFolder()) {}

void BuiltPictures::SetFolder(std::filesystem::path folder, std::filesystem::path content) {
  _folder = std::move(folder);
  _content = std::move(content);
  _read = false;
}

// Files of other folders have ids that no drawn picture has, whatever their names.
std::string BuiltPictures::IdOf(const std::filesystem::path& file) const {
  // Works on the text of the paths alone: ground/Sand.svg within the content folder becomes
  // "ground/Sand". Both paths must therefore start from the same root.
  return file.lexically_relative(_content).replace_extension().generic_string();
}

void BuiltPictures::ReadIndex() {
  // Set before the reading, so a missing index is looked for once, not with every picture.
  if (std::exchange(_read, true)) return;
  _pages.clear();
  _entries.clear();
  const std::optional<std::string> text = ReadText(_folder / "pictures.json");
  if (!text) return;
  const JsonDocument document(*text);
  // Pages that hold a bordered picture. The pictures have to be gone through before the pages,
  // because a page's mipmaps are decided when its texture is made.
  std::set<size_t> bordered;
  for (const JsonValue picture : document.Root()["pictures"]) {
    const auto page = static_cast<size_t>(picture["page"].Int().value_or(0));
    if (picture["border"].Exists()) bordered.insert(page);
    _entries[std::string(picture.Key())] = {page, Read<Rect>(picture["area"]), Read<Vector4>(picture["border"])};
  }
  for (const JsonValue page : document.Root()["pages"]) {
    // Until the page is added, _pages.size() is its own number, the one that the pictures' "page"
    // refers to.
    _pages.push_back(Texture::FromFile(_folder / page.TextOr(""), {.mipmaps = !bordered.contains(_pages.size())}));
  }
  if (Rendering::Current().IsWanted()) BringToGraphics(_pages).Forget();
}

Ptr<Sprite> BuiltPictures::Load(const std::filesystem::path& file) {
  ReadIndex();
  const auto found = _entries.find(IdOf(file));
  if (found != _entries.end()) {
    const Entry& entry = found->second;
    // Throws std::out_of_range when the index names a page that it doesn't list.
    return New<Sprite>(_pages.at(entry.page), entry.area, entry.area.Size(), entry.border);
  }
  if (file.extension() == ".png") return New<Sprite>(Texture::FromFile(file));
  throw FileError("The build has not drawn this picture.");
}

Ptr<Texture> BuiltPictures::LoadTile(const std::filesystem::path& file) {
  // A PNG is used as it is; ground/Sand.svg is looked for as ground/Sand.png in the build's
  // folder.
  const std::filesystem::path drawn = file.extension() == ".png" ? file : _folder / (IdOf(file) + ".png");
  return Texture::FromFile(drawn, {.repeat = true, .mipmaps = true});
}

}  // namespace engine

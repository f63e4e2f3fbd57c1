// picture_packer LIST FOLDER
//
// Puts small pictures together on large ones, so that an interface is drawn in few steps. Each line of LIST names a
// picture: its id, its PNG file, and a JSON file with its "border", or nothing; separated by tabs. FOLDER gets the
// pages and a sprite for each id, and loses what an earlier run left there.
#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <tuple>

#include "engine/base/Error.h"
#include "engine/picture/Bitmap.h"
#include "engine/system/Files.h"
#include "engine/types/Json.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr int kPageSize = 2048;
constexpr int kGap = 8;  // around each picture; half of it repeats the picture's edge, which smooth drawing reads

struct Picture {
  std::string id;
  Bitmap image;
  std::vector<double> border;
  int page = 0, x = 0, y = 0;
};

std::vector<double> ReadBorder(const fs::path& file) {
  const JsonDocument document(ReadText(file).value_or(""), {.comments = true});
  std::vector<double> border;
  for (const JsonValue side : document.Root()["border"]) border.push_back(side.Double().value_or(0));
  if (border.size() != 4) throw FormatError("\"border\" is [left, bottom, right, top].");
  return border;
}

std::vector<Picture> ReadPictures(const fs::path& list) {
  std::vector<Picture> pictures;
  std::ifstream lines(list);
  for (std::string line; std::getline(lines, line);) {
    const size_t first = line.find('\t'), second = line.find('\t', first + 1);
    Picture& picture = pictures.emplace_back();
    picture.id = line.substr(0, first);
    picture.image = LoadPng(line.substr(first + 1, second - first - 1));
    const std::string side = line.substr(second + 1);
    try {
      if (!side.empty()) picture.border = ReadBorder(side);
    } catch (const Error& error) {
      throw FormatError(side + ": " + error.Message());
    }
  }
  return pictures;
}

// Rows of pictures of about the same height. Those with a border have pages without others, which get no mipmaps: a
// middle that is squeezed would be blurred. Answers the pages' sizes.
std::vector<std::pair<int, int>> Arrange(std::vector<Picture>& pictures) {
  std::vector<Picture*> order;
  for (Picture& picture : pictures) order.push_back(&picture);
  std::sort(order.begin(), order.end(), [](const Picture* a, const Picture* b) {
    return std::tuple(a->border.empty(), -a->image.height, a->id) <
           std::tuple(b->border.empty(), -b->image.height, b->id);
  });
  std::vector<std::pair<int, int>> pages;
  int x = 0, y = 0, row = 0, open = -1;
  bool bordered = false;
  for (Picture* picture : order) {
    const int width = picture->image.width + 2 * kGap, height = picture->image.height + 2 * kGap;
    if (width > kPageSize || height > kPageSize) {  // a page of its own
      picture->page = static_cast<int>(pages.size());
      picture->x = picture->y = kGap;
      pages.emplace_back(width, height);
      continue;
    }
    if (open >= 0 && x + width > kPageSize) {
      x = 0;
      y += row;
      row = 0;
    }
    if (open < 0 || y + height > kPageSize || bordered == picture->border.empty()) {
      bordered = !picture->border.empty();
      open = static_cast<int>(pages.size());
      pages.emplace_back(0, 0);
      x = y = row = 0;
    }
    row = std::max(row, height);
    picture->page = open;
    picture->x = x + kGap;
    picture->y = y + kGap;
    x += width;
    auto& [pageWidth, pageHeight] = pages[static_cast<size_t>(open)];
    pageWidth = std::max(pageWidth, x);
    pageHeight = std::max(pageHeight, y + height);
  }
  return pages;
}

void Copy(const Picture& picture, Bitmap& page) {
  const Bitmap& from = picture.image;
  for (int y = -kGap / 2; y < from.height + kGap / 2; ++y) {
    for (int x = -kGap / 2; x < from.width + kGap / 2; ++x) {
      const uint8_t* pixel = from.At(std::clamp(x, 0, from.width - 1), std::clamp(y, 0, from.height - 1));
      std::copy_n(pixel, 4, page.At(picture.x + x, picture.y + y));
    }
  }
}

void WriteList(JsonWriter& json, std::string_view key, const std::vector<double>& numbers) {
  json.Key(key);
  json.BeginArray();
  for (const double number : numbers) json.Double(number);
  json.EndArray();
}

void Pack(const fs::path& list, const fs::path& folder) {
  std::vector<Picture> pictures = ReadPictures(list);
  const auto pages = Arrange(pictures);
  JsonWriter json;
  json.BeginObject();
  json.Key("pages");
  json.BeginArray();
  for (size_t i = 0; i < pages.size(); ++i) {
    Bitmap page(pages[i].first, pages[i].second);
    for (const Picture& picture : pictures) {
      if (picture.page == static_cast<int>(i)) Copy(picture, page);
    }
    const std::string name = fmt::format("page{}.png", i);
    SavePng(folder / name, page);
    json.Text(name);
  }
  json.EndArray();
  json.Key("pictures");
  json.BeginObject();
  for (const Picture& picture : pictures) {
    json.Key(picture.id);
    json.BeginObject();
    json.Key("page");
    json.Int(picture.page);
    WriteList(json, "area",
              {static_cast<double>(picture.x), static_cast<double>(picture.y), static_cast<double>(picture.image.width),
               static_cast<double>(picture.image.height)});
    if (!picture.border.empty()) WriteList(json, "border", picture.border);
    json.EndObject();
  }
  json.EndObject();
  json.EndObject();
  WriteFile(folder / "pictures.json", json.Result());
  // Who plays may be somebody else than who has built the game.
  using std::filesystem::perms;
  permissions(folder / "pictures.json", perms::group_read | perms::others_read, std::filesystem::perm_options::add);
}

}  // namespace
}  // namespace engine

int main(int argc, char** argv) {
  if (argc != 3) {
    fmt::print(stderr, "Usage: picture_packer LIST FOLDER\n");
    return 2;
  }
  try {
    engine::Pack(argv[1], argv[2]);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
  return 0;
}

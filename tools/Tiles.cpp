#include <fmt/format.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/types/Records.h"
#include "world/level/TilesDataSO.h"

// Writes what the level has to know of each tile, from the tiles' templates.
int main() {
  engine::App app;
  engine::RegisterTypesOfRooms();
  engine::Content& content = engine::Content::Current();
  content.SetProblemHandler([](const engine::ContentProblem&) {});  // it knows few of the components; ./check tells
  content.Mount(engine::Content::ProjectFolder());

  std::string text =
      "// Made from the templates of the tiles: run tools/tiles after a change of their lengths or tracks.\n"
      "{\n  \"type\": \"vantor.TilesDataSO\",\n  \"_tilesData\": [";
  const std::vector<vantor::TileData> tiles = vantor::ReadTilesOfContent();
  for (size_t i = 0; i < tiles.size(); ++i) text += (i == 0 ? "\n    " : ",\n    ") + engine::ToJson(tiles[i]);
  text += "\n  ]\n}\n";
  std::ofstream file(engine::Content::ProjectFolder() / "TilesDataSO.asset.json");
  file << text;
  file.close();
  if (!file) {
    fmt::print(stderr, "The file can't be written.\n");
    return 1;
  }
  fmt::print("{} tiles\n", tiles.size());
}

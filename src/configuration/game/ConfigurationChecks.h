#pragma once

#include <functional>
#include <string>

namespace vantor {

class GameConfigDTO;

// Mistakes in the configuration that would pass in silence, each with the path of its field. The descriptions of the
// records tell by options what a text has to be:
//
//   Id         names its row, and no other row of the list has the same; with Shared others may
//   RowOf      the id of a row in one of these lists
//   Address    of something in content/; together with RowOf it is one of the two
//   Parameter  a parameter of the game
//   Tag        a tag of entities
//   Optional   may be empty
using TellMistake = std::function<void(std::string message)>;
void CheckConfiguration(const GameConfigDTO& config, const TellMistake& tell);
void TellRepeatedIds(const GameConfigDTO& config, const TellMistake& tell);

}  // namespace vantor

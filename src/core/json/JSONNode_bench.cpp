/*
 * Times reading, editing and writing of one generated text, each through JSONNode and through
 * nlohmann::json, so that the figures can be compared pair by pair. Megabyte supplies the same
 * bytes to all benchmarks. Those that edit or write parse them before their loop, which keeps
 * reading out of their time, while those that read or write also report bytes per second.
 */
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "core/json/JSONNode.h"

// A megabyte of JSON as the backend sends it, through JSONNode and through a library that many know.
namespace vantor {
namespace {

using Library = nlohmann::json;

// Records with short and long texts, whole numbers, fractions, truth values, lists and nested records.
const std::string& Megabyte() {
  // Built at the first call and kept, so the reference stays valid and the benchmarks share one
  // text.
  static const std::string text = [] {
    Library players = Library::array();
    for (int i = 0; players.size() < 3700; ++i) {
      // The library makes an object of a braced list whose elements are all pairs starting with a
      // text, and an array of others. So the record and its wagon are objects, while scores and
      // colours are arrays.
      players.push_back({{"id", "player-" + std::to_string(i * 7919)},
                         {"name", i % 3 == 0 ? "Zoë" : "The conductor of the night express"},
                         {"level", i % 90},
                         {"power", i * 1.37},
                         {"active", i % 2 == 0},
                         {"motto", "Steam \"first\",\n questions later; full speed ahead through the pass."},
                         {"scores", {i, i + 1, i * 0.25, -3, 100000 + i}},
                         {"wagon", {{"kind", "artillery"}, {"armour", i * 3}, {"colours", {"red", "green"}}}}});
    }
    return Library({{"version", "1.4.2"}, {"players", players}}).dump();
  }();
  return text;
}

void ParseWithJSONNode(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(JSONNode::Parse(Megabyte()));
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Megabyte().size()));
}
void ParseWithLibrary(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Library::parse(Megabyte()));
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Megabyte().size()));
}

// Reads, replaces, adds and removes members of every record.
void EditWithJSONNode(benchmark::State& state) {
  const JSONNode root = JSONNode::Parse(Megabyte());
  for (auto _ : state) {
    for (const JSONNode& player : root["players"].AsArray()) {
      player["level"] = player["level"].AsInt() + 1;
      player["wagon"]["armour"] = player["power"].AsDouble() * 2;
      player["wagon"]["colours"][1] = "blue";
      // Added and taken out again, so that each iteration finds the records with the same members.
      // Left in, it would be replaced instead of added from the second iteration on.
      player["visited"] = true;
      player.Remove("visited");
    }
  }
}
void EditWithLibrary(benchmark::State& state) {
  Library root = Library::parse(Megabyte());
  for (auto _ : state) {
    // The reference is needed, as copying a library value copies all below it; a JSONNode is a
    // handle to the record itself.
    for (Library& player : root["players"]) {
      player["level"] = player["level"].get<int>() + 1;
      player["wagon"]["armour"] = player["power"].get<double>() * 2;
      player["wagon"]["colours"][1] = "blue";
      player["visited"] = true;
      player.erase("visited");
    }
  }
}

void WriteWithJSONNode(benchmark::State& state) {
  const JSONNode root = JSONNode::Parse(Megabyte());
  for (auto _ : state) benchmark::DoNotOptimize(root.ToString());
  // Counts the bytes that were parsed, so both writers are measured by one size: a 1.0 in the text
  // is written as 1 by JSONNode.
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Megabyte().size()));
}
void WriteWithLibrary(benchmark::State& state) {
  const Library root = Library::parse(Megabyte());
  for (auto _ : state) benchmark::DoNotOptimize(root.dump());
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Megabyte().size()));
}

BENCHMARK(ParseWithJSONNode)->Unit(benchmark::kMicrosecond);
BENCHMARK(ParseWithLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(EditWithJSONNode)->Unit(benchmark::kMicrosecond);
BENCHMARK(EditWithLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteWithJSONNode)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteWithLibrary)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor

#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <type_traits>
#include <vector>

namespace vantor {

using ReportBytes = std::function<void(std::span<const std::byte> result)>;
// Answers all that the processes report: whole results, one after another.
std::vector<std::byte> PlayOnProcesses(int players, int processes, size_t resultSize,
                                       const std::function<void(int player, const ReportBytes& report)>& play);

// What many players tell of their games, several at once.
//
//   const auto runs = PlayMany<RunReport>(12, 3, [](int player, const auto& report) { report(PlayAs(player)); });
template <class Result, class Play>
  requires std::is_trivially_copyable_v<Result>
std::vector<Result> PlayMany(int players, int processes, const Play& play) {
  const std::vector<std::byte> bytes =
      PlayOnProcesses(players, processes, sizeof(Result), [&](int player, const ReportBytes& report) {
        play(player, [&](const Result& result) { report(std::as_bytes(std::span(&result, 1))); });
      });
  std::vector<Result> results(bytes.size() / sizeof(Result));
  std::ranges::copy(bytes, std::as_writable_bytes(std::span(results)).begin());
  return results;
}

}  // namespace vantor

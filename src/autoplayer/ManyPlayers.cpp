/*
 * Spreads numbered players over forked processes and gathers their results as raw bytes. The
 * children draw player numbers from a counter in shared memory and write each result to one pipe,
 * which the parent reads until it ends. Results arrive in the order they were written, not by
 * player number.
 */
#include "autoplayer/ManyPlayers.h"

#include <limits.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <system_error>

namespace vantor {

std::vector<std::byte> PlayOnProcesses(int players, int processes, size_t resultSize,
                                       const std::function<void(int player, const ReportBytes& report)>& play) {
  std::array<int, 2> ends{};
  // POSIX keeps a pipe write whole only up to PIPE_BUF bytes; longer ones from several children
  // could interleave.
  if (resultSize > PIPE_BUF) throw std::length_error("Results of several processes would mix.");
  if (pipe(ends.data()) != 0) throw std::system_error(errno, std::generic_category());
  void* const shared =
      mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::system_error(errno, std::generic_category());
  auto& next = *new (shared) std::atomic<int>(0);  // lives differ in length: whoever is free takes the next player
  const auto report = [&](std::span<const std::byte> result) {
    if (write(ends[1], result.data(), result.size()) != std::ssize(result)) _exit(1);
  };
  for (int process = 0; process < processes; ++process) {
    if (fork() != 0) continue;
    close(ends[0]);
    // With 12 players and 3 processes the counter ends at 15, as each process draws one number too
    // many before it stops.
    for (int player; (player = next++) < players;) play(player, report);
    _exit(0);
  }
  // The parent's own write end must go first, or the read below would never see the end of the
  // pipe.
  close(ends[1]);
  std::vector<std::byte> results;
  std::vector<std::byte> result(resultSize);
  while (read(ends[0], result.data(), resultSize) == static_cast<ssize_t>(resultSize)) {
    results.insert(results.end(), result.begin(), result.end());
  }
  close(ends[0]);
  while (wait(nullptr) > 0) {
  }
  munmap(shared, sizeof next);
  return results;
}

}  // namespace vantor

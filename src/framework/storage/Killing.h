#pragma once

#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <functional>

// For tests of what outlasts a kill.
namespace Zelkor {

// Runs the work in a process of its own, waits for its first report and so many microseconds more, and kills it without
// a warning. Answers what it had reported by then.
inline int64_t RunAndKill(int microseconds, const std::function<void(std::atomic<int64_t>& report)>& work) {
  void* memory = mmap(nullptr, sizeof(std::atomic<int64_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto& report = *new (memory) std::atomic<int64_t>(0);
  const pid_t child = fork();
  if (child == 0) {
    work(report);
    _exit(1);
  }
  bool hasEnded = false;
  while (report == 0 && !hasEnded) {
    usleep(50);
    hasEnded = waitpid(child, nullptr, WNOHANG) == child;
  }
  if (!hasEnded) {
    usleep(static_cast<useconds_t>(microseconds));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
  }
  const int64_t last = report;
  munmap(memory, sizeof(std::atomic<int64_t>));
  return last;
}

}  // namespace Zelkor

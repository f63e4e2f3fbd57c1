#pragma once

#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

// For tests of what outlasts a kill.
namespace vantor {

// Work in a process of its own, which reports how far it is.
class KilledProcess {
 public:
  using Report = std::function<void(int64_t)>;

  explicit KilledProcess(const std::function<void(const Report&)>& work) {
    int ends[2];
    if (pipe(ends) != 0) return;
    _reports = ends[0];
    _process = fork();
    if (_process == 0) {
      [&]() noexcept {  // or an error would go on with the test in both processes
        work([&](int64_t value) {
          if (write(ends[1], &value, sizeof value) != sizeof value) _exit(1);
        });
      }();
      _exit(1);
    }
    close(ends[1]);
  }
  KilledProcess(const KilledProcess&) = delete;
  KilledProcess& operator=(const KilledProcess&) = delete;
  ~KilledProcess() { Kill(0); }

  // Waits for its first report and so many microseconds more, and kills it without a warning. Answers its last report,
  // or -1 when it had ended by itself.
  int64_t Kill(int microseconds) {
    if (_process <= 0) return -1;
    int64_t last = 0;
    if (read(_reports, &last, sizeof last) == sizeof last) usleep(static_cast<useconds_t>(microseconds));
    kill(_process, SIGKILL);
    int status = 0;
    waitpid(_process, &status, 0);
    _process = 0;
    while (read(_reports, &last, sizeof last) == sizeof last) {
    }
    close(_reports);
    return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL ? last : -1;
  }

 private:
  pid_t _process = 0;
  int _reports = -1;
};

// What tells one state of a folder from another.
inline std::string StateOf(const std::filesystem::path& folder) {
  std::string state;
  std::error_code gone;
  for (std::filesystem::recursive_directory_iterator at(folder, gone), end; !gone && at != end; at.increment(gone)) {
    struct stat file{};
    if (stat(at->path().c_str(), &file) != 0) continue;
    state += at->path().string();
    for (const int64_t value : {int64_t(file.st_ino), int64_t(file.st_size), int64_t(file.st_mtim.tv_nsec)}) {
      state += " " + std::to_string(value);
    }
  }
  return state;
}

// The data that a kill at this moment would leave behind. Files that are on their way would disturb a copy, which is
// then made anew.
inline void CopyAsKilled(const std::filesystem::path& data, const std::filesystem::path& to) {
  std::string before;
  std::error_code error;
  for (int attempt = 0; error || before.empty() || before != StateOf(data); ++attempt) {
    if (attempt == 1000) throw std::filesystem::filesystem_error("The data is never at rest", data, error);
    before = StateOf(data);
    std::filesystem::remove_all(to);
    std::filesystem::copy(data, to, std::filesystem::copy_options::recursive, error);
  }
}

}  // namespace vantor

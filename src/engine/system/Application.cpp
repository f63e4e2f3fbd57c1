/*
 * Gives the program its data folder and opens links for it. The folder is settled once, either by
 * SetDataFolder, which also locks it against a second running game, or by the first call of
 * DataFolder, which makes a temporary one; after that it can't be changed. Links pass a list of
 * known schemes, are noted, and go to the desktop's opener as a process of its own. The destructor
 * removes a temporary folder or gives up the lock.
 */
#include "engine/system/Application.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <system_error>
#include <thread>

#include "engine/base/App.h"
#include "engine/system/Files.h"

namespace engine {

Application& Application::Current() { return App::Current().Static<Application>(); }

Application::~Application() {
  CollectOpeners();
  std::error_code ignored;
  if (_temporary) std::filesystem::remove_all(_dataFolder, ignored);
  if (_lock >= 0) {
    flock(_lock, LOCK_UN);  // also for processes that it has forked
    close(_lock);
  }
}

const std::filesystem::path& Application::DataFolder() {
  if (_dataFolder.empty()) {
    std::string folder = (std::filesystem::temp_directory_path() / "data.XXXXXX").string();
    // mkdtemp writes the name it chose over the six X in this very buffer, and lets only the user
    // into the folder.
    if (mkdtemp(folder.data()) == nullptr) {
      throw FileError("Can't make a temporary folder: " + std::generic_category().message(errno));
    }
    _dataFolder = folder;
    _temporary = true;
  }
  return _dataFolder;
}

void Application::SetDataFolder(const std::filesystem::path& folder) {
  if (!_dataFolder.empty()) throw InvalidOperationError("The data folder is already in use.");
  // A whole path stays right when the working directory changes later.
  const std::filesystem::path whole = std::filesystem::absolute(folder);
  MakePrivateFolder(whole);
  if ((std::filesystem::status(whole).permissions() & std::filesystem::perms::sticky_bit) !=
      std::filesystem::perms::none) {
    throw FileError(whole.string() + " belongs to everybody; data needs a folder of its own.");
  }
  // What others may see in a folder with things in it was decided before.
  if (std::filesystem::is_empty(whole) && chmod(whole.c_str(), 0700) != 0) {
    throw FileError("Can't protect " + whole.string() + ": " + std::generic_category().message(errno));
  }
  // The folder is taken over only after the lock, so a failed call leaves none set and another one
  // can be tried.
  Lock(whole);
  _dataFolder = whole;
}

// Two games over one folder would each undo what the other one saves. One that was just closed gets time to end.
void Application::Lock(const std::filesystem::path& folder) {
  constexpr auto kPause = std::chrono::milliseconds(50);
  // Closing on exec matters here: a link opener may outlive the game, and would otherwise keep the
  // lock with its copy of the descriptor.
  const int lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  for (int attempt = 0; flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++attempt) {
    // Gives up after 60 pauses of 50 ms, which is 3 seconds.
    if (attempt == 60) {
      close(lock);
      throw FileError("The game is running already, with the data in " + folder.string() + ".");
    }
    std::this_thread::sleep_for(kPause);
  }
  _lock = lock;
}

std::filesystem::path Application::UserDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  std::filesystem::path base;
  // A relative path in either variable is passed over.
  if (data != nullptr && *data == '/') {
    base = data;
  } else if (home != nullptr && *home == '/') {
    base = std::filesystem::path(home) / ".local" / "share";
  } else {
    throw FileError("There is no home folder to keep data in.");
  }
  return base / CompanyName() / ProductName();
}

bool Application::OpenLink(const std::string& link) {
  std::string scheme = link.substr(0, link.find(':'));
  std::transform(scheme.begin(), scheme.end(), scheme.begin(), [](unsigned char c) { return std::tolower(c); });
  constexpr std::string_view kSchemes[] = {"http", "https", "mailto", "market"};
  // Without a colon the scheme is the whole link, so equal sizes mean that there is none. A zero
  // byte would end the argument early, and the opener would get another link than the one noted.
  if (scheme.size() == link.size() || std::ranges::find(kSchemes, scheme) == std::end(kSchemes) ||
      link.find('\0') != std::string::npos) {
    LogWarning("This link isn't opened: " + link);
    return false;
  }
  // Noted before the opener starts, so the link stays in the list even if that fails.
  _openedLinks.push_back(link);
  if (!_opensLinks) return true;

  CollectOpeners();
  char program[] = "xdg-open";
  std::string argument = link;
  char* arguments[] = {program, argument.data(), nullptr};
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);  // it outlives this program
  pid_t process = 0;
  // No shell takes part: the link arrives as one argument, whatever characters it has. Errors come
  // back as the result, not in errno.
  const int error = posix_spawnp(&process, program, nullptr, &attributes, arguments, environ);
  posix_spawnattr_destroy(&attributes);
  if (error != 0) {
    LogWarning("The link can't be opened: " + std::generic_category().message(error));
    return false;
  }
  _openers.push_back(process);
  return true;
}

void Application::CollectOpeners() noexcept {
  // waitpid answers 0 while the process still runs, and those stay in the list. Ended ones are
  // reaped here, or they would remain as zombies; ones that can't be waited for are dropped too.
  std::erase_if(_openers, [](pid_t process) { return waitpid(process, nullptr, WNOHANG) != 0; });
}

}  // namespace engine

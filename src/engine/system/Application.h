#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What the program can ask of the phone's operating system about itself.
class Application {
 public:
  static Application& Current();
  Application() = default;
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  static std::string_view ProductName() noexcept;
  static std::string_view CompanyName() noexcept;
  static std::string_view Identifier() noexcept;  // the package name
  static std::string_view Version() noexcept;
  static int BuildNumber() noexcept;
  static int VersionCode() noexcept;  // counted by the store

  // The folder for everything that lasts from one start to the next; it exists, and unless it was in use before, only
  // the user may look into it. If the launcher sets none, it is a temporary folder that goes with the application. It
  // belongs to one running program at a time; setting one that is in use throws FileError.
  const std::filesystem::path& DataFolder();
  void SetDataFolder(const std::filesystem::path& folder);
  // Where the desktop keeps a program's data.
  static std::filesystem::path UserDataFolder();

  // Hands a link to whatever program the user opens such links with. Only web, mail and store links are opened; answers
  // false for others.
  bool OpenLink(const std::string& link);
  // Without a desktop links are only noted.
  void SetOpensLinks(bool on) noexcept { _opensLinks = on; }
  const std::vector<std::string>& OpenedLinks() const noexcept { return _openedLinks; }

 private:
  void Lock(const std::filesystem::path& folder);
  void CollectOpeners() noexcept;

  std::filesystem::path _dataFolder;
  bool _temporary = false;
  int _lock = -1;
  bool _opensLinks = false;
  std::vector<std::string> _openedLinks;
  std::vector<pid_t> _openers;  // processes whose end was not seen yet
};

}  // namespace engine

/*
 * Works on whole files through POSIX calls, and turns a failed call into a FileError with the path
 * and the system's message. A write fills a file with a name of its own, syncs it and renames it
 * over the target, so the target's name leads to whole content at each moment. Writing, moving and
 * removing end with a sync of the folder, without which the change of name could be lost. These
 * functions share no state; a Descriptor closes its file also when an exception passes.
 */
#include "engine/system/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <system_error>
#include <utility>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Utf8.h"

namespace engine {

namespace {

// Stands between the name and the six characters that mkostemp picks. RemoveUnfinishedWrites knows
// leftovers by it.
constexpr std::string_view kUnfinished = ".new.";

// Takes the error by value, so that building the message can't change it.
[[noreturn]] void Fail(const char* what, const std::filesystem::path& path, int error) {
  throw FileError(std::string(what) + " " + path.string() + ": " + std::generic_category().message(error));
}

class Descriptor {
 public:
  explicit Descriptor(int descriptor) : _descriptor(descriptor) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  int Get() const { return _descriptor; }
  // Forgets the number before the result is known, so the destructor doesn't close it again. With
  // none open it answers true.
  bool Close() { return _descriptor < 0 || close(std::exchange(_descriptor, -1)) == 0; }

 private:
  int _descriptor;
};

// Names that came and went last once their folder is on the disk. Some file systems can't do that.
void SyncFolder(const std::filesystem::path& folder) {
  const Descriptor descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (descriptor.Get() >= 0) fsync(descriptor.Get());
}

std::filesystem::path FolderOf(const std::filesystem::path& file) {
  return file.has_parent_path() ? file.parent_path() : ".";
}

}  // namespace

std::optional<std::string> ReadBytes(const std::filesystem::path& file) {
  const Descriptor descriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC));
  if (descriptor.Get() < 0) {
    // ENOTDIR: a part of the path is a plain file, so nothing can be below it.
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    Fail("Can't open", file, errno);
  }
  struct stat status{};
  if (fstat(descriptor.Get(), &status) != 0) Fail("Can't read", file, errno);
  std::string content(static_cast<size_t>(status.st_size), '\0');
  size_t size = 0;
  while (true) {
    // A full buffer has to grow first, since a read of zero bytes would look like the end. For 10
    // bytes it grows to 4106, the next read answers 0, and the text is cut back to 10.
    if (size == content.size()) content.resize(size + 4096);  // it grew, or it is no plain file
    const ssize_t count = read(descriptor.Get(), content.data() + size, content.size() - size);
    if (count < 0 && errno != EINTR) Fail("Can't read", file, errno);
    if (count == 0) break;
    if (count > 0) size += static_cast<size_t>(count);
  }
  content.resize(size);
  return content;
}

std::optional<std::string> ReadText(const std::filesystem::path& file) {
  const std::optional<std::string> content = ReadBytes(file);
  if (!content) return std::nullopt;
  std::string text;
  text.reserve(content->size());
  // NextCharacter moves the position on.
  for (size_t at = content->starts_with("\xEF\xBB\xBF") ? 3 : 0; at < content->size();) {
    AppendCharacter(text, NextCharacter(*content, at));
  }
  return text;
}

void WriteFile(const std::filesystem::path& file, std::string_view content, const std::filesystem::path& temporary) {
  const std::filesystem::path folder = FolderOf(file);
  if (!std::filesystem::exists(folder)) MakePrivateFolder(folder);

  std::string written = (temporary.empty() ? file : temporary).string() + std::string(kUnfinished) + "XXXXXX";
  Descriptor descriptor(mkostemp(written.data(), O_CLOEXEC));
  if (descriptor.Get() < 0) Fail("Can't write", file, errno);
  // Keeps errno before unlink can change it.
  const auto check = [&](bool done) {
    if (done) return;
    const int error = errno;
    unlink(written.c_str());
    Fail("Can't write", file, error);
  };
  while (!content.empty()) {
    const ssize_t count = write(descriptor.Get(), content.data(), content.size());
    check(count >= 0 || errno == EINTR);
    if (count > 0) content.remove_prefix(static_cast<size_t>(count));
  }
  check(fsync(descriptor.Get()) == 0);
  // Closed by hand, since the destructor would swallow an error, and before the rename, while the
  // old file still stands.
  check(descriptor.Close());
  check(rename(written.c_str(), file.c_str()) == 0);
  SyncFolder(folder);
}

void MoveFile(const std::filesystem::path& file, const std::filesystem::path& to) {
  if (rename(file.c_str(), to.c_str()) != 0) Fail("Can't move", file, errno);
  SyncFolder(FolderOf(to));
}

void RemoveFile(const std::filesystem::path& file) {
  // A folder counts as no file here and stays, without an error.
  if (unlink(file.c_str()) == 0) {
    SyncFolder(FolderOf(file));
  } else if (errno != ENOENT && errno != ENOTDIR && errno != EISDIR) {
    Fail("Can't remove", file, errno);
  }
}

void RemoveUnfinishedWrites(const std::filesystem::path& folder) {
  std::error_code none;
  std::vector<std::filesystem::path> files;
  for (auto entry = std::filesystem::recursive_directory_iterator(folder, none); entry != end(entry);
       entry.increment(none)) {
    const std::string name = entry->path().filename().string();
    // "save.new.a1B2c3" without its last six characters ends with the mark.
    if (name.size() > 6 && name.substr(0, name.size() - 6).ends_with(kUnfinished)) files.push_back(entry->path());
  }
  // Removed after the walk, so that it doesn't change folders it is still going through.
  for (const auto& file : files) std::filesystem::remove(file, none);
}

void MakePrivateFolder(const std::filesystem::path& folder) {
  if (folder.has_parent_path() && !std::filesystem::exists(folder.parent_path())) {
    MakePrivateFolder(folder.parent_path());
  }
  if (mkdir(folder.c_str(), 0700) == 0) return;
  const int error = errno;
  // Another thread may have made it since the check above; then mkdir fails, but the folder is
  // there.
  if (!std::filesystem::is_directory(folder)) Fail("Can't make the folder", folder, error);
}

}  // namespace engine

#include "engine/system/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <system_error>
#include <utility>

#include "engine/base/Error.h"

namespace engine {

namespace {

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
  bool Close() { return _descriptor < 0 || close(std::exchange(_descriptor, -1)) == 0; }

 private:
  int _descriptor;
};

// The length of the well-formed character at the beginning of the text, 0 when there is none.
size_t CharacterLength(std::string_view text) {
  const auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
  const auto follows = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
  const unsigned first = byte(0);
  if (first < 0x80) return 1;
  if (first < 0xC2 || first > 0xF4 || !follows(1)) return 0;
  if (first < 0xE0) return 2;
  if (!follows(2)) return 0;
  if (first < 0xF0) {  // neither too long a form nor half of a pair
    return (first == 0xE0 && byte(1) < 0xA0) || (first == 0xED && byte(1) > 0x9F) ? 0 : 3;
  }
  return !follows(3) || (first == 0xF0 && byte(1) < 0x90) || (first == 0xF4 && byte(1) > 0x8F) ? 0 : 4;
}

}  // namespace

std::optional<std::string> ReadBytes(const std::filesystem::path& file) {
  const Descriptor descriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC));
  if (descriptor.Get() < 0) {
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    Fail("Can't open", file, errno);
  }
  struct stat status{};
  if (fstat(descriptor.Get(), &status) != 0) Fail("Can't read", file, errno);
  std::string content(static_cast<size_t>(status.st_size), '\0');
  size_t size = 0;
  while (true) {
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
  std::optional<std::string> content = ReadBytes(file);
  if (!content) return std::nullopt;
  if (content->starts_with("\xEF\xBB\xBF")) content->erase(0, 3);
  const std::string_view text = *content;
  std::string mended;
  size_t good = 0;  // what stands before it is in `mended`, once something had to be mended
  for (size_t i = 0; i < text.size();) {
    if (const size_t length = CharacterLength(text.substr(i))) {
      i += length;
      continue;
    }
    mended.append(text.substr(good, i - good)).append("\uFFFD");
    good = ++i;
  }
  if (good == 0) return content;
  return mended.append(text.substr(good));
}

void WriteFile(const std::filesystem::path& file, std::string_view content, const std::filesystem::path& temporary) {
  const std::filesystem::path folder = file.has_parent_path() ? file.parent_path() : ".";
  if (!std::filesystem::exists(folder)) MakePrivateFolder(folder);

  std::string written = temporary.empty() ? file.string() + ".XXXXXX" : temporary.string();
  Descriptor descriptor(temporary.empty() ? mkostemp(written.data(), O_CLOEXEC)
                                          : open(written.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
  if (descriptor.Get() < 0) Fail("Can't write", file, errno);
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
  check(descriptor.Close());
  check(rename(written.c_str(), file.c_str()) == 0);

  // The new name lasts once the folder is on the disk. Some file systems can't do that; the file is whole all the same.
  const Descriptor folderDescriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (folderDescriptor.Get() >= 0) fsync(folderDescriptor.Get());
}

void MakePrivateFolder(const std::filesystem::path& folder) {
  if (folder.has_parent_path() && !std::filesystem::exists(folder.parent_path())) {
    MakePrivateFolder(folder.parent_path());
  }
  if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) Fail("Can't make the folder", folder, errno);
}

}  // namespace engine

#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Whole files, from any thread.
namespace engine {

// None when there is no such file. Throws FileError when it can't be read.
std::optional<std::string> ReadBytes(const std::filesystem::path& file);
// The same as UTF-8 text: without a byte order mark, and with U+FFFD for what isn't UTF-8.
std::optional<std::string> ReadText(const std::filesystem::path& file);

// Replaces the file as a whole: whoever reads it, also after a crash or a power cut, finds the old content or the new
// one. Missing folders are made. Only the user may read it. Throws FileError.
// The content goes through a temporary file of its own, which a crash leaves behind: its name begins with the file's,
// or with another path on the same disk, and goes on with ".new".
void WriteFile(const std::filesystem::path& file, std::string_view content,
               const std::filesystem::path& temporary = {});

// Renames the file, on the same disk and in place of the one that is there. Throws FileError.
void MoveFile(const std::filesystem::path& file, const std::filesystem::path& to);

// Removes the file if there is one: it doesn't come back after a power cut. Throws FileError.
void RemoveFile(const std::filesystem::path& file);

// Removes what crashes have left behind in the folder and below it.
void RemoveUnfinishedWrites(const std::filesystem::path& folder);

// Makes the folder, and the ones above it, for the user alone. One that is there stays as it is. Throws FileError.
void MakePrivateFolder(const std::filesystem::path& folder);

}  // namespace engine

/*
 * Checks reading and replacing of whole files in the data folder of a test application. The first
 * tests compare bytes and text after single writes, also for broken UTF-8. The others let two
 * threads write one file, and kill a process while it writes, and accept any whole content but no
 * mixture.
 */
#include "engine/system/Files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Testing.h"
#include "engine/system/Application.h"

namespace engine {
namespace {

class FilesTest : public testing::Test {
 protected:
  // Has to stay first: members are made in this order, and the folder comes from the current
  // application.
  TestApp test;
  std::filesystem::path folder = Application::Current().DataFolder();
};

TEST_F(FilesTest, WritesAndReadsWholeFiles) {
  const auto file = folder / "a" / "b" / "text.txt";
  EXPECT_EQ(ReadText(file), std::nullopt);
  WriteFile(file, "first, and longer");
  // The length is given, so the zero byte counts. Being shorter than the first text, it would show
  // a rest of that one.
  WriteFile(file, std::string_view("sec\0nd", 6));
  EXPECT_EQ(ReadText(file), std::string("sec\0nd", 6));
  constexpr auto kOthers = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    EXPECT_EQ(entry.status().permissions() & kOthers, std::filesystem::perms::none) << entry.path();
  }
  EXPECT_THROW(WriteFile(file / "below a file", ""), FileError);
  // A folder can be opened for reading, but the read itself fails.
  EXPECT_THROW(ReadBytes(folder), FileError);
}

TEST_F(FilesTest, ReadsWhatIsNotUtf8) {
  const std::pair<std::string, std::string> cases[] = {
      {"\xEF\xBB\xBFmarked", "marked"},
      {"Gr\xC3\xBC\xC3\x9F \xE4\xBD\xA0 \xF0\x9F\x9A\x82", "Gr\xC3\xBC\xC3\x9F \xE4\xBD\xA0 \xF0\x9F\x9A\x82"},
      {"a\xFF!", "a\uFFFD!"},
      {"cut \xE4\xBD", "cut \uFFFD\uFFFD"},
      {"\xC0\xAF\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD"},
  };
  for (const auto& [bytes, text] : cases) {
    WriteFile(folder / "file", bytes);
    EXPECT_EQ(ReadText(folder / "file"), text);
    EXPECT_EQ(ReadBytes(folder / "file"), bytes);
  }
}

TEST_F(FilesTest, WritersOfOneFileDontDisturbEachOther) {
  const std::string contents[] = {std::string(100, 'a'), std::string(5000, 'b')};
  const auto write = [&](const std::string& content) {
    // Both threads name the same temporary path, so just the characters from mkostemp keep their
    // files apart.
    for (int i = 0; i < 100; ++i) EXPECT_NO_THROW(WriteFile(folder / "save", content, folder / "save.new"));
  };
  std::thread other([&] { write(contents[0]); });
  write(contents[1]);
  other.join();
  const auto found = ReadBytes(folder / "save");
  EXPECT_TRUE(found == contents[0] || found == contents[1]);
  // The one entry is "save": no temporary file is left.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
}

TEST_F(FilesTest, KillInTheMiddleOfAWriteLeavesAWholeFile) {
  const auto file = folder / "save";
  const std::string contents[] = {std::string(3'000'000, 'a'), std::string(2'000'000, 'b')};
  WriteFile(file, contents[0]);
  for (int round = 0; round < 10; ++round) {
    const pid_t child = fork();
    if (child == 0) {
      // Never returns; the signal ends it.
      for (int i = 0;; ++i) WriteFile(file, contents[i % 2]);
    }
    // From 3 to 12 ms, so that the kill hits different moments of a write.
    std::this_thread::sleep_for(std::chrono::milliseconds(3 + round));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const auto found = ReadBytes(file);
    ASSERT_TRUE(found == contents[0] || found == contents[1]);
  }
}

}  // namespace
}  // namespace engine

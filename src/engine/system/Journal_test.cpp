/*
 * Checks that changes written together reach the disk together or not at all, also when the disk
 * is full, files can't be read or the program is killed. The tests put obstacles into the data
 * folder, such as a folder or a link in a file's place, write through the journal, and compare
 * what it answers with what the files hold after Settle. The journal loads when Current is first
 * called, so whatever it should find at its start has to be there before that. While a FullDisk
 * lives, writes are expected to fail.
 */
#include "engine/system/Journal.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Testing.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class JournalTest : public testing::Test {
 protected:
  TestApp test;
  std::filesystem::path folder = Application::Current().DataFolder();
};

TEST_F(JournalTest, AFullDiskLeavesALongJournalAsItIs) {
  Journal& journal = Journal::Current();
  // A file can't be renamed over a folder, so Settle has to leave this change in the journal.
  std::filesystem::create_directories(folder / "a");  // in the way of the file
  // 5 MiB is above the 4 MiB of kMostSize, so Settle also tries to begin a shorter journal, which
  // fails on the full disk and must leave the long one usable.
  const std::string text(5 << 20, 'x');
  journal.Write({{folder / "a", text}});

  {
    const FullDisk full;
    EXPECT_NO_THROW(journal.Settle());
    EXPECT_THROW(journal.Write({{folder / "b", "late"}}), FileError);
    EXPECT_FALSE(journal.IsKeeping());
  }

  EXPECT_TRUE(journal.Read(folder / "a") == text);
  std::filesystem::remove(folder / "a");
  journal.Settle();
  EXPECT_TRUE(ReadBytes(folder / "a") == text);
  // The failed change still waits, and Has doesn't see it. The next write takes it along.
  EXPECT_FALSE(journal.Has(folder / "b"));
  journal.Write({{folder / "c", "1"}});
  EXPECT_EQ(journal.Read(folder / "b"), "late");
  EXPECT_TRUE(journal.IsKeeping());
}

TEST_F(JournalTest, WhatCannotBeReadMakesRoomForANewOne) {
  // Makes "journal" a folder, which opens but can't be read as a file.
  WriteFile(folder / "journal" / "something", "kept");
  WriteFile(folder / "journal.broken", "from before");
  Journal& journal = Journal::Current();
  {
    const FullDisk full;
    // Fails while "journal.next" is written, before the old journal is renamed.
    EXPECT_THROW(journal.Write({{folder / "c", "3"}}), FileError);
  }
  EXPECT_EQ(ReadBytes(folder / "journal" / "something"), "kept");  // a later start may be able to read it
  // Keeps one change unsettled, or Settle would remove the journal at the end.
  std::filesystem::create_directories(folder / "a");
  journal.Write({{folder / "a", "1"}, {folder / "b", "2"}});
  journal.Settle();
  EXPECT_EQ(journal.Read(folder / "a"), "1");
  EXPECT_GT(std::filesystem::file_size(folder / "journal"), 0);  // it remembers what can't be written yet
  // "journal.broken" was taken, so the name got a "_" more.
  EXPECT_EQ(ReadBytes(folder / "journal.broken_" / "something"), "kept");
  EXPECT_EQ(ReadBytes(folder / "journal.broken"), "from before");
  // From the write that failed above: it waited and went along with the next one.
  EXPECT_EQ(ReadBytes(folder / "c"), "3");
}

TEST_F(JournalTest, WhatCannotBeReadIsKeptAndKeepsNothingElseFromTheDisk) {
  Journal& journal = Journal::Current();
  // A link to itself: opening it fails with an error other than a missing file, so it counts as
  // unreadable.
  std::filesystem::create_symlink("a", folder / "a");  // nobody can follow it
  EXPECT_EQ(journal.Read(folder / "a"), std::nullopt);
  // A plain file where the folder for unreadable files has to be made. So "a" can't make room, and
  // "b" must not go to the disk without it.
  WriteFile(folder / "unreadable", "in the way");
  EXPECT_THROW(journal.Write({{folder / "b", "paid"}, {folder / "a", "goods"}}), FileError);
  EXPECT_FALSE(journal.Has(folder / "b"));
  EXPECT_TRUE(std::filesystem::is_symlink(folder / "a"));

  std::filesystem::remove(folder / "unreadable");
  {
    const FullDisk full;
    // The link is moved away first, then the journal can't be written, and the link has to come
    // back.
    EXPECT_THROW(journal.Write({{folder / "c", "1"}}), FileError);
  }
  EXPECT_TRUE(std::filesystem::is_symlink(folder / "a")) << "a later start may be able to read it";
  EXPECT_FALSE(journal.HasMadeRoom());
  // Brings no change of its own, but writes the three that wait.
  journal.Write({});
  journal.Settle();
  EXPECT_EQ(journal.Read(folder / "a").value_or("") + journal.Read(folder / "b").value_or(""), "goodspaid");
  EXPECT_TRUE(std::filesystem::is_symlink(folder / "unreadable" / "a"));
}

TEST_F(JournalTest, WhatCanBeReadAgainIsLeftToTheNextStart) {
  std::filesystem::create_symlink("a", folder / "a");
  EXPECT_EQ(Journal::Current().Read(folder / "a"), std::nullopt);
  std::filesystem::remove(folder / "a");
  WriteFile(folder / "a", "old");
  // MakeRoom reads the file once more before it moves it. Now that works, so the whole write is
  // refused rather than put new text over the old.
  EXPECT_THROW(Journal::Current().Write({{folder / "b", "paid"}, {folder / "a", "goods"}}), FileError);
  Journal::Current().Settle();
  EXPECT_EQ(ReadBytes(folder / "a"), "old");
  EXPECT_FALSE(Journal::Current().Has(folder / "b"));
}

// As after a backup that root has restored. What belongs to the old files stays with them, though it could be read.
TEST_F(JournalTest, NothingTakesThePlaceOfFilesInAFolderThatCannotBeRead) {
  WriteFile(folder / "store" / "a", "old");
  WriteFile(folder / "b", "old");
  WriteFile(folder / "journal", "old");  // of a game that was killed
  std::filesystem::permissions(folder / "journal", std::filesystem::perms::none);
  std::filesystem::permissions(folder / "store", std::filesystem::perms::none);
  // Permissions don't stop root, so the test goes on as another user, who gets the data folder but
  // not what is in it.
  const bool isRoot = geteuid() == 0;  // who may read everything
  if (isRoot) {
    ASSERT_EQ(chown(folder.c_str(), 65534, 65534) + seteuid(65534), 0);
  }
  EXPECT_EQ(Journal::Current().Read(folder / "store" / "a"), std::nullopt);
  // "b" itself could be read, but one shut folder holds back every write.
  EXPECT_THROW(Journal::Current().Write({{folder / "b", "new"}}), FileError);
  EXPECT_FALSE(Journal::Current().IsKeeping());
  if (isRoot) {
    ASSERT_EQ(seteuid(0), 0);
  }
  std::filesystem::permissions(folder / "store", std::filesystem::perms::owner_all);
  // Still refused, though the folder is open again: the journal remembers the shut folder as long
  // as it lives.
  EXPECT_THROW(Journal::Current().Write({{folder / "store" / "c", "new"}}), FileError);
  Journal::Current().Settle();
  // The journal file stays too, since Empty doesn't remove one that couldn't be read.
  EXPECT_EQ(*ReadBytes(folder / "store" / "a") + *ReadBytes(folder / "b") + *ReadBytes(folder / "journal"),
            "oldoldold");
}

TEST_F(JournalTest, NothingTakesThePlaceOfFilesOnADiskThatIsNotThere) {
  // The target is missing, so reading just finds no file. It is IsShut that sees a link whose
  // folder can't be reached.
  std::filesystem::create_symlink(folder / "disk", folder / "store");
  EXPECT_EQ(Journal::Current().Read(folder / "store" / "a"), std::nullopt);
  EXPECT_THROW(Journal::Current().Write({{folder / "store" / "a", "new"}}), FileError);
}

// As at the first start, when a worker writes what another thread looks for.
TEST_F(JournalTest, AFolderThatIsBeingMadeKeepsNothingFromTheDisk) {
  constexpr int kFolders = 100;
  const auto made = [&](int i) { return folder / ("made" + std::to_string(i)); };
  std::thread maker([&] {
    for (int i = 0; i < kFolders; ++i) {
      // Gives the other thread time to ask for the folder before and while it is made.
      usleep(200);
      std::filesystem::create_directory(made(i));
    }
  });
  for (int i = 0; i < kFolders; ++i) {
    while (!std::filesystem::exists(made(i))) Journal::Current().Read(made(i) / "a");
  }
  maker.join();
  // IsShut asks for the name first and then looks inside. The other way round, a folder made
  // between both questions would seem shut, and this would throw.
  EXPECT_NO_THROW(Journal::Current().Write({{folder / "b", "1"}}));
}

// A name that no file can have is no folder's fault.
TEST_F(JournalTest, AFileThatCannotBeKeepsNothingElseFromTheDisk) {
  // Longer than the 255 bytes that common file systems allow. The journal can hold such a change,
  // and Settle goes on with the others when this one fails.
  const std::filesystem::path tooLong = folder / std::string(300, 'a');
  EXPECT_EQ(Journal::Current().Read(tooLong), std::nullopt);
  Journal::Current().Write({{tooLong, "1"}, {folder / "b", "2"}});
  Journal::Current().Settle();
  EXPECT_EQ(ReadBytes(folder / "b"), "2");
}

// Data that were copied from somebody else.
TEST_F(JournalTest, AJournalNamesNoFilesOutsideItsFolder) {
  const TestFolder other;
  WriteFile(other / "mine", "mine");
  // An absolute path, one that begins with "..", and one that does so only once it is normalized:
  // "a/../../x/mine" becomes "../x/mine".
  const std::string outside[] = {other / "mine", (".." / other.path.filename() / "mine").string(),
                                 ("a" / (".." / (".." / other.path.filename())) / "mine").string()};
  std::string content;
  const auto append = [&](const std::string& text) {
    const auto size = static_cast<uint32_t>(text.size());
    content.append(reinterpret_cast<const char*>(&size), sizeof size) += text;
  };
  for (const std::string& name : outside) append(name), append("evil");
  // Normalized to "c", which is inside, so it has to be taken.
  append("b/../c"), append("3");
  // Size and checksum as Journal.cpp computes them; with a wrong sum the record would be dropped
  // before its names are looked at.
  uint64_t header[] = {content.size(), 0xcbf29ce484222325};
  for (const char byte : content) header[1] = (header[1] ^ static_cast<unsigned char>(byte)) * 0x100000001b3;
  WriteFile(folder / "journal", std::string(reinterpret_cast<const char*>(header), sizeof header) + content);

  Journal::Current().Settle();
  EXPECT_EQ(ReadBytes(other / "mine"), "mine");
  EXPECT_EQ(ReadBytes(folder / "c"), "3");
}

// What the next start reads when the game was killed, cut off at any byte of its last write.
TEST(JournalKillTest, AllOfAWriteLastsOrNothing) {
  const TestFolder folder;
  const auto killed = folder / "killed";
  std::string journal;
  size_t first = 0;
  {
    TestApp test;
    Application::Current().SetDataFolder(folder / "data");
    Journal::Current().Write({{folder / "data" / "a", "1"}});
    // The open journal has no name any more, so the next write begins a new one, with "a" from the
    // first write in it.
    std::filesystem::remove_all(folder / "data");  // by the user; what is saved later lasts all the same
    Journal::Current().Write({{folder / "data" / "b", "1"}});
    // Up to here the journal says that both files are "1". The last write comes behind it as one
    // record.
    first = std::filesystem::file_size(folder / "data" / "journal");
    Journal::Current().Write({{folder / "data" / "a", std::nullopt}, {folder / "data" / "b", "2"}});
    // Read before the journal's end, which settles the files and removes it.
    journal = ReadBytes(folder / "data" / "journal").value();
  }
  // Starts with nothing of the last record and ends with all of it. Each size between leaves a
  // record cut short, which Load ignores.
  for (size_t size = first; size <= journal.size(); ++size) {
    WriteFile(killed / "journal", journal.substr(0, size));
    // The second start has to find the same after the first one has taken over the journal.
    for (const int start : {1, 2}) {
      TestApp test;
      Application::Current().SetDataFolder(killed);
      const bool isWhole = size == journal.size();
      EXPECT_EQ(Journal::Current().Has(killed / "a"), !isWhole) << size << ", start " << start;
      EXPECT_EQ(Journal::Current().Read(killed / "b"), isWhole ? "2" : "1") << size << ", start " << start;
    }
    std::filesystem::remove_all(killed);
  }
}

}  // namespace
}  // namespace engine

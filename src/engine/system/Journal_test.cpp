#include "engine/system/Journal.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include "engine/base/Testing.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"

namespace engine {
namespace {

class JournalTest : public testing::Test {
 protected:
  TestApp test;
  std::filesystem::path folder = Application::Current().DataFolder();
};

TEST_F(JournalTest, AFullDiskLeavesALongJournalAsItIs) {
  Journal& journal = Journal::Current();
  std::filesystem::create_directories(folder / "a");  // in the way of the file
  const std::string text(5 << 20, 'x');
  journal.Write({{folder / "a", text}});

  const auto before = signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  const rlimit full{0, limit.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_NO_THROW(journal.Settle());
  EXPECT_THROW(journal.Write({{folder / "b", "lost"}}), FileError);
  setrlimit(RLIMIT_FSIZE, &limit);
  signal(SIGXFSZ, before);

  EXPECT_TRUE(journal.Read(folder / "a") == text);
  std::filesystem::remove(folder / "a");
  journal.Settle();
  EXPECT_TRUE(ReadBytes(folder / "a") == text);
  EXPECT_FALSE(journal.Has(folder / "b"));
}

TEST_F(JournalTest, WhatCannotBeReadMakesRoomForANewOne) {
  WriteFile(folder / "journal" / "something", "kept");
  Journal& journal = Journal::Current();
  std::filesystem::create_directories(folder / "a");
  journal.Write({{folder / "a", "1"}, {folder / "b", "2"}});
  journal.Settle();
  EXPECT_EQ(journal.Read(folder / "a"), "1");
  EXPECT_GT(std::filesystem::file_size(folder / "journal"), 0);  // it remembers what can't be written yet
  EXPECT_EQ(ReadBytes(folder / "journal.broken" / "something"), "kept");
}

}  // namespace
}  // namespace engine

#include "framework/storage/FileStorage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "engine/base/Testing.h"
#include "engine/system/Files.h"
#include "engine/system/Journal.h"
#include "engine/system/Testing.h"

namespace vantor {
namespace {

class FileStorageTest : public testing::Test {
 protected:
  static std::string OnDisk(const std::string& name) {
    engine::Journal::Current().Settle();
    return engine::ReadBytes(FileStorage::StoragePath() / name).value_or("(none)");
  }
  // Files are written by another thread, which takes what time it needs.
  void ExpectSoon(const std::string& name, const std::string& text) {
    for (int i = 0; i < 2000 && OnDisk(name) != text; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(OnDisk(name), text);
  }

  engine::TestApp test;
  engine::Ptr<FileStorage> storage = engine::New<FileStorage>();
};

TEST_F(FileStorageTest, ABurstIsOneWriteHalfASecondAfterItsEnd) {
  for (int i = 0; i < 10; ++i) {
    test.Frames(2);
    storage->SetString("text", std::to_string(i));
    EXPECT_EQ(storage->GetString("text"), std::to_string(i));
  }
  test.Seconds(0.48);
  EXPECT_EQ(OnDisk("text"), "(none)");
  test.Frames(2);
  ExpectSoon("text", "9");

  // Nobody writes it again.
  std::filesystem::remove(FileStorage::StoragePath() / "text");
  test.Seconds(10);
  storage->Flush();
  EXPECT_EQ(OnDisk("text"), "(none)");
}

TEST_F(FileStorageTest, AChangeInEachFrameIsWrittenNowAndThen) {
  for (int frame = 0; frame < 260; ++frame) {
    storage->SetString("clock", std::to_string(frame));
    test.Frames();
    if (frame == 240) EXPECT_EQ(OnDisk("clock"), "(none)");
  }
  for (int i = 0; i < 2000 && OnDisk("clock") == "(none)"; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_NE(OnDisk("clock"), "(none)");
}

TEST_F(FileStorageTest, FocusAndQuitWriteAtOnce) {
  storage->SetString("a", "lost focus");
  test.app.SetFocus(false);
  EXPECT_EQ(OnDisk("a"), "lost focus");
  storage->SetString("a", "gained focus");
  test.app.SetFocus(true);
  EXPECT_EQ(OnDisk("a"), "gained focus");
  storage->SetString("a", "quit");
  test.app.Quit();
  EXPECT_EQ(OnDisk("a"), "quit");
}

TEST_F(FileStorageTest, KeysBecomeNamesOfFiles) {
  storage->SetString("a/b:c", "1");
  storage->SetString("a:b/c", "2");
  storage->SetString("*?\"<>|\\", "3");
  storage->SetString("..", "4");
  EXPECT_EQ(storage->GetAllData({{"a_b_c", "other"}, {"d", "kept"}}),
            (std::map<std::string, std::string>{{"a_b_c", "2"}, {"______\\", "3"}, {".._", "4"}, {"d", "kept"}}));
  EXPECT_TRUE(storage->HasKey("a/b/c"));
  EXPECT_FALSE(storage->HasKey("."));
  FileStorage::SetStringStatic("a/b", "5");
  EXPECT_EQ(storage->GetString("a:b"), "5");
  EXPECT_EQ(FileStorage::GetStringStatic("a?b"), "5");
  EXPECT_EQ(FileStorage::GetStringStatic("none", "other"), "other");
}

TEST_F(FileStorageTest, AnEmptyFileCountsAsNone) {
  engine::WriteFile(FileStorage::StoragePath() / "a", "");
  EXPECT_EQ(storage->GetString("a", "other"), "other");
  engine::WriteFile(FileStorage::StoragePath() / "a", "text");
  EXPECT_EQ(storage->GetString("a", "other"), "text");
  storage->SetString("a", "");
  EXPECT_EQ(storage->GetString("a", "other"), "");
}

TEST_F(FileStorageTest, WhatIsDeletedDoesNotComeBack) {
  storage->SetString("a", "1");
  storage->SetString("b", "2");
  storage->Flush();
  storage->SetString("a", "3");
  storage->DeleteKey("a");
  EXPECT_FALSE(storage->HasKey("a"));
  test.Seconds(2);
  storage->Flush();
  EXPECT_EQ(FileStorage::GetKeys(), std::vector<std::string>{"b"});
  storage->SetString("c", "4");
  FileStorage::DeleteAllStatic();
  storage->Flush();
  EXPECT_TRUE(FileStorage::GetKeys().empty());
}

TEST_F(FileStorageTest, WhatCannotBeWrittenWaitsAlsoForTheNextStorage) {
  const auto inTheWay = FileStorage::StoragePath() / "a";
  std::filesystem::create_directories(inTheWay);
  storage->SetString("a", "1");
  storage->SetString("b", "2");
  storage->Flush();
  EXPECT_EQ(OnDisk("b"), "2");
  EXPECT_TRUE(test.Logged("The journal keeps what can't be written yet. FileError: Can't write"));

  storage->Dispose();
  storage = engine::New<FileStorage>();
  EXPECT_EQ(storage->GetString("a"), "1");
  std::filesystem::remove(inTheWay);
  EXPECT_EQ(OnDisk("a"), "1");
}

TEST_F(FileStorageTest, AFullDiskPutsADeletionOff) {
  storage->SetString("a", "1");
  storage->Flush();
  EXPECT_EQ(OnDisk("a"), "1");

  {
    const engine::FullDisk full;
    EXPECT_NO_THROW(storage->DeleteKey("a"));
    EXPECT_FALSE(storage->HasKey("a"));
  }
  storage->Flush();
  EXPECT_EQ(OnDisk("a"), "(none)");
}

}  // namespace
}  // namespace vantor

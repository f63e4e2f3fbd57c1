/*
 * Tests the application and the device against real folders, locks and processes. Each TestApp
 * brings a fresh Application and Device, so a new one in the same test stands for another start of
 * the program. Folders outside the temporary data folder carry the process id in their names,
 * which keeps test runs at the same time apart, and are removed by hand.
 */
#include "engine/system/Application.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/base/Testing.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"

namespace engine {
namespace {

TEST(ApplicationTest, OpensOnlyKnownKindsOfLinks) {
  TestApp test;
  Application& application = Application::Current();
  // Links aren't really opened here, since that is off until SetOpensLinks turns it on.
  for (const char* link :
       {"https://example.com/?a=b&c=$(d)", "HTTP://example.com", "mailto:a@example.com", "market://x"}) {
    EXPECT_TRUE(application.OpenLink(link));
    EXPECT_EQ(application.OpenedLinks().back(), link);
  }
  for (const char* link :
       {"", "https", "file:///etc/passwd", "--help", "javascript:alert(1)", "/bin/sh", " https://a"}) {
    EXPECT_FALSE(application.OpenLink(link)) << link;
  }
  // Refused links leave no trace in the list.
  EXPECT_EQ(application.OpenedLinks().size(), 4u);
}

TEST(ApplicationTest, DataHasAFolderThatNobodyElseUses) {
  using std::filesystem::perms;
  TestApp test;
  Application& application = Application::Current();
  const auto shared = std::filesystem::temp_directory_path() / ("shared-test-" + std::to_string(getpid()));
  std::filesystem::create_directory(shared);
  std::filesystem::permissions(shared, perms::all | perms::sticky_bit);
  // A folder with the sticky bit is refused, and so is a plain file below. Neither failure settles
  // the folder, so the third call can still succeed.
  EXPECT_THROW(application.SetDataFolder(shared), FileError);
  WriteFile(shared / "file", "");
  EXPECT_THROW(application.SetDataFolder(shared / "file"), FileError);
  application.SetDataFolder(shared / "own");
  EXPECT_EQ(std::filesystem::status(shared / "own").permissions(), perms::owner_all);
  std::filesystem::remove_all(shared);
}

TEST(ApplicationTest, DataFolderKeepsRightsThatWereGivenBefore) {
  using std::filesystem::perms;
  const auto folder = std::filesystem::temp_directory_path() / ("rights-test-" + std::to_string(getpid()));
  constexpr perms kOpen = perms::owner_all | perms::group_read | perms::group_exec;
  for (const bool empty : {false, true}) {
    MakePrivateFolder(folder);
    std::filesystem::permissions(folder, kOpen);
    if (!empty) WriteFile(folder / "photo", "");
    // The data folder can be set once for each application, so each round needs its own.
    TestApp test;
    Application::Current().SetDataFolder(folder);
    // With the photo in it the folder keeps its rights for the group; empty, it is closed to all
    // but the user.
    EXPECT_EQ(std::filesystem::status(folder).permissions(), empty ? perms::owner_all : kOpen);
    std::filesystem::remove_all(folder);
  }
}

TEST(ApplicationTest, OneGameAtATimeHasTheDataFolder) {
  TestApp test;
  const auto folder = Application::Current().DataFolder() / "data";
  MakePrivateFolder(folder);
  // Locks of flock belong to the opened file, so this second opening keeps the application out
  // even within one process.
  const int other = open(folder.c_str(), O_RDONLY | O_DIRECTORY);
  flock(other, LOCK_EX);
  // This waits the full 3 seconds before it throws.
  EXPECT_THROW(Application().SetDataFolder(folder), FileError);
  // Closing the only descriptor frees the lock after 100 ms, well within the time that the next
  // call keeps trying.
  std::thread end([other] {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    close(other);
  });
  EXPECT_NO_THROW(Application().SetDataFolder(folder));
  end.join();
}

TEST(ApplicationTest, LinkIsOneArgumentOfTheOpener) {
  TestApp test;
  Application& application = Application::Current();
  const auto folder = application.DataFolder();
  WriteFile(folder / "xdg-open", "#!/bin/sh\nprintf '%s' \"$#:$1\" > \"$0.part\" && mv \"$0.part\" \"$0.seen\"\n");
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  // The folder goes to the front, so that the search finds this script before an installed opener.
  setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
  application.SetOpensLinks(true);
  EXPECT_TRUE(application.OpenLink("https://example.com/a b;touch 'c' $(d)"));
  setenv("PATH", path.c_str(), 1);
  // The opener runs on its own, so its result is awaited for up to 5 seconds or a little more.
  for (int i = 0; i < 1000 && !ReadBytes(folder / "xdg-open.seen"); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_EQ(ReadBytes(folder / "xdg-open.seen"), "1:https://example.com/a b;touch 'c' $(d)");
}

TEST(DeviceTest, KeepsItsIdAndCanBeReplaced) {
  std::string id;
  const auto folder = std::filesystem::temp_directory_path() / ("device-test-" + std::to_string(getpid()));
  for (int start = 0; start < 2; ++start) {
    TestApp test;
    Application::Current().SetDataFolder(folder);
    Device& device = Device::Current();
    EXPECT_EQ(device.platform, "Android");
    EXPECT_GT(device.memory, 0);
    // Only the first start sets the id, so the second round compares with what the folder has
    // kept.
    if (start == 0) id = device.UniqueId();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(device.UniqueId(), id);
    device.reachability = [] { return NetworkReachability::NotReachable; };
    EXPECT_EQ(EnumText(Device::Current().reachability()), "NotReachable");
  }
  std::filesystem::remove_all(folder);
}

TEST(DeviceTest, ASeedMakesTheSameIdOnEveryNewDevice) {
  const auto makeId = [](uint64_t seed) {
    // Each call gets a new temporary folder with no id in it. The seed has to be set before the id
    // is first asked for.
    const TestApp test;
    Device::Current().idSeed = seed;
    return Device::Current().UniqueId();
  };
  EXPECT_EQ(makeId(7), makeId(7));
  EXPECT_NE(makeId(7), makeId(8));
  // Seed 0 means no seed, and the ids come from the system's random source.
  EXPECT_NE(makeId(0), makeId(0));
}

TEST(DeviceTest, TabletsAreLargerThanPhones) {
  // 2.7 by 6 inches have a diagonal of 6.58, just above the limit of 6.5; at 420 dpi the same
  // pixels fall below it.
  Screen screen{.width = 1080, .height = 2400, .dpi = 400};
  EXPECT_TRUE(screen.IsTablet()) << "6.58 inches";
  screen.dpi = 420;
  EXPECT_FALSE(screen.IsTablet()) << "6.27 inches";
}

}  // namespace
}  // namespace engine

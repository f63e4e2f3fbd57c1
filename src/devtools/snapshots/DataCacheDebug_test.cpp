/*
 * Tests the snapshot panel through its described fields and operations, with real files in the
 * data folder of the test application. One test covers names: repeated, proposed, forbidden and
 * deleted ones. The other writes a damaged index and expects the good entry to survive. In both, a
 * second component stands for the next start of the game, because it reads the list from disk when
 * it wakes.
 */
#include "devtools/snapshots/DataCacheDebug.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/async/MainThreadExecutor.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/types/Describe.h"
#include "player/store/DataCache.h"

namespace vantor {
namespace {

using namespace engine;

struct DataCacheDebugTest : testing::Test {
  DataCacheDebugTest() {
    Content::Current().Mount(Content::ProjectFolder());
    Serve<MainThreadExecutor>(test);
    Serve<DataCacheLocal>(test);
    store = Serve<DataCache>(test);
  }
  // Calls by registered name, as a tool would, so the strings in Describe are tested along with
  // the methods.
  void Call(const std::string& operation) {
    void* owner = panel.Type().From(&panel);
    panel.Type().FindOperation(operation, owner)->Invoke(owner, {});
  }
  // Gives a reference to the field itself, so a test can both set and read it although it is
  // private.
  std::string& Text(const std::string& field) {
    void* owner = panel.Type().From(&panel);
    const FieldInfo* found = panel.Type().FindField(field, owner);
    return *static_cast<std::string*>(found->In(owner));
  }
  // Members are made in this order and before the constructor's body. The application therefore
  // comes first, and the panel wakes before the services are served; it needs the data cache only
  // when a snapshot is saved or restored.
  TestApp test;
  Ref<DataCache> store;
  DataCacheDebug& panel = SceneObject::Create("DataCacheDebug")->Add<DataCacheDebug>();
};

TEST_F(DataCacheDebugTest, SnapshotsHaveNamesOfTheirOwn) {
  // Saving "first" twice must leave one entry. The two proposed names are then taken, so the next
  // proposal grows from NewSnapshotName by 1 and then by 2, to NewSnapshotName12.
  for (const char* name : {"first", "first", "NewSnapshotName", "NewSnapshotName1"}) {
    Text("NewSnapshotName") = name;
    Call("SaveSnapshot");
  }
  EXPECT_EQ(panel.GetSnapshots(), (std::vector<std::string>{"first", "NewSnapshotName", "NewSnapshotName1"}));
  EXPECT_EQ(Text("NewSnapshotName"), "NewSnapshotName12");

  // They lead to no other file, and don't split the list.
  for (const char* name : {"", "../first", "a:b", "DataCacheSnapshotSaves"}) {
    Text("NewSnapshotName") = name;
    Call("SaveSnapshot");
    Text("SelectedSnapsot") = name;
    Call("RestoreSelectedSnapshot");
    Call("DeleteSelectedSnapshot");
  }
  // Still the three from above: saving refuses each of these names, and deleting finds none of
  // them in the list.
  EXPECT_EQ(panel.GetSnapshots().size(), 3u);
  EXPECT_TRUE(test.Logged("No snapshot can be called 'a:b'", LogKind::Error));

  Text("SelectedSnapsot") = "first";
  Call("DeleteSelectedSnapshot");
  Call("RestoreSelectedSnapshot");
  EXPECT_TRUE(test.Logged("Snapshot file not found at ", LogKind::Error));
  // Knows only what the first panel wrote to disk, so this shows that the deletion reached the
  // index.
  const auto& next = SceneObject::Create("Next start")->Add<DataCacheDebug>();
  EXPECT_EQ(const_cast<DataCacheDebug&>(next).GetSnapshots(),
            (std::vector<std::string>{"NewSnapshotName", "NewSnapshotName1"}));
}

TEST_F(DataCacheDebugTest, ADamagedListHidesNoOtherSnapshot) {
  Text("NewSnapshotName") = "first";
  Call("SaveSnapshot");
  const auto index = Application::Current().DataFolder() / "DataCacheSnapshotSaves.txt";
  // Three kinds of bad entries: 300 characters are too many, an empty name isn't valid, and the
  // odd bytes, the dots and "gone" are valid names without a file. Only "first" has both a valid
  // name and a file.
  WriteFile(index, std::string(300, 'x') + ":\xff\x01:.:..:first:gone");
  const auto& next = SceneObject::Create("Next start")->Add<DataCacheDebug>();
  EXPECT_EQ(const_cast<DataCacheDebug&>(next).GetSnapshots(), std::vector<std::string>{"first"});
}

}  // namespace
}  // namespace vantor

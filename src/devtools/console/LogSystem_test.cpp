/*
 * Drives the log console through the editor's own controls and compares the rows and counts that
 * developers would see. Messages appear only once the console's delay has passed, so the tests
 * wait 1.1 seconds between logging and looking. Warnings and errors that a test logs must be taken
 * back with TookNotice before it ends, or the fixture's destructor fails it.
 */
#include "devtools/console/LogSystem.h"

#include <gtest/gtest.h>

#include <thread>

#include "devtools/console/Testing.h"
#include "engine/interface/Label.h"
#include "engine/picture/Window.h"

namespace vantor {
namespace {

using namespace engine;

struct LogSystemTest : EditorTest {
  LogSystemTest() { Tap("Tab"); }
  // By their indices, from above.
  std::string Rows() {
    // Keys are the negated heights, and a map is sorted: rows at y = -10 and y = -50 get 10 and
    // 50, so the upper one comes first.
    std::map<float, std::string> rows;
    for (const Transform* row : Find<RecyclingScrollList>("List").Content()->Children()) {
      if (row->Owner().IsActive()) rows[-row->Position().y] = row->Find("Index")->Get<Label>()->Text();
    }
    std::string text;
    for (const auto& [place, index] : rows) text += index + " ";
    return text;
  }
  std::string Count(const std::string& toggle) { return Find<Label>(toggle).Text(); }
};

TEST_F(LogSystemTest, ShowsWhatIsLookedFor) {
  Tap("Clear");
  if (Sees("ClearRequest")) Tap("ClearRequest/Yes");
  LogInfo("The kettle whistles");
  LogWarning("The kettle is hot");
  std::thread([] { LogError("The KETTLE is gone"); }).join();
  LogInfo("Biscuit barks");
  EXPECT_EQ(Rows(), "");
  test.Seconds(1.1);
  EXPECT_EQ(Rows(), "0 1 2 3 ");
  // The counts are joined as text: 2 infos, 1 warning and 1 error.
  EXPECT_EQ(Count("Infos") + Count("Warnings") + Count("Errors"), "211");

  Tap("Infos");
  EXPECT_EQ(Rows(), "1 2 ");
  Tap("Infos");
  Write("Filter", "Kettle");
  EXPECT_EQ(Rows(), "0 1 2 ");
  LogInfo("Another kettle");
  test.Seconds(1.1);
  EXPECT_EQ(Rows(), "0 1 2 ");  // until the text is applied again
  Tap("Close");
  Tap("Tab");
  // Index 4 is the other kettle, which the text is compared with only when the console opens
  // again.
  EXPECT_EQ(Rows(), "0 1 2 4 ");
  Tap("NoFilter");
  EXPECT_EQ(Rows(), "0 1 2 3 4 ");
  EXPECT_TRUE(TookNotice("The KETTLE is gone") && TookNotice("The kettle is hot"));
}

TEST_F(LogSystemTest, WhatIsLoggedDuringAPauseComesAfterIt) {
  test.Seconds(1.1);
  const std::string before = Rows();
  Tap("Pause");
  // One more than the 999 that the counter can show in digits.
  for (int i = 0; i < 1000; ++i) LogWarning("Steam " + std::to_string(i));
  test.Seconds(2);
  EXPECT_EQ(Rows(), before);
  Tap("Pause");
  test.Seconds(1.1);
  EXPECT_EQ(Count("Warnings"), "999+");
  EXPECT_TRUE(Shows("Steam 2"));
  EXPECT_TRUE(TookNotice("Steam"));
}

TEST_F(LogSystemTest, AMessageOpensWithItsStackTraceAndCanBeCopied) {
  App::Current().Console().Write(
      {"It broke", "  in Boiler with a name that is long enough\n  in Train\n", LogKind::Exception});
  test.Seconds(1.1);
  EXPECT_FALSE(Shows("in Train"));
  // Leaves the one message in the list, so that the cell tapped next is its row.
  Write("Filter", "it broke");
  Tap("Cell");
  EXPECT_TRUE(Shows("in Train"));
  Tap("Copy");
  EXPECT_TRUE(Shows("Copied"));
  const std::string copied = Window::Current().Clipboard();
  // The time stands in front, and the line break that ended the stack trace is gone.
  EXPECT_TRUE(copied.starts_with("[") &&
              copied.ends_with("It broke\n  in Boiler with a name that is long enough\n  in Train"))
      << copied;
  Tap("Back");
  EXPECT_FALSE(Shows("in Train"));
  EXPECT_TRUE(TookNotice("It broke"));
}

}  // namespace
}  // namespace vantor

/*
 * Scrolls a RecyclingScrollList step by step and reads what a user would see at fixed points of
 * the view. Each cell is named after the number it shows, so a wrong item, a gap or an overlap
 * changes the text that Seen returns. Fill makes the view, the list and its numbers anew, and has
 * to run before Scroll and Seen. The last test covers the plain ScrollList, whose elements share
 * their container with another object.
 */
#include "ui/lists/RecyclingScrollList.h"

#include <gtest/gtest.h>

#include "ui/lists/ScrollList.h"
#include "ui/lists/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class Numbers : public Shared, public IScrollListDataSource {
 public:
  explicit Numbers(int count) : count(count) {}
  int GetItemCount() const override { return count; }
  // Changing first renames the items without changing their count, so a repaint can be told from a
  // rebuild of the cells.
  void SetCell(Transform& cell, int index) override { cell.SetName(std::to_string(first + index)); }
  int count, first = 0;
};

struct RecyclingScrollListTest : testing::Test {
  // Cells of 100 x 100 in a view of 400 x 400.
  void Fill(const std::string& fields, int count) {
    // The extra fields go in right after PrototypeCell, so they have to begin with a comma.
    const Ref<SceneObject> view = test.AddTree(R"({
      "name": "View", "rect": {"sizeDelta": [400, 400]},
      "components": [{"type": "Zelkor.UI.RecyclingScrollList", "content": "#content", "PrototypeCell": "#cell")" +
                                               fields + R"(}],
      "children": [{"name": "Content", "id": "content", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
                    "children": [{"name": "Cell", "id": "cell", "rect": {"sizeDelta": [100, 100]}}]}]})");
    list = view->Get<RecyclingScrollList>().Get();
    numbers = New<Numbers>(count);
    list->Initialize(Ref<IScrollListDataSource>(numbers));
    test.Frames();
  }
  // What is seen, by rows from the upper left corner on; checks that the view is full.
  std::string Seen() const {
    std::string text;
    const Vector2 view = list->Viewport().Size();
    // Samples the middle of each square of 100 x 100, 16 points in a view of 400 x 400. Each
    // active cell at a point adds its name, so a gap shortens the text and an overlap lengthens
    // it. The prototype is inactive by then and isn't counted.
    for (float y = view.y - 50; y > 0; y -= 100) {
      for (float x = 50; x < view.x; x += 100) {
        const Vector3 point = list->Viewport().TransformPoint({x - view.x / 2, y - view.y / 2, 0});
        for (const Transform* cell : list->Content()->Children()) {
          const Vector2 inside = cell->InverseTransformPoint(point).XY();
          if (cell->Owner().IsActive() && cell->Owner().RectTransform()->Rect().Contains(inside))
            text += cell->Name() + " ";
        }
      }
    }
    return text;
  }
  void Scroll(Vector2 way, int times = 1) {
    for (int i = 0; i < times; ++i) {
      list->Content()->SetAnchoredPosition(list->Content()->AnchoredPosition() + way);
      test.Frames();
    }
    if (times > 100) test.Seconds(3);  // it springs back from beyond its end
  }
  TestList test;
  RecyclingScrollList* list = nullptr;
  Ptr<Numbers> numbers;
};

TEST_F(RecyclingScrollListTest, ShowsEveryPartOfALongList) {
  // The cells follow from 1.5 views, but at least 10. A list has lines of 400, so 600 / 400 gives
  // 2 and the minimum of 10 holds. A grid has lines of 100, so 6 lines of 4 make 24.
  const struct {
    const char* fields;
    Vector2 way;  // of a step of one line
    const char *start, *later;
    size_t cells;
  } cases[] = {
      // A cell of a list is as wide as the view, so its length is 400 too.
      {"", {0, 400}, "0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 ", "7 7 7 7 7 7 7 7 7 7 7 7 7 7 7 7 ", 10},
      {R"(, "IsGrid": true, "_segments": 4)",
       {0, 100},
       "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 ",
       "28 29 30 31 32 33 34 35 36 37 38 39 40 41 42 43 ",
       24},
      {R"(, "IsGrid": true, "_segments": 4, "Direction": "Horizontal")",
       {-100, 0},
       "0 4 8 12 1 5 9 13 2 6 10 14 3 7 11 15 ",
       "28 32 36 40 29 33 37 41 30 34 38 42 31 35 39 43 ",
       24},
  };
  for (const auto& [fields, way, start, later, cells] : cases) {
    Fill(fields, 203);
    EXPECT_EQ(Seen(), start) << fields;
    // The prototype stays in the content, hence one more child than there are cells.
    EXPECT_EQ(list->Content()->ChildCount(), cells + 1) << fields;
    // Seven lines on, a grid begins with item 7 * 4 = 28 and the list with item 7.
    Scroll(way, 7);
    EXPECT_EQ(Seen(), later) << fields;
    // The ring has turned by now.
    numbers->first = 1000;
    list->RepaintItems();
    // The first name is now 1007 in the list and 1028 in the grids, so the repaint has kept the
    // place and asked for the right items.
    EXPECT_EQ(Seen().substr(0, 4), "10" + (std::string(later) == cases[0].later ? std::string("07") : "28")) << fields;
    numbers->first = 0;
    list->RepaintItems();
    // Steps of 0.7 lines also stop between lines. 300 of them make 210 lines, beyond the end even
    // of the list with its 203.
    Scroll(way * 0.7f, 300);
    EXPECT_NE(Seen().find("202 "), std::string::npos) << fields;
    Scroll(way * -0.7f, 300);
    EXPECT_EQ(Seen(), start) << fields;
  }
}

TEST_F(RecyclingScrollListTest, FollowsAListThatGrowsAndShrinks) {
  // Fewer items than a line holds: there are just 3 cells, and the content is shorter than the
  // view, so it springs back after a scroll.
  Fill(R"(, "IsGrid": true, "_segments": 4)", 3);
  EXPECT_EQ(Seen(), "0 1 2 ");
  Scroll({0, 300});
  test.Seconds(2);
  EXPECT_EQ(Seen(), "0 1 2 ");
  numbers->count = 100;
  // 100 items need 24 cells instead of 3, so they are all made anew.
  list->RepaintItems();
  // More than 100 steps, so that Scroll also waits for the spring.
  Scroll({0, 100}, 101);
  EXPECT_NE(Seen().find("99 "), std::string::npos);
  numbers->count = 30;
  // The 24 cells stay, but 30 items fill only 8 lines, so the first line is pulled back to 8 - 6 =
  // 2. The last line has two places without items, whose cells are hidden.
  list->RepaintItems();
  test.Seconds(2);
  EXPECT_NE(Seen().find("29 "), std::string::npos);
  EXPECT_EQ(Seen().find("30 "), std::string::npos);
}

TEST_F(RecyclingScrollListTest, APlainListKeepsItsOrder) {
  const Ref<SceneObject> object = test.AddTree(R"({
    "name": "List", "rect": {}, "components": [{"type": "Zelkor.UI.ScrollList", "_replicationPrefab": "#row", "_container": "#rows"}],
    "children": [{"name": "Rows", "id": "rows", "rect": {}, "children": [{"name": "Title ", "rect": {}},
                                                                {"name": "Row", "id": "row", "rect": {}}]}]})");
  const Ref<ScrollList> rows = object->Get<ScrollList>();
  rows->AddElement()->SetName("a");
  rows->AddElement()->SetName("c");
  // Element 1 is "c", which is child 2 of the container because of the title, and "b" has to take
  // that place.
  rows->AddElementAt(1)->SetName("b");
  const auto names = [&] {
    std::string text;
    for (const Transform* row : object->Transform().Child(0).Children()) text += row->Name();
    return text;
  };
  EXPECT_EQ(names(), "Title abc");
  EXPECT_EQ(rows->GetElementAt(1)->Name(), "b");
  rows->RemoveElementAt(0);
  // The children are read after a frame, once the destroyed element has left the container.
  test.Frames();
  EXPECT_EQ(names(), "Title bc");
  EXPECT_FALSE(rows->GetElementAt(2));
  EXPECT_TRUE(test.Logged("Index out of bounds", LogKind::Error));
  // Only the list's own elements go; the title stays.
  rows->Clear();
  test.Frames();
  EXPECT_EQ(names() + std::to_string(rows->Count()), "Title 0");
}

}  // namespace
}  // namespace vantor

/*
 * Runs linear and grid lists inside a small test app and checks which entries they show, where
 * these stand and how many objects they make. Fill builds a list whose entries share one Cards
 * element, lays it out and shows it. Cards records a pair of object and entry when one appears and
 * takes it out when it leaves. Seen compares what the list says it shows with those records, and
 * Drawn reads the order of the children. The expected numbers rest on a view of 400 by 400 units.
 */
#include "ui/lists/APooledScroller.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Random.h"
#include "ui/lists/GridPooledScroller.h"
#include "ui/lists/LinearPooledScroller.h"
#include "ui/lists/ScrollerUtils.h"
#include "ui/lists/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Stands for every entry of a list at once. A pair is in bound from OnBecameVisible until
// OnBecameNotVisible, so an entry shown twice or never hidden leaves a surplus pair, which Seen
// notices by the count.
class Cards : public IGenericScrollableElement {
 public:
  Cards(Ref<SceneObject> prefab, Vector2 size) : _prefab(std::move(prefab)), _size(size) {}
  Ref<RectTransform> Prefab() const override { return _prefab->RectTransform(); }
  int ItemsPerPool() const override { return 2; }
  Vector2 Size() const override { return _size; }
  Ref<RectTransform> Instantiate(RectTransform& parent) override {
    ++made;
    return IGenericScrollableElement::Instantiate(parent);
  }
  void OnBecameVisible(ScrollerItem& item) override {
    bound.emplace_back(item.instance.Get(), &item);
    // Called through a copy, as the callback may set onShown to null while it runs, which would
    // otherwise destroy the function being executed.
    if (const auto call = onShown) call();
  }
  void OnBecameNotVisible(ScrollerItem& item) override {
    std::erase(bound, std::pair<const Transform*, const ScrollerItem*>(item.instance.Get(), &item));
    // Taken out before the call, so it runs once only: a callback that clears the list hides
    // further entries and comes back here.
    if (const auto call = std::exchange(onHidden, {})) call();
  }
  // The entry that an object shows, if any.
  const ScrollerItem* ShownBy(const Transform* object) const {
    for (const auto& [instance, item] : bound) {
      if (instance == object) return item;
    }
    return nullptr;
  }

  int made = 0;
  std::function<void()> onShown, onHidden;
  std::vector<std::pair<const Transform*, const ScrollerItem*>> bound;

 private:
  Ref<SceneObject> _prefab;
  Vector2 _size;
};

struct PooledScroller : testing::Test {
  // Each call replaces cards, so Seen and Drawn know only the list that was filled last.
  template <class T>
  T& Fill(const std::string& json, int count, Vector2 size = {100, 100}) {
    T& list = test.AddList<T>(json);
    cards = New<Cards>(test.MakeCard({100, 100}), size);
    for (int i = 0; i < count; ++i) list.AddItem(cards);
    list.RecomputeAllItemsPosition();
    list.UpdateAllItemsVisibility();
    return list;
  }
  // The entries that are seen, checked against what their objects show and where these stand.
  std::vector<int> Seen(const APooledScroller& list) const {
    std::vector<int> seen;
    for (const ScrollerItem* item : list.VisibleItems()) {
      seen.push_back(item->index);
      EXPECT_EQ(cards->ShownBy(item->instance.Get()), item);
      EXPECT_EQ(item->instance->AnchoredPosition(), item->position);
      EXPECT_EQ(item->instance->Name(), "Card(" + std::to_string(item->index) + ")");
    }
    // Equal counts mean that no object is still bound to an entry that the list no longer counts
    // as visible.
    EXPECT_EQ(cards->bound.size(), seen.size());
    return seen;
  }
  // The order of drawing.
  std::vector<int> Drawn() const {
    std::vector<int> drawn;
    for (const Transform* child : test.content->Children()) {
      // Children to which no entry is bound are passed over, such as idle objects kept for reuse.
      if (const ScrollerItem* item = cards->ShownBy(child)) drawn.push_back(item->index);
    }
    return drawn;
  }
  TestList test;
  Ptr<Cards> cards;
};

std::vector<int> Numbers(int first, int last) {
  std::vector<int> numbers;
  for (int i = first; i <= last; ++i) numbers.push_back(i);
  return numbers;
}

TEST_F(PooledScroller, TenThousandEntriesScrollWithADozenObjects) {
  auto& list = Fill<LinearPooledScroller>(R"({"_visibilityMargin": 50})", 10000);
  EXPECT_EQ(test.content->Size(), (Vector2{100, 1'000'000}));
  // The view ends at 400 and the margin adds 50, so entry 4, which starts at 400, is shown and
  // entry 5, at 500, isn't.
  EXPECT_EQ(Seen(list), Numbers(0, 4));
  test.Frames(2);
  for (const float speed : {3000.0f, 40000.0f, -25000.0f, 90000.0f}) {
    test.view->SetVelocity({0, speed});
    for (int i = 0; i < 60; ++i) {
      test.Frames();
      const float top = test.content->AnchoredPosition().y;
      const auto seen = Seen(list);
      // The first entry seen must start at or above the upper edge of the view and the last must
      // end at or below the lower one, so no gap shows even at high speed. The top is negative
      // while the content is pulled past its start, hence the max with 0.
      EXPECT_LE(seen.front() * 100, std::max(top, 0.0f));
      EXPECT_GE((seen.back() + 1) * 100, top + 400);
      EXPECT_EQ(Drawn(), seen);
    }
  }
  EXPECT_LE(cards->made, 12);

  test.view->SetVelocity({0, 2000});
  test.Frames(2);
  // By now the pools and the bound vector of the test must have the room they need, since one
  // allocation in twenty frames of scrolling fails this.
  EXPECT_EQ(CountAllocations([&] { test.Frames(20); }), 0u);
}

TEST_F(PooledScroller, JumpsPutAPointOfAnEntryToAPointOfTheView) {
  auto& list = Fill<LinearPooledScroller>("{}", 100);
  // The middle of entry 50 is at 5050 and that of the view 200 below its top, so the content
  // scrolls to 4850. With a margin of 100 on both sides the range is 4750 to 5350, which entries
  // 47 to 53 touch.
  list.GoToItem(50, 0.5f, 0.5f, false);
  EXPECT_EQ(test.content->AnchoredPosition().y, 50 * 100 + 50 - 200);
  EXPECT_EQ(Seen(list), Numbers(47, 53));
  // Entry 99 starts at 9900, but the content can scroll no further than 10000 - 400. In the same
  // way, centering entry 0 below would need -150 and stops at 0.
  list.GoToItem(99, 0, 0, false);
  EXPECT_EQ(test.content->AnchoredPosition().y, 10000 - 400);
  list.GoToItem(0, 0.5f, 0.5f, false);
  EXPECT_EQ(test.content->AnchoredPosition().y, 0);

  std::vector<std::string> heard;
  APooledScroller::AnimatedScrollParam param{.speed = 1000};
  param.onCompleteScroll = [&] { heard.push_back("there"); };
  const Task<> first = list.GoToItemAsync(20, 0, 0, true, param);
  test.Seconds(0.5);
  EXPECT_FALSE(first.IsCompleted());
  EXPECT_FALSE(test.view->IsVertical());  // players can't interfere
  param.useCustomDuration = true;
  // The second jump takes over from the first, whose task then ends as completed and not as
  // failed. The view stays locked until the second one arrives.
  const Task<> second = list.GoToItemAsync(10, 0, 0, true, param);
  EXPECT_TRUE(first.IsCompletedSuccessfully());
  EXPECT_FALSE(test.view->IsVertical());
  test.Seconds(0.6);
  EXPECT_TRUE(second.IsCompletedSuccessfully());
  EXPECT_TRUE(test.view->IsVertical());
  EXPECT_EQ(test.content->AnchoredPosition().y, 1000);
  EXPECT_EQ(Seen(list).front(), 9);

  // Index 100 is one past the last entry, so nothing moves and the task is done at once. The
  // callback has come three times for three jumps, the replaced one and this one included.
  EXPECT_TRUE(list.GoToItemAsync(100, 0, 0, true, param).IsCompletedSuccessfully());
  EXPECT_EQ(heard.size(), 3u);
  EXPECT_EQ(test.content->AnchoredPosition().y, 1000);
}

TEST_F(PooledScroller, NobodyHearsOfAJumpWhoseListHasGone) {
  auto& list = Fill<LinearPooledScroller>("{}", 100);
  bool isHeard = false;
  APooledScroller::AnimatedScrollParam param;
  param.onCompleteScroll = [&] { isHeard = true; };  // of a page that goes together with the list
  const Task<> jump = list.GoToItemAsync(90, 0, 0, true, param);
  test.Frames(5);
  // The task must still end, or whoever awaits it would wait forever, but the callback may refer
  // to things that went with the list.
  Destroy(Ref(&test.view->Owner()));
  test.Seconds(2);
  EXPECT_TRUE(jump.IsCompletedSuccessfully());
  EXPECT_FALSE(isHeard);
}

// Where it went may not be there any more.
TEST_F(PooledScroller, ANewLayoutEndsAJump) {
  auto& list = Fill<LinearPooledScroller>("{}", 100);
  const Task<> jump = list.GoToItemAsync(90, 0, 0, true);
  test.Seconds(0.5);
  EXPECT_GT(test.content->AnchoredPosition().y, 100);
  list.RecomputeAllItemsPosition();
  EXPECT_TRUE(jump.IsCompletedSuccessfully());
  test.Seconds(1);
  EXPECT_EQ(test.content->AnchoredPosition().y, 0);
  EXPECT_EQ(Seen(list), Numbers(0, 4));
}

// Lists of friends or offers load more when players come near the end.
TEST_F(PooledScroller, MayChangeWhileItShowsItsEntries) {
  auto& list = Fill<LinearPooledScroller>("{}", 3);
  cards->onShown = [&] { list.AddItem(cards); };
  // Takes the objects away from the entries shown by Fill, so that the update shows them again and
  // onShown gets called.
  list.ClearAllInstances();
  list.UpdateAllItemsVisibility();
  EXPECT_EQ(Seen(list), Numbers(0, 2));
  // Each of the three entries shown has added one, 3 + 3 = 6. The new ones have no place before
  // the next layout, so they aren't seen and can't set off more.
  EXPECT_EQ(list.ScrollerItems().size(), 6u);

  // One of them finds that all have changed.
  cards->onShown = [&] {
    // Cleared first, because the update at the end of this callback shows entries too and would
    // call it again without end.
    cards->onShown = nullptr;
    list.ClearAllData();
    for (int i = 0; i < 2; ++i) list.AddItem(cards);
    list.RecomputeAllItemsPosition();
    list.UpdateAllItemsVisibility();
  };
  list.ClearAllInstances();
  list.UpdateAllItemsVisibility();
  // The outer update was in the middle of entries that the callback removed. It must not go on
  // with them, so only the two new ones are left.
  EXPECT_EQ(Seen(list), Numbers(0, 1));
}

// Does random things to a list and compares the outcome with a plain search through all entries.
// The seed is fixed, so a failing round comes back in the next run.
TEST_F(PooledScroller, ShowsTheRightEntriesAfterWhateverHappens) {
  for (const char* json : {"{}", R"({"_scrollDirection": "Horizontal", "_reverseArrangement": true, "_spacing": 7})"}) {
    auto& list = Fill<GridPooledScroller>(json, 50, {90, 130});
    Random random(5);
    for (int round = 0; round < 400; ++round) {
      const int count = static_cast<int>(list.ScrollerItems().size());
      switch (random.Range(0, 9)) {
        case 0:
          list.ClearAllData();
          for (int i = random.Range(0, 60); i > 0; --i) list.AddItem(cards);
          list.RecomputeAllItemsPosition();
          break;
        case 1:
          list.AddItem(cards, random.Range(-1, count + 1));
          list.RecomputeAllItemsPosition();
          break;
        case 2:
          list.Owner().SetActive(!list.Owner().IsActiveSelf());
          break;
        case 3:
          test.view->SetVelocity(random.InsideUnitCircle() * 9000);
          break;
        case 4:
          for (ScrollerItem* item : list.VisibleItems()) {
            if (!item->instance || item->index % 5 != 0) continue;
            // The object is destroyed without the list's knowledge, so the test takes its pair out
            // of bound itself, and does so first because the pair is found by the object's
            // address. The list has to notice the loss and show the entry with another object.
            cards->OnBecameNotVisible(*item);
            DestroyNow(&item->instance->Owner());
          }
          break;
        case 5:
          list.UpdateAllItemsVisibility();
          break;
        default:
          list.GoToItem(random.Range(-1, count + 1), random.Value(), random.Value(), random.Range(0, 2) == 0);
      }
      test.Frames(random.Range(0, 10));
      // Only rounds 4, 9, 14 and so on are checked, so that up to five actions pile up before the
      // list has to be right again.
      if (round % 5 != 4) continue;
      list.Owner().SetActive(true);
      // Gives flicks and animated jumps time to come to rest before positions are compared.
      test.Seconds(2);
      list.UpdateAllItemsVisibility();
      // Content moves left and up as the list scrolls right and down. Flipping x makes both grow
      // with the scrolling: an anchored position of {-300, 0} becomes {300, 0}, and the view then
      // ends at {700, 400}.
      const Vector2 scrolled = test.content->AnchoredPosition() * Vector2{-1, 1}, end = scrolled + Vector2{400, 400};
      std::vector<int> expected;
      for (const auto& item : list.ScrollerItems()) {
        const Vector2 start{item->position.x, -item->position.y}, size = item->size;
        // An entry counts as seen when it overlaps the view widened by 100 on each side. Touching
        // the edge isn't enough, as the comparisons are strict.
        const bool isSeen = start.x - 100 < end.x && start.x + size.x + 100 > scrolled.x && start.y - 100 < end.y &&
                            start.y + size.y + 100 > scrolled.y;
        if (isSeen) expected.push_back(item->index);
      }
      std::vector<int> seen = Seen(list);
      // The expected entries come in the order of their indexes, which the visible ones need not
      // keep.
      std::ranges::sort(seen);
      EXPECT_EQ(seen, expected) << round;
    }
    DestroyNow(&test.view->Owner());
    cards->bound.clear();
  }
  // The text after the check is evaluated only when it fails, so front() isn't called on an empty
  // log.
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(PooledScroller, EntriesThatLeaveMayFillItAnew) {
  auto& list = Fill<LinearPooledScroller>("{}", 100);
  test.Frames(2);
  cards->onHidden = [&] {
    list.ClearAllData();
    for (int i = 0; i < 5; ++i) list.AddItem(cards);
    list.RecomputeAllItemsPosition();
    list.UpdateAllItemsVisibility();
  };
  // The jump hides the entries at the start, and the first to leave refills the list with five.
  // Entry 50 is gone before the jump is dealt with to its end, and the list must settle on the new
  // entries.
  list.GoToItem(50, 0, 0, false);
  test.Frames(3);
  EXPECT_EQ(Seen(list), Numbers(0, 4));
}

TEST_F(PooledScroller, AScreenThatTurnsArrangesItAnew) {
  auto& list = Fill<GridPooledScroller>("{}", 100);
  test.Frames(2);
  ASSERT_EQ(list.ScrollerItems()[4]->position.x, 0);  // four side by side in 400 units
  // With four columns entry 48 is in row 12, at 1200. At a width of 800 there are eight, which
  // puts it in row 6, at 600, and the scroll position has to follow it there.
  list.GoToItem(48, 0, 0, false);
  test.view->RectTransform()->SetSizeDelta({800, 400});
  test.Frames(5);
  EXPECT_EQ(list.ScrollerItems()[4]->position.x, 400);
  EXPECT_EQ(test.content->AnchoredPosition().y, 600) << "the entries that were seen still are";

  auto& climbing = Fill<LinearPooledScroller>(R"({"_reverseArrangement": true})", 100);
  climbing.GoToItem(50, 0, 1, false);
  // In a reversed list the lowest index stands at the bottom, so the lower edge has to keep its
  // place while the height changes.
  const int lowest = std::ranges::min(Seen(climbing));
  for (const float height : {600.0f, 300.0f, 450.0f}) {
    test.view->RectTransform()->SetSizeDelta({400, height});
    test.Frames(3);
    EXPECT_EQ(std::ranges::min(Seen(climbing)), lowest) << height;
  }
}

// It would slide down and spring back.
TEST_F(PooledScroller, AShortListStaysWhereItIs) {
  for (const char* alignment : {"UpperLeft", "MiddleCenter"}) {
    auto& list = Fill<LinearPooledScroller>(R"({"_childAlignment": ")" + std::string(alignment) + "\"}", 2);
    // Bringing the end of entry 1 to the top would need a scroll of 200, but 200 units of content
    // in a view of 400 leave nothing to scroll.
    list.GoToItem(1, 1, 0, false);
    EXPECT_EQ(test.content->AnchoredPosition(), Vector2()) << alignment;
  }
}

TEST_F(PooledScroller, EntriesWaitForALayout) {
  auto& list = Fill<LinearPooledScroller>("{}", 4);
  list.AddItem(cards, 2);
  test.Frames(2);
  // The new entry took index 2 and moved the old 2 and 3 to 3 and 4. These stay visible, and Seen
  // also finds their objects renamed, while the new one has no place yet.
  EXPECT_EQ(Seen(list), (std::vector<int>{0, 1, 3, 4}));
  list.RecomputeAllItemsPosition();
  list.UpdateAllItemsVisibility();
  EXPECT_EQ(Seen(list), Numbers(0, 4));
  EXPECT_EQ(Drawn(), Numbers(0, 4));
  EXPECT_THROW(list.AddItem(cards, 7), ArgumentOutOfRangeError);

  const int made = cards->made;
  list.ClearAllData();
  EXPECT_TRUE(cards->bound.empty());
  for (int i = 0; i < 5; ++i) list.AddItem(cards);
  list.RecomputeAllItemsPosition();
  test.Frames();
  EXPECT_EQ(Seen(list), Numbers(0, 4));
  // Clearing the data hides the objects but keeps them, and the next five entries take them over
  // without a call to Instantiate.
  EXPECT_EQ(cards->made, made);
}

TEST_F(PooledScroller, LaysEntriesOut) {
  // Size is that of each entry, and content and places are what the layout should give. In the
  // first case the height is 5 + 3 * 50 + 2 * 10 + 20 = 195, and entries follow each other every
  // 60 units from -5 downwards. In the last, reversing three entries in two columns puts entry 0
  // in the third cell, at {0, -40}.
  const struct {
    const char* fields;
    bool isGrid;
    int count;
    Vector2 size, content;
    std::vector<Vector2> places;
  } cases[] = {
      {R"("_spacing": 10, "_padding": {"left": 8, "top": 5, "bottom": 20})",
       false,
       3,
       {90, 50},
       {98, 195},
       {{8, -5}, {8, -65}, {8, -125}}},
      {R"("_reverseArrangement": true)", false, 3, {90, 50}, {90, 150}, {{0, -100}, {0, -50}, {0, 0}}},
      {R"("_scrollDirection": "Horizontal", "_spacing": 10, "_padding": {"left": 8, "top": 5})",
       false,
       2,
       {90, 50},
       {198, 55},
       {{8, -5}, {108, -5}}},
      {R"("_spacing": 20, "_padding": {"left": 10, "right": 10})",
       true,
       5,
       {100, 40},
       {360, 100},
       {{10, 0}, {130, 0}, {250, 0}, {10, -60}, {130, -60}}},
      {R"("_autoColumnsOrRowsCount": false, "_fixedColumnsOrRowsCount": 3, "_scrollDirection": "Horizontal")",
       true,
       4,
       {100, 40},
       {200, 120},
       {{0, 0}, {0, -40}, {0, -80}, {100, 0}}},
      {R"("_autoColumnsOrRowsCount": false, "_reverseArrangement": true)",
       true,
       3,
       {100, 40},
       {200, 80},
       {{0, -40}, {100, 0}, {0, 0}}},
  };
  for (const auto& [fields, isGrid, count, size, content, places] : cases) {
    const std::string json = "{" + std::string(fields) + "}";
    const APooledScroller* list = nullptr;
    if (isGrid) {
      list = &Fill<GridPooledScroller>(json, count, size);
    } else {
      list = &Fill<LinearPooledScroller>(json, count, size);
    }
    std::vector<Vector2> found;
    for (const auto& item : list->ScrollerItems()) found.push_back(item->position);
    EXPECT_EQ(found, places) << fields;
    EXPECT_EQ(test.content->Size(), content) << fields;
  }
}

TEST(ScrollerUtils, FindsARunWithFewLooks) {
  std::vector<int> list(10000);
  for (int i = 0; i < 10000; ++i) list[i] = i;
  // Runs at the very start, within, at the very end and over the whole list cover both borders of
  // the search.
  for (const ScrollerUtils::Cluster run : {ScrollerUtils::Cluster{0, 0}, {7777, 7790}, {9999, 9999}, {0, 9999}}) {
    int looks = 0;
    const auto check = [&](int i) { return ++looks, i >= run.first && i <= run.last; };
    EXPECT_EQ(ScrollerUtils::GetClusterRange(list, check, -1), run);
    looks = 0;
    EXPECT_EQ(ScrollerUtils::GetClusterRange(list, check, run.first), run);
    // Two searches by halving take about 14 looks each among 10,000, so 30 allows them but no walk
    // through the list. The limit holds only when the search starts inside the run.
    EXPECT_LE(looks, 30);
  }
  EXPECT_FALSE(ScrollerUtils::GetClusterRange(list, [](int) { return false; }, 3));
  // An empty list gives no range even though the condition is true for everything and the start
  // index is 0, where there is no entry.
  EXPECT_FALSE(ScrollerUtils::GetClusterRange(std::vector<int>(), [](int) { return true; }, 0));
}

}  // namespace
}  // namespace vantor

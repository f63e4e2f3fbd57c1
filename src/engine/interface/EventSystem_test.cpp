/*
 * Drives a small screen with presses, moves, releases and the wheel, and checks which components
 * hear of them and in what order. Listeners write lines such as "knob down" to one shared list,
 * and Taken hands that list over and empties it, so each expectation covers just what happened
 * since the one before. The first tests follow presses, drags and devices, the next ones ask what
 * lies topmost under a point, and the last ones let ScreenReader find elements and texts by what
 * is visible.
 */
#include "engine/interface/EventSystem.h"

#include <gtest/gtest.h>

#include "engine/input/ScreenReader.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/interface/Testing.h"
#include "engine/types/Describe.h"

namespace engine {

using Calls = std::vector<std::string>;

// Writes down what it hears. A class for each set of kinds.
class Listener : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Listener>().Base<Component>(); }
  // The list belongs to the App and not to a listener, so knobs, boards and the lambdas of tests
  // write to the same one, and the order between them is kept.
  static Calls& All() {
    struct Holder {
      Calls calls;
    };
    return App::Current().Static<Holder>().calls;
  }
  void Say(const char* what) { All().push_back(Name() + " " + what); }
};

// Handles neither drags nor the wheel, so those pass it by and go up to the board that holds it.
class Knob : public Listener, public IPointerDownHandler, public IPointerUpHandler, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Knob>().Base<Listener>(); }
  void OnPointerDown(PointerEvent&) override { Say("down"); }
  void OnPointerUp(PointerEvent&) override { Say("up"); }
  void OnPointerClick(PointerEvent&) override { Say("click"); }
};

// Handles no down, up or click, so a tap on the bare board leaves the list empty.
class Board : public Listener,
              public IBeginDragHandler,
              public IDragHandler,
              public IEndDragHandler,
              public IScrollHandler {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Board>().Base<Listener>(); }
  void OnBeginDrag(PointerEvent&) override { Say("begin"); }
  // The deltas are summed up so that a test can check the whole way and not just the number of
  // calls.
  void OnDrag(PointerEvent& event) override { Say("drag"), moved += event.delta; }
  void OnEndDrag(PointerEvent&) override { Say("end"); }
  void OnScroll(PointerEvent&) override { Say("scroll"); }
  Vector2 moved;
};

namespace {

// The knob covers 100 to 200 on both axes, so the first is its middle; the second is still on the
// board, which ends at 400.
constexpr Vector2 kOnKnob{150, 150}, kBeside{350, 150};

// A knob on a board, both with images.
class EventSystemTest : public testing::Test {
 protected:
  EventSystemTest() {
    board = &screen.Add<Board>("board", {0, 0, 400, 400});
    // The listeners are no graphics themselves. A pointer meets the image on the same object, and
    // the event then looks for its handler from there.
    board->Owner().Add<Image>();
    // The knob must be a child of the board: this is how events that it doesn't handle get to the
    // board.
    knob = &screen.Add<Knob>("knob", {100, 100, 100, 100}, &board->Transform());
    knob->Owner().Add<Image>();
  }
  Calls Taken() { return std::exchange(Listener::All(), {}); }

  TestScreen screen;
  Board* board;
  Knob* knob;
};

TEST_F(EventSystemTest, EachKindGoesToTheNearestThatHandlesIt) {
  screen.Tap(kOnKnob);
  EXPECT_EQ(Taken(), (Calls{"knob down", "knob up", "knob click"}));
  screen.Tap(kBeside);
  EXPECT_EQ(Taken(), Calls{});

  // Let go elsewhere, it's no click.
  screen.Press({195, 150});
  // The knob ends at 200, so the pointer has left it by 5 units. It still gets the up, since it
  // had the down, but no click.
  screen.Release({205, 150});
  EXPECT_EQ(Taken(), (Calls{"knob down", "knob up"}));

  Input::Current().MovePointer(Pointer::kMouse, kOnKnob);
  // The wheel needs no press, just a pointer that rests over something. The knob doesn't scroll,
  // so its parent hears of it.
  Input::Current().TurnWheel({0, 1});
  screen.Frames();
  EXPECT_EQ(Taken(), (Calls{"board scroll"}));
}

TEST_F(EventSystemTest, ADragTakesThePressFromTheKnob) {
  const float threshold = EventSystem::Current().DragThreshold();
  screen.Press(kOnKnob);
  // One pixel short of the threshold, the press still belongs to the knob.
  screen.Move(kOnKnob + Vector2{threshold - 1, 0});
  EXPECT_EQ(Taken(), (Calls{"knob down"}));
  // Now the drag begins: the knob gets its up early and no click later, and the board takes over.
  screen.Move(kOnKnob + Vector2{threshold + 1, 0});
  // Frames in which the pointer rests send no further drag; the list below has one for each of the
  // two moves past the threshold.
  screen.Frames(3);
  screen.Move(kOnKnob);
  screen.Release(kOnKnob);
  EXPECT_EQ(Taken(), (Calls{"knob up", "board begin", "board drag", "board drag", "board end"}));
  // The first delta counts from the last position, not from where the press began. With a
  // threshold of 10 the pointer goes from 9 to 11 and back to 0, so the sum is 2 - 11 = -9.
  EXPECT_EQ(board->moved, (Vector2{-threshold + 1, 0}));
}

TEST_F(EventSystemTest, FingersDontDisturbEachOther) {
  Knob& second = screen.Add<Knob>("second", {600, 0, 100, 100});
  second.Owner().Add<Image>();
  // The last argument tells the fingers apart. Their presses overlap, and each release must click
  // the knob on which its own finger went down.
  screen.Press(kOnKnob, 0);
  screen.Press({650, 50}, 1);
  screen.Release(kOnKnob, 0);
  screen.Release({650, 50}, 1);
  EXPECT_EQ(Taken(), (Calls{"knob down", "second down", "knob up", "knob click", "second up", "second click"}));
}

TEST_F(EventSystemTest, SwitchedOffDevicesEndThePress) {
  InputDevice& device = Input::Current().Device(InputDeviceKind::Pointer);
  screen.Press(kOnKnob);
  // The press can't be finished by a release any more, so the next frame ends it: the knob gets
  // its up, so that it doesn't stay pressed, but no click.
  device.SetEnabled(false);
  screen.Frames();
  EXPECT_EQ(Taken(), (Calls{"knob down", "knob up"}));
  // While the device is off, a whole tap goes unheard.
  screen.Tap(kOnKnob);
  EXPECT_EQ(Taken(), Calls{});
  device.SetEnabled(true);
  screen.Tap(kOnKnob);
  // Down, up and click: the press that was broken off leaves nothing behind that disturbs the next
  // one.
  EXPECT_EQ(Taken().size(), 3u);
}

TEST_F(EventSystemTest, TheTopmostElementThatTakesPointersIsMet) {
  // Whether a tap at the knob's middle gets to it. The cover has no handlers, so when it is met
  // instead nothing is written. Taken also empties the list for the next call.
  const auto hit = [&] {
    screen.Tap(kOnKnob);
    return !Taken().empty();
  };
  // Added after the board, it lies in front of it and the knob.
  Image& cover = screen.Add<Image>("cover", {0, 0, 400, 400});
  EXPECT_FALSE(hit());
  cover.SetTakesPointers(false);
  EXPECT_TRUE(hit());
  cover.SetTakesPointers(true);
  auto& group = cover.Owner().Add<CanvasGroup>();
  // The image itself takes pointers again, so here it is the group alone that lets them through.
  group.SetBlocksPointers(false);
  EXPECT_TRUE(hit());
  group.SetBlocksPointers(true);
  // First among its siblings means drawn first, thus behind the board; last means in front again.
  cover.Transform().MoveFirst();
  EXPECT_TRUE(hit());
  cover.Transform().MoveLast();
  EXPECT_FALSE(hit());

  // An order of its own brings the knob in front of all canvases.
  auto& raised = knob->Owner().Add<Canvas>();
  raised.SetSortingOrder(5000);
  raised.SetOverridesSorting(true);
  EXPECT_TRUE(hit());
  // Without its own canvas the knob falls back to its place in the tree, behind the cover.
  DestroyNow(Ref<Component>(&raised));
  EXPECT_FALSE(hit());
  // The cover stays off from here on, so that the mask alone decides what follows.
  cover.SetEnabled(false);
  EXPECT_TRUE(hit());

  // The frame ends at 120, so the knob's middle at 150 is cut away, while (110, 110) lies in both
  // the frame and the knob, which begins at 100.
  auto& frame = screen.Add<RectMask>("frame", {0, 0, 120, 120});
  board->Transform().SetParent(&frame.Transform());
  EXPECT_FALSE(hit());
  screen.Tap({110, 110});
  EXPECT_EQ(Taken().size(), 3u);
}

TEST_F(EventSystemTest, ElementsAreMetWhereTheyAreSeen) {
  Transform& turned = knob->Transform();
  // With the pivot in the middle, turning and scaling leave the middle at (150, 150), where the
  // first point is tested.
  knob->RectTransform()->SetPivot({0.5f, 0.5f});
  knob->RectTransform()->SetAnchoredPosition({150, 150});
  // The knob reaches 50 units from its middle. Turned by 60 degrees about y it reaches 50 * cos 60
  // = 25, so 20 is met and 40 isn't. In the third case the halved width is turned upright, and the
  // full height of 100 now lies across, so 40 is met. Scaled to nothing, it isn't met even at its
  // middle.
  const struct {
    Vector3 scale, angles;
    bool isMet[3];  // at its middle, and 20 and 40 units to the right
  } cases[] = {{kOne, {}, {true, true, true}},
               {kOne, {0, 60, 0}, {true, true, false}},  // it looks half as wide
               {{0.5f, 1, 1}, {0, 0, 90}, {true, true, true}},
               {{0, 0, 1}, {}, {false, false, false}}};
  for (const auto& c : cases) {
    turned.SetLocalScale(c.scale);
    turned.SetLocalEulerAngles(c.angles);
    for (int i = 0; i < 3; ++i) {
      const Vector2 point{150 + 20 * static_cast<float>(i), 150};
      // The board lies under all three points, so there is a first hit even where the knob is
      // missed.
      const bool isMet = EventSystem::Current().FindAt(point)[0].object == &knob->Owner();
      EXPECT_EQ(isMet, c.isMet[i]) << &c - cases << " " << i;
      // The test of a single rectangle must agree with the search through the whole screen; there
      // is no camera, as for an overlay.
      EXPECT_EQ(ContainsScreenPoint(*knob->RectTransform(), point, nullptr), c.isMet[i]);
    }
  }
}

TEST_F(EventSystemTest, HandlersCanBeAddedAndEventsHandedOn) {
  Image& veil = screen.Add<Image>("veil", {0, 0, 400, 400});
  auto& trigger = veil.Owner().Add<PointerTrigger>();
  trigger.On(PointerEventKind::Click).Add([&](PointerEvent& event) {
    Listener::All().push_back("veil click");
    // Sends the event straight to the knob, though the pointer is beside it and the veil is in
    // front.
    SendPointerEvent(knob->Owner(), PointerEventKind::Click, event);
    // The board has no handler for clicks, and the result says so.
    EXPECT_FALSE(SendPointerEvent(board->Owner(), PointerEventKind::Click, event));
  });
  screen.Tap(kBeside);
  EXPECT_EQ(Taken(), (Calls{"veil click", "knob click"}));

  // What is destroyed by its own event hears no more.
  trigger.On(PointerEventKind::Down).Add([&](PointerEvent&) { DestroyNow(Ref<SceneObject>(&veil.Owner())); });
  screen.Tap(kBeside);
  EXPECT_EQ(Taken(), Calls{});
  EXPECT_TRUE(screen.log.empty());
}

TEST_F(EventSystemTest, ReplaysFindElementsAndTexts) {
  const ScreenReader& reader = ScreenReader::Current();
  EXPECT_EQ(reader.findElement("knob"), kOnKnob);
  Label& label = screen.Add<Label>("label", {0, 0, 200, 100});
  label.SetText("Row <b>7</b>");
  // Texts are compared as they are seen, without tags: the match runs across the one before the 7.
  EXPECT_TRUE(reader.showsText("ow 7"));
  EXPECT_FALSE(reader.showsText("Row 8"));
  TextStyle untagged;
  untagged.richText = false;
  label.SetStyle(untagged);
  // With rich text off, the tags are letters like others and are seen.
  EXPECT_TRUE(reader.showsText("Row <b>"));
  label.Owner().Add<CanvasGroup>().SetAlpha(0);
  EXPECT_FALSE(reader.showsText("Row"));
  screen.Add<Image>("cover", {0, 0, 400, 400});
  // An element that exists but is covered is not found, just like a name that nobody has.
  EXPECT_FALSE(reader.findElement("knob"));
  EXPECT_FALSE(reader.findElement("nobody"));
}

TEST_F(EventSystemTest, ReplaysTellElementsOfOneNameApart) {
  const ScreenReader& reader = ScreenReader::Current();
  RectTransform& list = screen.AddRect("List", {0, 500, 400, 300});
  for (int i = 0; i < 3; ++i) {
    // Rows lie at 700, 600 and 500 on the screen, from the first to the last, so their middles are
    // at 750, 650 and 550.
    auto& row = screen.Add<Image>("Row", {0, 200 - 100.0f * static_cast<float>(i), 400, 100}, &list);
    screen.Add<Image>("Buy", {300, 0, 100, 100}, &row.Transform());
    auto& text = screen.Add<Label>("Text", {0, 0, 200, 100}, &row.Transform());
    text.SetText("Wagon " + std::to_string(i));
    text.SetTakesPointers(false);
  }
  EXPECT_EQ(reader.findElement("Row"), (Vector2{200, 750}));
  // Numbers count from 1, and a name without one means the first.
  EXPECT_EQ(reader.findElement("Row[3]"), (Vector2{200, 550}));
  // A path narrows the search to what lies below the second row: the button spans 300 to 400
  // across and 600 to 700 upwards.
  EXPECT_EQ(reader.findElement("List/Row[2]/Buy"), (Vector2{350, 650}));
  EXPECT_FALSE(reader.findElement("Row[4]/Buy"));
  EXPECT_FALSE(reader.findElement("Shop/Row"));
  // What has no such name is looked up by its text, even if that text takes no pointers. The
  // beginning that all three share finds nothing.
  const auto text = reader.findElement("Wagon 1");
  ASSERT_TRUE(text);
  EXPECT_TRUE((Rect{0, 600, 200, 100}.Contains(*text)));
  EXPECT_FALSE(reader.findElement("Wagon"));
}

TEST_F(EventSystemTest, TextsAreReadableUnlessSomethingCoversThem) {
  const ScreenReader& reader = ScreenReader::Current();
  const auto reads = [&] { return reader.showsText("Score"); };
  auto& panel = screen.Add<Image>("panel", {0, 500, 400, 100});
  screen.Add<Label>("label", {0, 500, 400, 100}, &panel.Transform()).SetText("Score");
  EXPECT_TRUE(reads());
  auto& cover = screen.Add<Image>("cover", {0, 0, 1080, 1920});
  EXPECT_FALSE(reads());
  // A cover that is mostly see-through leaves the text readable; an opaque one in front doesn't.
  cover.SetAlpha(0.3f);
  EXPECT_TRUE(reads());
  cover.SetAlpha(1);
  cover.Transform().MoveFirst();
  EXPECT_TRUE(reads());
  // A canvas of its own, outside the tree of the screen, covers the text by its higher sorting
  // order.
  const Ref<SceneObject> popup = SceneObject::CreateRect("popup");
  popup->Add<Canvas>().SetSortingOrder(1);
  screen.Add<Image>("cover", {0, 0, 1080, 1920}, &popup->Transform());
  EXPECT_FALSE(reads());
}

}  // namespace
}  // namespace engine

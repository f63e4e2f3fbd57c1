// The small parts that screens are put together with, as authored in one template.
#include "ui/components/LayoutReference.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/content/Content.h"
#include "engine/interface/Slider.h"
#include "engine/interface/Testing.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

// Writes down which of its two operations ran and in what order, so that a test compares a single
// string. It is registered under a type name because the template's events call the operations by
// name.
class Ear : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Ear>("Test.Ear").Base<Component>().Operation("In", &Ear::In).Operation("Out", &Ear::Out);
  }
  void In() { heard += "in "; }
  void Out() { heard += "out "; }
  std::string heard;
};

namespace {

// An id after "#" points at another part of the same template, and "#" alone at the root, which
// carries the Ear. Driven starts inactive and with other anchors than Driver, so a test can tell
// what was copied.
constexpr const char* kParts = R"({
  "name": "Parts", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}, "components": [{"type": "Test.Ear"}],
  "children": [
    {"name": "Wanting", "id": "wanting", "rect": {}, "components": [
      {"type": "engine.LayoutElement", "width": {"minimum": 30, "preferred": 70}, "priority": 4}]},
    {"name": "Reference", "rect": {}, "components": [
      {"type": "Game.Core.Components.LayoutReference", "_source": "#wanting"}]},
    {"name": "Driver", "rect": {"anchoredPosition": [40, 50], "sizeDelta": [60, 70]}, "components": [
      {"type": "Game.Core.Components.RectTransformDriver", "_target": "#driven"}]},
    {"name": "Driven", "id": "driven", "active": false, "rect": {"anchorMin": [0, 0]}},
    {"name": "Slider", "rect": {}, "components": [
      {"type": "engine.Slider", "maxValue": 100},
      {"type": "Game.Core.Components.SliderSnapping", "_snapToMaxFraction": 0.9}]},
    {"name": "Turned", "rect": {}, "components": [
      {"type": "Game.Core.Components.ConstantRotation", "_constantZ": true, "_zConstant": 15}]},
    {"name": "Body", "id": "body", "rect": {"anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "sizeDelta": [200, 200]},
     "components": [{"type": "engine.Image"}, {
       "type": "Game.Core.Components.PointerUpEventListener", "_body": "#body", "_onPointerUp": {"target": "#", "operation": "In"},
       "_onPointerUpOutside": {"target": "#", "operation": "Out"}}]},
    {"name": "Top", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}, "components": [
      {"type": "Game.Core.Components.AdvancedSafeAreaContainer", "_bottom": false}]}]})";

struct SmallParts : testing::Test {
  SmallParts() {
    // The Ear has to be registered before the template that names it is loaded.
    TypeRegistry::Current().Add<Ear>();
    const TestFolder folder;
    // The stream is a temporary that closes at the end of this statement, so the template is
    // written whole before the folder is mounted.
    std::ofstream(folder / "Parts.template.json") << kParts;
    Content::Current().Mount(folder);
    parts = Content::Current().Load<Template>("Parts")->Instantiate(&test.canvas->Transform());
    test.Frames();
  }
  Ref<RectTransform> Part(std::string_view name) const {
    return parts->Transform().Find(name)->Owner().RectTransform();
  }

  TestScreen test;
  Ref<SceneObject> parts;
};

TEST_F(SmallParts, AReferenceWantsTheRoomOfItsSource) {
  const auto reference = Part("Reference")->Get<LayoutReference>();
  // The template gives the source a minimum of 30 and a preferred width of 70, and the third
  // number stays 0.
  EXPECT_EQ(reference->GetLayoutSize(Axis::Horizontal), (LayoutSize{30, 70, 0}));
  EXPECT_EQ(reference->LayoutPriority(), 4);
  EXPECT_FALSE(reference->IgnoresLayout());
  // With its source gone the reference has nothing to ask for, and it must drop out of the layout
  // instead of reading a dead element.
  DestroyNow(&Part("Wanting")->Owner());
  EXPECT_TRUE(reference->IgnoresLayout());
}

TEST_F(SmallParts, ADriverLendsItsPlaceWhileItIsOn) {
  const auto driver = Part("Driver"), driven = Part("Driven");
  // Moved only after the fixture's frames, so the new place can arrive only if the driver copies
  // on each frame and not just when it is enabled.
  driver->SetAnchoredPosition({10, 20});
  test.Frames();
  EXPECT_TRUE(driven->Owner().IsActive());
  EXPECT_EQ(driven->AnchorMin(), driver->AnchorMin());
  EXPECT_EQ(driven->AnchoredPosition(), (Vector2{10, 20}));
  EXPECT_EQ(driven->Size(), (Vector2{60, 70}));
  // No frame runs before the next check: disabling the driver has to hide the driven element at
  // once.
  driver->Owner().SetActive(false);
  EXPECT_FALSE(driven->Owner().IsActive());
}

TEST_F(SmallParts, SlidersSnapAndAnglesStay) {
  const auto slider = Part("Slider")->Get<Slider>();
  // 92 of 100 is a fraction of 0.92, past the authored 0.9, so the slider goes to 100. The lower
  // fraction keeps its default of 0, so 3 stays 3.
  slider->SetValue(92);
  EXPECT_EQ(slider->Value(), 100);
  slider->SetValue(3);
  EXPECT_EQ(slider->Value(), 3);

  // Turning the root by 60 degrees would carry its children along, but the part with a constant
  // angle still has to read 15.
  parts->Transform().SetEulerAngles({0, 0, 60});
  test.Frames();
  EXPECT_NEAR(Part("Turned")->EulerAngles().z, 15, 0.01f);
}

// Body covers 200 by 200 from the lower left corner, so the release at 60, 60 is over it and the
// one at 700, 700 is not. Both presses begin inside: only the place of the release counts.
TEST_F(SmallParts, TellWhereThePointerIsLetGo) {
  const auto ear = parts->Get<Ear>();
  test.Press({50, 50});
  test.Release({60, 60});
  test.Press({50, 50});
  test.Release({700, 700});
  test.Frames(3);
  EXPECT_EQ(ear->heard, "in out ");
}

TEST_F(SmallParts, KeepFreeOfSomeSidesOnly) {
  // The free part reaches from 100 to 1800 on a screen 1920 high. Top has its lower side switched
  // off and stays at 0 there, while its upper anchor goes to 1800 / 1920 = 0.9375.
  Device::Current().screen.safeArea = {0, 100, 1080, 1700};
  test.Frames(2);
  const auto top = Part("Top");
  EXPECT_EQ(top->AnchorMin().y, 0);
  EXPECT_FLOAT_EQ(top->AnchorMax().y, 1800.0f / 1920);
}

}  // namespace
}  // namespace vantor

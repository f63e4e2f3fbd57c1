
/*
 * Checks the way from a menu written as JSON to one that can be used: the template is validated,
 * loaded and instantiated, its layout runs, and a tap on its button hides the popup through an
 * operation that only the data names.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/content/Content.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/Testing.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

// How menus are authored.
constexpr const char* kMenu = R"({
  "name": "Menu", "rect": {},
  "components": [{"type": "engine.Canvas", "referenceSize": [1080, 1920]}],
  "children": [
    {
      "name": "Column", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [-100, -100]},
      "components": [{"type": "engine.VerticalLayout", "spacing": 20, "padding": {"top": 10}, "controlWidth": true,
                      "alignment": "UpperCenter"}],
      "children": [
        {
          "name": "Close", "rect": {"sizeDelta": [300, 100]},
          "components": [
            {"type": "engine.RoundedImage", "color": "#3ECF7A", "radius": 20},
            {"type": "engine.GradientEffect", "kind": "ComplexLinear", "gradient": ["#FFFFFF", "#CCCCCC"]},
            {"type": "engine.LayoutElement", "width": {"preferred": 300}},
            {"type": "engine.Button", "look": {"pressedColor": "#AAAAAA"},
             "onClick": {"target": "#popup", "operation": "SetActive", "argument": false}}],
          "children": [{"name": "Text", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
                        "components": [{"type": "engine.Label", "text": "Close", "takesPointers": false,
                                        "style": {"size": 40, "horizontal": "Center", "vertical": "Middle"}}]}]
        },
        {
          "name": "Popup", "id": "popup", "rect": {"sizeDelta": [300, 300]},
          "components": [{"type": "engine.Image"}, {"type": "engine.CanvasGroup", "alpha": 0.5},
                         {"type": "engine.LayoutElement", "width": {"preferred": 200}}]
        }]
    }]
})";

TEST(InterfaceTypes, MenusComeFromContent) {
  TestScreen screen;
  const TestFolder folder;
  // The stream is a temporary that closes at the end of this statement, so the file is complete
  // before the folder is mounted.
  std::ofstream(folder / "Menu.template.json") << kMenu;
  Content& content = Content::Current();
  content.Mount(folder);
  // Each problem is reported as a failure of its own, and the test goes on.
  for (const ContentProblem& problem : content.Validate()) ADD_FAILURE() << problem.Text();

  const Ref<SceneObject> menu = content.Load<Template>("Menu")->Instantiate();
  // Sizes and places are those of the layout only after a frame has run.
  screen.Frames();
  const Ref<SceneObject> popup(&menu->Transform().Find("Column/Popup")->Owner());
  const Ref<SceneObject> button(&menu->Transform().Find("Column/Close")->Owner());
  // The column controls widths but not heights: the preferred 200 replaces the authored 300
  // across, while the height stays 300.
  EXPECT_EQ(popup->RectTransform()->Size(), (Vector2{200, 300}));
  // The canvas has as many units as the screen has pixels, so a place in it serves as a point to
  // touch.
  screen.Tap(button->Transform().Position().XY());
  EXPECT_FALSE(popup->IsActive());
  EXPECT_TRUE(screen.log.empty());
}

}  // namespace
}  // namespace engine

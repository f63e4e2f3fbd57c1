// Movements as people write them: files of content/ that refer to each other.
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

// Takes the whole way from files to a moving object: the template names the graph, the graph names
// the clip, and the clip reaches the child Title by its path.
TEST(AuthoredMotionTest, FilesAreReadAndPlayed) {
  const TestFolder folder;
  const auto put = [&](const char* name, const char* text) { std::ofstream(folder / name) << text; };
  put("Open.clip.json", R"({"tracks": [
      {"property": "scale", "curve": [[0, 0.5], [0.2, 1.1], [0.3, 1]]},
      {"path": "Title", "property": "position.x", "curve": [[0, 0], [0.3, 30]]}]})");
  put("PopupStates.animator.json", R"({
      "parameters": [{"name": "open"}, {"name": "speed", "kind": "Float", "value": 1}],
      "layers": [{"states": [
        {"name": "Closed", "transitions": [{"to": "Open", "when": ["open", "speed > 0.5"], "duration": 0.1}]},
        {"name": "Open", "clip": "Open", "transitions": [{"to": "Closed", "exitTime": 1}]}]}]})");
  put("Popup.template.json", R"({"name": "Popup", "rect": {}, "children": [{"name": "Title", "id": "title"}],
      "components": [{"type": "engine.Animator", "graph": "PopupStates"},
                     {"type": "engine.FeedbackPlayer", "feedbacks": [
                       {"type": "engine.ShakeFeedback", "target": "#title", "property": "rotation"}]}]})");
  // Wrong on purpose. Validate must report exactly this mistake, which also shows that the other
  // files have none.
  put("Broken.animator.json", R"({"layers": [{"states": [{"name": "A", "transitions": [{"to": "B"}]}]}]})");

  TestApp test{0.1};
  Content& content = Content::Current();
  content.Mount(folder);
  std::vector<std::string> problems;
  for (const ContentProblem& problem : content.Validate()) problems.push_back(problem.Text());
  EXPECT_EQ(problems, std::vector<std::string>{"Broken.animator.json: There is no state B."});

  const Ref<SceneObject> popup = content.Load<Template>("Popup")->Instantiate();
  popup->Get<Animator>()->SetTrigger("open");
  popup->Get<FeedbackPlayer>()->Play();
  // The first frame takes the transition, as speed starts at 1 and so passes 0.5. The next three
  // bring the clip to 0.3 s, its end, where exit time 1 leads back to Closed.
  test.Frames(4);
  EXPECT_TRUE(popup->Get<Animator>()->State().IsName("Closed"));
  // Closed has no clip, so the last keys of Open remain: Title at 30 and the scale at 1. The shake
  // works on the rotation and doesn't disturb either.
  EXPECT_EQ(popup->Transform().Find("Title")->LocalPosition().x, 30);
  EXPECT_EQ(popup->Transform().LocalScale(), kOne);
  EXPECT_TRUE(test.log.empty());
}

}  // namespace
}  // namespace engine

/*
 * Runs one chain of loads and unloads through the service, in a world with the scenes a and b
 * beside one called base. Each callback adds its word and the name of the active scene to one
 * string, so that the string shows both that a callback came and in which order.
 */
#include "framework/scenes/SceneManagementService.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

class EmptyScenes : public engine::SceneSource {
 public:
  std::vector<std::string> Names() override { return {"a", "b"}; }
  engine::Task<std::vector<engine::Ref<engine::SceneObject>>> Load(std::string name) override { co_return {}; }
};

TEST(SceneManagementServiceTest, CallbacksComeAlsoAfterARefusal) {
  engine::TestApp test;
  engine::SceneWorld& world = engine::SceneWorld::Current();
  world.SetSource(engine::New<EmptyScenes>());
  world.SetActive(world.Make("base"));
  const auto service = engine::New<SceneManagementService>();
  std::string heard;
  const auto note = [&](std::string word) { return [&, word] { heard += word + ":" + world.Active()->Name() + " "; }; };
  service->SetPersistentScene("base");
  service->TransitionToScene("a", note("to a"));  // the persistent scene stays
  EXPECT_TRUE(test.Logged("Tried to unload the persistent scene base."));
  // Made while a is still loading, so it has to go along to a.
  const auto late = engine::SceneObject::Create("late");
  test.Frames(3);
  EXPECT_EQ(late->Scene()->Name(), "a");
  service->LoadScene("a", true, true, note("again"));
  EXPECT_TRUE(test.Logged("Tried to load an already loaded scene a"));
  service->UnloadScene("b", note("no b"));
  EXPECT_TRUE(test.Logged("Tried to unload a scene not loaded b"));
  service->TransitionToScene("b", note("to b"));
  test.Frames(5);
  // The two refusals in the middle call back while a is still active.
  EXPECT_EQ(heard, "to a:a again:a no b:a to b:b ");
  EXPECT_FALSE(world.Find("a"));
  service->LoadScene("a", false, true, note("only a"));
  test.Frames(3);
  EXPECT_EQ(world.Scenes().size(), 1u);  // the persistent one goes too
  service->LoadScene("b", true, true, note("never"));
  // Comes before the frames in which the load would end, so its callback must not be heard.
  service->Dispose();
  test.Frames(3);
  EXPECT_TRUE(heard.ends_with("only a:a ")) << heard;
}

}  // namespace
}  // namespace vantor

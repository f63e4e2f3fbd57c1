/*
 * Checks that the component loads the second scene by itself, or only after a key press when it
 * has to wait. Both cases go through one loop, each with its own TestApp and a source of two empty
 * scenes.
 */
#include "app/road/BootstrapSceneLogic.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

using namespace engine;

class EmptyScenes : public SceneSource {
 public:
  // Persistent stands at index 1, the one that LoadPersistentScene asks for.
  std::vector<std::string> Names() override { return {"Bootstrap", "Persistent"}; }
  Task<std::vector<Ref<SceneObject>>> Load(std::string) override { co_return {}; }
};

TEST(BootstrapSceneLogicTest, GoesOnAtOnceUnlessADebuggerHasToBeAttached) {
  for (const bool waits : {false, true}) {
    TestApp test;
    SceneWorld& world = SceneWorld::Current();
    world.SetSource(New<EmptyScenes>());
    Time().timeScale = 0.5f;
    // Asleep while the field is filled in, since OnStart reads waitForDebugger.
    const Ref<SceneObject> original = SceneObject::CreateAsleep("Bootstrap");
    RecordFromJson(TypeInfoOf<BootstrapSceneLogic>(), &original->Add<BootstrapSceneLogic>(),
                   waits ? R"({"waitForDebugger": true})" : "{}");
    SceneObject::Instantiate(*original);
    test.Frames(5);
    EXPECT_EQ(Time().timeScale, 1);
    EXPECT_EQ(world.Active()->Name() == "Persistent", !waits);
    if (!waits) continue;
    Input::Current().PressKey(Key::A);
    test.Frames(5);
    EXPECT_EQ(world.Active()->Name(), "Persistent");
  }
}

}  // namespace
}  // namespace vantor

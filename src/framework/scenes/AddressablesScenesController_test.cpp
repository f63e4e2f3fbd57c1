/*
 * Runs the controller, and then the service with callbacks, on scene files written to a temporary
 * folder. After each step the loaded scenes are compared as one string, which shows their order
 * and the active one together. Both tests make a scene persistent and check that it outlasts the
 * switches around it.
 */
#include "framework/scenes/AddressablesScenesController.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/scenes/SceneManagementService.h"

namespace vantor {
namespace {

// Scenes that the project doesn't list, as those of bundles.
struct ScenesByAddressTest : testing::Test {
  ScenesByAddressTest() {
    for (const char* name : {"Base", "maps/Winter", "Summer"}) {
      // For Summer this writes an object list with the single name "Root of Summer", by which a
      // test can tell which file was loaded.
      engine::WriteFile(folder / (std::string(name) + ".scene.json"),
                        R"({"objects": [{"name": "Root of )" + std::string(name) + "\"}]}");
    }
    // Snow differs from its file name, so the tests can see that a scene is named after its
    // address.
    engine::WriteFile(folder / "project.json", R"({"addresses": {"Snow": "maps/Winter"}})");
    engine::Content::Current().Mount(folder);
    world.SetActive(world.Make("Start"));
  }
  // In loading order, the active one in brackets.
  std::string Scenes() const {
    std::string names;
    for (const auto& scene : world.Scenes()) {
      names += scene == world.Active() ? "[" + scene->Name() + "] " : scene->Name() + " ";
    }
    return names;
  }

  // Declared before the application, so the mounted folder is destroyed after it.
  const engine::TestFolder folder;
  engine::TestApp test;
  engine::SceneWorld& world = engine::SceneWorld::Current();
};

TEST_F(ScenesByAddressTest, TheControllerSwitchesAroundThePersistentOne) {
  const auto scenes = engine::New<AddressablesScenesController>();
  // Start was made by the world and not loaded by this controller, so it is refused.
  scenes->SetPersistentScene("Start");
  EXPECT_TRUE(test.Logged("Scene Start can not be set as persistent, it has not been loaded"));

  test.Await(scenes->LoadScene("Snow", false, true));
  EXPECT_EQ(Scenes(), "[Snow] ");
  // The scene is called Snow, while its content comes from maps/Winter.
  EXPECT_TRUE(world.FindByName("Root of maps/Winter"));
  test.Await(scenes->LoadScene("Base", false, true));
  test.Await(scenes->LoadScene("Snow", true, false));  // the switch had ended it
  EXPECT_EQ(Scenes(), "[Base] Snow ");

  scenes->SetPersistentScene("Base");
  auto load = scenes->LoadScene("Summer", false, true);
  test.Frames(2);
  // Created two frames into the load, the object has to be in the new scene at the end and not be
  // lost with the old one.
  const auto late = engine::SceneObject::Create("late");
  test.Await(load);
  // Not additive, the load ends Snow but spares the persistent Base.
  EXPECT_EQ(Scenes(), "Base [Summer] ");
  EXPECT_EQ(late->Scene()->Name(), "Summer");
  test.Await(scenes->TransitionToScene("Snow"));
  EXPECT_EQ(Scenes(), "Base [Snow] ");

  test.Await(scenes->UnloadScene("Base"));
  EXPECT_TRUE(test.Logged("Tried to unload the persistent scene Base."));
  EXPECT_THROW(scenes->LoadSceneAsync("Summer", true, true), engine::NotImplementedError);
  EXPECT_THROW(test.Await(scenes->LoadScene("Nowhere", true, true)), engine::ArgumentError);
  // Neither the refused unload nor the two failed loads changed anything.
  EXPECT_EQ(Scenes(), "Base [Snow] ");
}

TEST_F(ScenesByAddressTest, TheCallbacksKeepThePersistentOne) {
  const auto service = engine::New<AddressablesSceneManagementService>();
  std::string heard;
  const auto note = [&] { heard += Scenes() + "; "; };
  service->LoadScene("Base", false, false, note);
  test.Frames(5);
  service->SetPersistentScene("Base");
  service->TransitionToScene("Snow", note);  // the persistent one stays
  test.Frames(5);
  service->LoadScene("Summer", false, false, note);
  test.Frames(9);
  service->UnloadScene("Summer", note);
  test.Frames(5);
  // Each callback ran once, after its change was complete. Summer replaced Snow beside Base, and
  // Base became active again once Summer was gone.
  EXPECT_EQ(heard, "[Base] ; Base [Snow] ; Base [Summer] ; [Base] ; ");
}

}  // namespace
}  // namespace vantor

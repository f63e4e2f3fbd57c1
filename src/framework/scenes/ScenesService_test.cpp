/*
 * Plays the scenes service against content files in a test folder. The fixture writes a small
 * project, loads its persistent scene and initializes the services, much as a game would. The
 * tests then switch scenes and compare the order of the loaded scenes, the active one, and the
 * scene in which a root ended up. Await runs an operation to its end, while Frames goes on by
 * single frames, so that a test can act in the middle of a load.
 */
#include "framework/scenes/ScenesService.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "core/async/MainThreadExecutor.h"
#include "core/log/Testing.h"
#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/system/Testing.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {
namespace {

using engine::SceneObject;

// A game whose persistent scene starts the services.
class ScenesServiceTest : public testing::Test {
 protected:
  ScenesServiceTest() {
    // Names only the type, so the controller type keeps its default, REGULAR.
    Put("ZelkorServices/Core/ScenesService.asset.json", R"({"type": "Zelkor.Scenes.ScenesServiceSettings"})");
    Put("ZelkorServices/Core/ServicesManager.asset.json",
        R"({"type": "Zelkor.ServicesManagerNS.ServicesInitializerSettings",
            "registeredServices": ["Zelkor.MainThreadExecutor", "Zelkor.Scenes.ScenesService"]})");
    Put("1_Persistent.scene.json", R"({"objects": [
      {"name": "Services", "components": [{"type": "Zelkor.ServicesManagerNS.ServicesInitializer"}]},
      {"name": "Loading screen"}]})");
    for (const char* scene : {"Bootstrap", "Meta", "Gameplay"}) {
      Put(std::string(scene) + ".scene.json", std::string(R"({"objects": [{"name": "Root of )") + scene + "\"}]}");
    }
    // Bootstrap stands first, which makes it the scene that a restart begins with.
    Put("project.json", R"({"scenes": ["Bootstrap", "1_Persistent", "Meta", "Gameplay"]})");
    engine::Content::Current().Mount(folder);
    world.SetSource(engine::New<engine::ContentScenes>());
    StartGame();
  }
  void Put(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }

  // Also called after a restart, when the same service gets a new controller that holds nothing
  // yet.
  void StartGame() {
    test.Await(world.Load("1_Persistent")->Done());
    test.Await(ServicesInitializer::Instance()->InitializeServices());
    scenes = GetService<ScenesService>();
    // The world loaded this scene, not the service, so the controller doesn't hold it. It is
    // adopted because it is the active one.
    scenes->SetPersistentScene("1_Persistent");
  }
  // In loading order, the active one in brackets.
  std::string Scenes() const {
    std::string names;
    for (const auto& scene : world.Scenes()) {
      names += scene == world.Active() ? "[" + scene->Name() + "] " : scene->Name() + " ";
    }
    return names;
  }
  // The reference turns empty when its object is destroyed, which gives "gone".
  std::string SceneOf(const engine::Ref<SceneObject>& object) { return object ? object->Scene()->Name() : "gone"; }

  // Members are constructed in the order of their declaration, so the app is there before
  // SceneWorld::Current() is called.
  engine::TestApp test;
  const engine::TestFolder folder;
  engine::SceneWorld& world = engine::SceneWorld::Current();
  engine::Ref<ScenesService> scenes;
};

TEST_F(ScenesServiceTest, ScenesSwitchAroundThePersistentOne) {
  test.Await(scenes->LoadScene("Meta", true, true));
  EXPECT_EQ(Scenes(), "1_Persistent [Meta] ");
  // Created in Meta, the active scene, and so destroyed with it.
  const auto early = SceneObject::Create("early");

  auto load = scenes->LoadScene("Gameplay", false, true);
  test.Frames();  // Meta has gone, and Gameplay is on its way
  // With Meta gone the persistent scene is the active one and takes in the new root. The root
  // counts as late, since LateRoots was taken after the unload.
  const auto late = SceneObject::Create("late");
  EXPECT_EQ(SceneOf(late), "1_Persistent");
  test.Await(load);
  EXPECT_EQ(Scenes(), "1_Persistent [Gameplay] ");
  EXPECT_EQ(SceneOf(late), "Gameplay");
  EXPECT_EQ(SceneOf(early), "gone");

  test.Await(scenes->LoadSceneAsync("Meta", false, true)->Done());
  EXPECT_EQ(Scenes(), "1_Persistent [Meta] ");
  EXPECT_EQ(SceneOf(world.FindByName("Loading screen")), "1_Persistent");
  EXPECT_EQ(GetService<ScenesService>(), scenes);
  EXPECT_TRUE(GetService<MainThreadExecutor>());

  const auto kept = SceneObject::Create("kept");
  // Moves the root out of Meta, which would otherwise take it along like the early one.
  scenes->Persist(*kept);
  test.Await(scenes->TransitionToScene("Gameplay"));
  EXPECT_EQ(Scenes(), "1_Persistent [Gameplay] ");
  EXPECT_EQ(SceneOf(kept), "1_Persistent");
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ScenesServiceTest, ARootThatComesDuringALoadGoesAlongOnlyWithTheActiveScene) {
  // The round without activation comes first, so that 1_Persistent is still the active scene when
  // the second one starts.
  for (const bool setActive : {false, true}) {
    const auto loading = scenes->LoadSceneAsync(setActive ? "Meta" : "Gameplay", true, setActive);
    const auto late = SceneObject::Create("late");
    test.Await(loading->Done());
    EXPECT_EQ(SceneOf(late), setActive ? "Meta" : "1_Persistent");
  }
}

TEST_F(ScenesServiceTest, ARootThatComesDuringASwitchGoesAlong) {
  test.Await(scenes->LoadScene("Meta", true, true));
  // The first round goes from Meta to Gameplay, the second back from Gameplay to Meta, so each
  // finds an old scene to unload.
  for (const bool isTransition : {false, true}) {
    const auto loading =
        isTransition ? scenes->TransitionToSceneAsync("Meta") : scenes->LoadSceneAsync("Gameplay", false, true);
    // Holds the new scene back, which leaves a time when the old one has gone and the new one
    // isn't there.
    loading->SetActivationAllowed(false);
    test.Frames(2);  // the old scene has gone
    const auto late = SceneObject::Create("late");
    EXPECT_EQ(SceneOf(late), "1_Persistent");
    loading->SetActivationAllowed(true);
    test.Await(loading->Done());
    EXPECT_EQ(SceneOf(late), isTransition ? "Meta" : "Gameplay");
    EXPECT_EQ(SceneOf(world.FindByName("Loading screen")), "1_Persistent");
  }
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ScenesServiceTest, ASceneThatIsThereBecomesTheActiveOne) {
  test.Await(scenes->LoadScene("Meta", true, false));
  EXPECT_EQ(Scenes(), "[1_Persistent] Meta ");
  // Refused as already loaded, and the active scene stays as it was.
  test.Await(scenes->LoadScene("Meta", true, false));
  EXPECT_EQ(Scenes(), "[1_Persistent] Meta ");
  // Refused as well, but CanLoadScene makes the scene the active one on the way.
  test.Await(scenes->LoadScene("Meta", true, true));
  EXPECT_EQ(Scenes(), "1_Persistent [Meta] ");
}

TEST_F(ScenesServiceTest, WhatCannotBeIsToldAndLeft) {
  LogEverything();
  // Written in capitals, since the check for the persistent scene ignores letter case.
  test.Await(scenes->UnloadScene("1_PERSISTENT"));
  EXPECT_TRUE(test.Logged("Tried to unload the persistent scene 1_PERSISTENT. Set a different active scene before"));
  test.Await(scenes->TransitionToScene("Gameplay"));  // the same for the persistent scene, and goes on
  EXPECT_TRUE(test.Logged("Tried to unload the persistent scene 1_Persistent."));
  EXPECT_EQ(Scenes(), "1_Persistent [Gameplay] ");
  test.Await(scenes->UnloadSceneAsync("Gameplay"));
  // Meta was never loaded here, so the Task comes back empty.
  EXPECT_FALSE(scenes->UnloadSceneAsync("Meta"));
  EXPECT_TRUE(test.Logged("Tried to unload a scene that was not loaded Meta", engine::LogKind::Warning));
  const auto loading = scenes->LoadSceneAsync("Meta", true, true);
  // The first load is still under way, but its scene is held already, so the second call gets no
  // operation.
  EXPECT_FALSE(scenes->LoadSceneAsync("Meta", true, true));
  EXPECT_TRUE(test.Logged("Tried to load an already loaded scene Meta", engine::LogKind::Warning));
  test.Await(loading->Done());
  // Gameplay has been unloaded and Meta is the active scene, so there is nothing to adopt.
  // 1_Persistent stays the persistent one.
  scenes->SetPersistentScene("Gameplay");
  EXPECT_TRUE(test.Logged("Scene Gameplay can not be set as persistent, it has not been loaded"));
  EXPECT_EQ(Scenes(), "1_Persistent [Meta] ");

  // A load that fails can be tried again.
  for (int i = 0; i < 2; ++i) {
    // Finish takes the failed scene off the list. Otherwise the second round would be refused and
    // get no operation to wait for.
    EXPECT_THROW(test.Await(scenes->LoadSceneAsync("Nowhere", true, true)->Done()), engine::ArgumentError);
  }
}

TEST_F(ScenesServiceTest, ASwitchOvertakesTheOneBefore) {
  for (const bool isSlow : {false, true}) {
    // The switch to Gameplay drops Meta from the held scenes. In the second round Meta is held
    // back until Gameplay is there, so it arrives late and must neither stay nor become active.
    const auto before = scenes->LoadSceneAsync("Meta", false, true);
    before->SetActivationAllowed(!isSlow);
    test.Await(scenes->LoadSceneAsync("Gameplay", false, true)->Done());
    before->SetActivationAllowed(true);
    test.Frames(3);
    EXPECT_EQ(Scenes(), "1_Persistent [Gameplay] ");
    // Leaves only the persistent scene, so that both rounds start alike.
    test.Await(scenes->UnloadScene("Gameplay"));
  }
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ScenesServiceTest, WithoutAPersistentSceneALoadReplacesAll) {
  // Forgets the persistent scene but keeps the controller, so the loads below go to the engine as
  // ones that replace everything, 1_Persistent included.
  scenes->ResetService();
  test.Await(scenes->LoadScene("Meta", false, true));
  test.Await(scenes->LoadSceneAsync("Gameplay", false, true)->Done());
  test.Await(scenes->LoadSceneAsync("Meta", false, true)->Done());
  EXPECT_EQ(Scenes(), "[Meta] ");
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ScenesServiceTest, ARestartKeepsTheServicesAndStartsThemAnew) {
  test.Await(scenes->LoadScene("Meta", true, true));
  const auto initializer = ServicesInitializer::Instance();
  const auto executor = GetService<MainThreadExecutor>();
  ScenesCommands::RestartGame();
  test.Frames(3);
  EXPECT_EQ(Scenes(), "[Bootstrap] ");
  // ResetService has destroyed the object that carried the commands.
  EXPECT_FALSE(world.FindByName("ScenesCommands"));
  const auto before = scenes;
  StartGame();
  EXPECT_EQ(scenes, before);
  EXPECT_EQ(ServicesInitializer::Instance(), initializer);
  // The persistent scene's file brings an initializer each time it is loaded, yet only one may
  // remain.
  EXPECT_EQ(world.FindAll<ServicesInitializer>().size(), 1u);
  EXPECT_EQ(GetService<MainThreadExecutor>(), executor);
  // AsyncInit has created the object again, in the scene that was active then.
  EXPECT_EQ(SceneOf(world.FindByName("ScenesCommands")), "1_Persistent");
}

}  // namespace
}  // namespace vantor

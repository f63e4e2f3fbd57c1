/*
 * Writes small content folders to disk, mounts them, and compares what is loaded, logged and told
 * as a mistake. The fixture supplies two lamp classes and a set of files without mistakes; a test
 * adds or replaces files with Put and only then mounts the folder. The first tests are about
 * reading and validating, the later ones about AssetLoader's counting of users and about scenes.
 * Expected problem lists are compared whole, so their order is tested as well.
 */
#include "engine/content/Content.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/ContentChecks.h"
#include "engine/content/ContentScenes.h"
#include "engine/content/LayerMask.h"
#include "engine/content/Testing.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"

namespace engine {

class LampSettings : public DataAsset {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<LampSettings>("Test.LampSettings")
        .Base<DataAsset>()
        .Field("glow", &LampSettings::glow)
        .Field("lights", &LampSettings::lights)
        .Field("next", &LampSettings::next);
  }
  float glow = 1;
  // A mask that can't be read keeps this value, which LayersGoByNameOrNumber relies on.
  LayerMask lights{~0u};
  Ptr<LampSettings> next;
  // What is thrown here becomes a told problem, and the asset stays loaded all the same.
  void OnLoad() override {
    if (glow < 0) throw InvalidOperationError("A lamp can't glow less than not at all.");
  }
};

// Has a field for each way of pointing that the tests need: to a component, to an object, to an
// asset, and by AssetReference. Option applies to the field before it, so only partner is
// required.
class Lamp : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Lamp>("Test.Lamp")
        .Base<Component>()
        .Field("brightness", &Lamp::brightness)
        .Field("partner", &Lamp::partner)
        .Option("Required")
        .Field("holder", &Lamp::holder)
        .Field("settings", &Lamp::settings)
        .Field("later", &Lamp::later);
  }
  int brightness = 1;
  Ref<Lamp> partner;
  Ref<SceneObject> holder;
  Ptr<LampSettings> settings;
  AssetReference later;
};

namespace {

class ContentTest : public testing::Test {
 protected:
  // The members exist before this body runs, so the registry of the TestApp and the folder can be
  // used here.
  ContentTest() {
    TypeRegistry::Current().Add<Lamp, LampSettings>();
    // The asset names itself as next, so that loading and checking have to cope with a ring.
    Put("settings/Lamps.asset.json", R"({"type": "Test.LampSettings", "glow": 2, "next": "settings/Lamps"})");
    // In a tree "#small" is the object with that id, "#small/Hook" a child below it, and "#" the
    // root. The comment and the comma after the children are there on purpose, as authored files
    // may have them.
    Put("Lamp.template.json", R"({
      // Two lamps that know each other.
      "name": "Lamp", "id": "lamp",
      "components": [{"type": "Test.Lamp", "partner": "#small", "holder": "#small/Hook", "settings": "settings/Lamps"}],
      "children": [{"name": "Small", "id": "small", "transform": {"position": [1, 0, 0]},
                    "components": [{"type": "Test.Lamp", "partner": "#"}], "children": [{"name": "Hook"}]}],
    })");
    // Naming Test.Lamp again changes the lamp that came with the template and adds no second one.
    // "parts" does the same for an object further down.
    Put("Pair.template.json", R"({"name": "Pair", "children": [
      {"template": "Lamp", "name": "Left", "components": [{"type": "Test.Lamp", "brightness": 5}],
       "parts": {"Small": {"components": [{"type": "Test.Lamp", "brightness": 6, "later": "lamp"}]}}}]})");
    Put("scenes/First.scene.json", R"({"objects": [{"template": "Pair"}]})");
    Put("project.json", R"({"scenes": ["scenes/First"], "addresses": {"lamp": "Lamp"}})");
  }
  void Put(const std::string& name, const std::string& text) {
    // Names may contain folders, which have to exist before the stream can create the file.
    std::filesystem::create_directories((folder / name).parent_path());
    // The stream is a temporary, so the text is written and the file closed at the end of this
    // statement. A file of the same name is replaced.
    std::ofstream(folder / name) << text;
  }

  TestApp test;
  const TestFolder folder;
};

TEST_F(ContentTest, TemplatesNestAndPointIntoTheirCopies) {
  Content& content = Content::Current();
  content.Mount(folder);
  EXPECT_TRUE(content.Validate().empty());
  const Ref<SceneObject> pair = content.Load<Template>("Pair")->Instantiate();
  const Ref<Lamp> left = pair->Transform().Find("Left")->Get<Lamp>();
  const Ref<Lamp> small = pair->Transform().Find("Left/Small")->Get<Lamp>();
  EXPECT_EQ(left->brightness, 5);
  EXPECT_EQ(small->brightness, 6);
  // The partners have to be the lamps of this copy; references left pointing into the template
  // would fail here.
  EXPECT_EQ(left->partner, small);
  EXPECT_EQ(small->partner, left);
  EXPECT_EQ(left->holder->Name(), "Hook");
  // The folder and name are joined to "settings/Lamps", and the same object comes back, not a
  // second reading of the file.
  EXPECT_EQ(left->settings, content.Load<LampSettings>("settings", "Lamps"));
  EXPECT_EQ(left->settings->next, left->settings);
}

TEST_F(ContentTest, MistakesAreToldWithFileAndLine) {
  Put("Bad.template.json", R"({"name": "Bad", "color": 1,
    "components": [{"type": "Test.Lamp", "brigthness": 2,
                    "partner": "#nobody",
                    "settings": "Lamp", "later": "nowhere"},
                   {"type": "Test.Torch"}],
    "id": "one", "children": [{"id": "one"}]})");
  // The second line has eight characters, so the text breaks off at column 9. That position is
  // part of the parser's message; the problem itself has no line, so none follows the file name.
  Put("Cut.asset.json", "{\n\"type\": ");
  Content& content = Content::Current();
  content.Mount(folder);
  std::vector<std::string> texts;
  for (const ContentProblem& problem : content.Validate()) texts.push_back(problem.Text());
  EXPECT_EQ(texts, (std::vector<std::string>{
                       "Bad.template.json:1: An object has no member color.",
                       "Bad.template.json:5: There is no component Test.Torch.",
                       "Bad.template.json:6: Another object has the id one.",
                       "Bad.template.json:2: Test.Lamp has no field brigthness.",
                       "Bad.template.json:3: There is no object #nobody in this tree.",
                       "Bad.template.json:4: Lamp is no Test.LampSettings.",
                       "Bad.template.json:4: There is no asset nowhere.",
                       "Bad.template.json: Bad: Test.Lamp.partner is needed.",
                       "Cut.asset.json: Unexpected character at line 2, column 9.",
                   }));
}

TEST_F(ContentTest, ReferencesCanBeTheAssetItself) {
  // The outer settings need no type because the field already says LampSettings.
  Put("Own.template.json", R"({"components": [{"type": "Test.Lamp", "partner": "#",
    "settings": {"glow": 3, "next": {"type": "Test.LampSettings", "glow": 4, "next": "settings/Lamps"}}}]})");
  Content& content = Content::Current();
  content.Mount(folder);
  const auto own = content.Load<Template>("Own");
  const Ref<Lamp> one = own->Instantiate()->Get<Lamp>(), other = own->Instantiate()->Get<Lamp>();
  EXPECT_EQ(one->settings->glow, 3);
  EXPECT_EQ(one->settings->next->glow, 4);
  EXPECT_EQ(one->settings->next->next, content.Load<LampSettings>("settings/Lamps"));
  // Instantiating copies the tree but not its assets, so both copies share the one written in
  // place.
  EXPECT_EQ(one->settings, other->settings);
  EXPECT_TRUE(content.Validate().empty());
}

TEST_F(ContentTest, MistakesInAssetsWrittenInPlaceAreToldWithTheirLine) {
  Put("Bad.template.json", R"({"components": [
    {"type": "Test.Lamp", "partner": "#", "settings": {"glow": -1}},
    {"type": "Test.Lamp", "partner": "#", "settings": {"type": "engine.TextAsset"}},
    {"type": "Test.Lamp", "partner": "#", "settings": {"next": "#"}},
    {"type": "Test.Lamp", "partner": "#", "settings": 5, "holder": {}}]})");
  Content& content = Content::Current();
  content.Mount(folder);
  std::vector<std::string> texts;
  for (const ContentProblem& problem : content.Validate()) texts.push_back(problem.Text());
  EXPECT_EQ(texts, (std::vector<std::string>{
                       "Bad.template.json:2: A lamp can't glow less than not at all.",
                       "Bad.template.json:3: This is no Test.LampSettings.",
                       "Bad.template.json:4: There is no asset #.",
                       "Bad.template.json:5: There is no asset type engine.SceneObject.",
                       "Bad.template.json:5: A reference is a text, or an asset written in place.",
                   }));
}

TEST_F(ContentTest, RoomsAddChecksOfTheirOwn) {
  // Add takes a plain function pointer, so the lambda must not capture anything.
  ContentChecks::Current().Add<LampSettings>([](const LampSettings& settings, const ContentChecks::Tell& tell) {
    if (settings.glow > 9) tell("It blinds everybody.");
    // 7 isn't above 9, so Hole gets this message alone, and without a place because it is thrown
    // and not told.
    if (settings.glow == 7) throw InvalidOperationError("There is no such light.");
  });
  Put("Bright.template.json", R"({"children": [{"name": "Post", "components": [
    {"type": "Test.Lamp", "settings": {"glow": 10, "next": "Sun"}}]}]})");
  Put("Hole.asset.json", R"({"type": "Test.LampSettings", "glow": 7})");
  Put("Sun.asset.json", R"({"type": "Test.LampSettings", "glow": 99})");
  Content& content = Content::Current();
  content.Mount(folder);
  std::vector<std::string> texts;
  for (const ContentProblem& problem : content.Validate()) texts.push_back(problem.Text());
  // The settings with glow 10 have no id and are checked as part of Bright. Sun, which they name,
  // has one and is told once, under its own file.
  EXPECT_EQ(texts, (std::vector<std::string>{
                       "Bright.template.json: Post: Test.Lamp.partner is needed.",
                       "Bright.template.json: Post: Test.Lamp.settings: It blinds everybody.",
                       "Hole.asset.json: There is no such light.",
                       "Sun.asset.json: Test.LampSettings: It blinds everybody.",
                   }));
}

TEST_F(ContentTest, LayersGoByNameOrNumber) {
  // This replaces the fixture's project.json, so its scene list and the address "lamp" don't exist
  // in this test.
  Put("project.json", R"({"layers": {"Ground": 3}})");
  Put("Near.asset.json", R"({"type": "Test.LampSettings", "lights": ["Ground", 5]})");
  Put("Far.asset.json", R"({"type": "Test.LampSettings", "lights": ["Sky"]})");
  Put("On.template.json", R"({"layer": "Ground"})");
  Content& content = Content::Current();
  content.Mount(folder);
  const LayerMask lights = content.Load<LampSettings>("Near")->lights;
  EXPECT_TRUE(lights.Contains(content.Load<Template>("On")->Root().Layer()));
  EXPECT_FALSE(lights.Contains(4));
  // Layer 3 is bit 8 and layer 5 is bit 32, together 40; layer 4 would be 16.
  EXPECT_EQ(Value::Of(lights).ToText(), "40");
  // "Sky" is no layer, so the whole mask keeps its default and the mistake is logged.
  EXPECT_EQ(content.Load<LampSettings>("Far")->lights, LayerMask{~0u});
  EXPECT_TRUE(test.Logged("Far.asset.json:1: There is no such layer.", LogKind::Error));
}

TEST_F(ContentTest, FilesOfSeveralFoldersKeepTheirIds) {
  Put("one/Torch.lamp.json", R"({"glow": 3, "next": "Torch"})");
  Put("two/Candle.lamp.json", R"({"glow": 4, "next": "Torch"})");
  Content& content = Content::Current();
  // The ending settles the class, which is why the two records have no "type".
  content.AddKind(".lamp.json", TypeInfoOf<LampSettings>());
  // Ids begin below the mounted folder, so the file is "Torch" and not "one/Torch", and Candle
  // finds it from the other folder. The fixture's own files aren't mounted here.
  content.Mount(folder / "one");
  content.Mount(folder / "two");
  const auto candle = content.Load<LampSettings>("Candle");
  EXPECT_EQ(candle->next->Id(), "Torch");
  EXPECT_EQ(candle->next->next, candle->next);
  EXPECT_TRUE(content.Validate().empty());
}

TEST_F(ContentTest, LoadsCountTheirUsersAndCanBeHeldBack) {
  Content::Current().Mount(folder);
  AssetLoader& loader = AssetLoader::Current();
  auto gate = New<HeldLoads>();
  loader.SetGate(gate);
  // The address "lamp" and the id "Lamp" lead to the same asset, but the gate holds them back
  // separately, by the text that was asked for.
  const Ptr<AssetLoad> first = loader.Load("lamp"), second = loader.Load("Lamp"), none = loader.Load("nothing");
  gate->Release("Lamp");
  EXPECT_TRUE(second->IsDone());
  EXPECT_FALSE(first->IsDone());
  // The asset is there by now, so a new load is done at once, although first still waits at the
  // gate.
  EXPECT_TRUE(loader.Load("lamp")->IsDone());
  EXPECT_EQ(second->Get<Lamp>()->brightness, 1);
  gate->Fail("nothing");
  EXPECT_EQ(none->Status(), AssetStatus::Failed);
  EXPECT_TRUE(test.Logged("Loading nothing failed", LogKind::Error));
  gate->Release("lamp");
  // Users are counted for the asset, whichever name they used: first, second and the load whose
  // handle was dropped above. Dropping a handle doesn't count as releasing it.
  EXPECT_EQ(loader.UseCount("lamp"), 3);
  loader.Release(first);
  EXPECT_THROW(loader.Release(first), InvalidOperationError);

  const Ref<SceneObject> copy = test.Await(loader.Instantiate("lamp", Vector3{1, 2, 3}, Quaternion{}));
  EXPECT_EQ(copy->Transform().Position(), (Vector3{1, 2, 3}));
  // The copy is a user too: 3 less the released one is 2, and the copy makes it 3 again.
  EXPECT_EQ(loader.UseCount("lamp"), 3);
  Destroy(copy);
  // The copy's use ends only in the frames after Destroy, not within the call.
  test.Frames(2);
  EXPECT_EQ(loader.UseCount("lamp"), 2);
  EXPECT_THROW(test.Await(loader.Instantiate("settings/Lamps")), InvalidCastError);
}

TEST_F(ContentTest, FailuresEndTheirLoad) {
  Put("Dark.asset.json", R"({"type": "Test.LampSettings", "glow": -1})");
  Content::Current().Mount(folder);
  AssetLoader& loader = AssetLoader::Current();
  // A mistake in the file doesn't fail the load; only a missing asset does, and then the result is
  // null, not an exception.
  EXPECT_EQ(test.Await(loader.Load("Dark")->Done())->Id(), "Dark");
  EXPECT_TRUE(test.Logged("Dark.asset.json: A lamp can't glow", LogKind::Error));
  EXPECT_EQ(test.Await(loader.Load("nothing")->Done()), nullptr);
  EXPECT_TRUE(test.Logged("Loading nothing failed", LogKind::Error));
}

TEST_F(ContentTest, ReleasedAssetsGoWhenNothingHoldsThemAnyLonger) {
  Content& content = Content::Current();
  content.Mount(folder);
  AssetLoader& loader = AssetLoader::Current();
  auto gate = New<HeldLoads>();
  loader.SetGate(gate);
  const Ptr<AssetLoad> early = loader.Load("Lamp");
  // Released while the gate still holds it: the load finishes later all the same, but leaves
  // nothing loaded.
  loader.Release(early);
  gate->Release("Lamp");
  EXPECT_TRUE(early->IsDone());
  EXPECT_FALSE(content.IsLoaded("Lamp"));

  const Ptr<AssetLoad> load = loader.Load("Lamp");
  gate->Release("Lamp");
  // This pointer alone keeps the asset after the release, since Content unloads only what nobody
  // else holds.
  Ptr<DataAsset> holder = load->Asset();
  loader.Release(load);
  EXPECT_TRUE(content.IsLoaded("Lamp"));
  holder = nullptr;
  // Letting go of the pointer tells nobody, so the asset is dropped when a frame runs.
  test.Frames();
  EXPECT_FALSE(content.IsLoaded("Lamp"));
}

TEST_F(ContentTest, WhatATemplateRefersToStaysWithIt) {
  // Here partner is no "#" path but names another template, so it points to the lamp on the root
  // of that template itself.
  Put("Shop.template.json", R"({"name": "Shop", "components": [{"type": "Test.Lamp", "partner": "Lamp"}]})");
  Content::Current().Mount(folder);
  const Ptr<Template> shop = Content::Current().Load<Template>("Shop");
  const Ref<Lamp> own = shop->Root().Get<Lamp>();
  ASSERT_TRUE(own->partner);
  const Ref<SceneObject> other = test.Await(AssetLoader::Current().Instantiate("Lamp"));
  // This was the only counted use of Lamp, so the loader would now unload it. Content's _named has
  // to hold it for as long as Shop is loaded.
  Destroy(other);
  test.Frames(3);
  EXPECT_TRUE(own->partner) << "somebody else has unloaded the template that this one copies";
}

TEST_F(ContentTest, SeveralAddressesLoadAtOnce) {
  Content::Current().Mount(folder);
  // The results keep the order of the addresses, and the one that fails doesn't stop the others.
  const auto loads = test.Await(AssetLoader::Current().LoadAll({"lamp", "nothing", "settings/Lamps"}));
  ASSERT_EQ(loads.size(), 3u);
  EXPECT_TRUE(loads[0]->Get<Lamp>());
  EXPECT_EQ(loads[1]->Status(), AssetStatus::Failed);
  EXPECT_TRUE(loads[2]->Get<LampSettings>());
}

TEST_F(ContentTest, ScenesComeFromTheProject) {
  Content::Current().Mount(folder);
  SceneWorld& world = SceneWorld::Current();
  world.SetSource(New<ContentScenes>());
  test.Await(world.Load(0)->Done());
  EXPECT_EQ(world.Active()->Name(), "First");
  // First holds one Pair, which has the lamps Left and Small. The lamps in the loaded templates
  // themselves must not be found.
  EXPECT_EQ(world.FindAll<Lamp>().size(), 2u);
}

}  // namespace
}  // namespace engine

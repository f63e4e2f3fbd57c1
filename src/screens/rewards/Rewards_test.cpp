// The pictures are saved where tests keep theirs, as rewards_*.png.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/Label.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/Device.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"
#include "screens/rewards/CurrencyPriceView.h"
#include "screens/rewards/RewardView.h"
#include "screens/rewards/RewardsPopupView.h"
#include "session/tracker/Testing.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/BackButton.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

// A hat that the player has already: he gets stamps for it.
class Hat : public ARewardResource {
 public:
  Hat() : ARewardResource({RewardGroup::Equipment, "hat"}) {}
  std::string ToString() const override { return "hat"; }
  int SubGroupPriority() const override { return 0; }
  void Claim() override {}
  RewardVisualData GetVisualData() const override {
    RewardVisualData data = ARewardResource::GetVisualData();
    data.name = "Old Hat";
    data.icon = "icons/Nell";
    // This is what the view turns into: the tests find it on screen as "Stamps" with a count of 7.
    data.replacement =
        std::make_shared<RewardVisualData>(RewardHelper::Currency(CurrencyKeys::gems, 7)->GetVisualData());
    return data;
  }
};

// So many pips tell its rarity.
class Treasure : public Hat {
 public:
  explicit Treasure(int pips) : _pips(pips) {}
  RewardVisualData GetVisualData() const override {
    RewardVisualData data = Hat::GetVisualData();
    data.pips = _pips;
    // Must go, as a thing with a replacement counts no pips in RewardRarityPlugin.
    data.replacement = nullptr;
    return data;
  }

 private:
  const int _pips;
};

// Shown only among others, or not at all.
class Secret : public Hat {
 public:
  explicit Secret(bool hidden) : _hidden(hidden) {}
  RewardVisualData GetVisualData() const override {
    // Starts from the base data and not from Hat's, so it has neither the hat's icon nor its
    // replacement.
    RewardVisualData data = ARewardResource::GetVisualData();
    data.name = "Secret";
    // Gets no step of its own, but unless hidden it still counts among all things and so brings
    // the summary.
    data.showAsSeparateStep = false;
    data.hidden = _hidden;
    return data;
  }

 private:
  const bool _hidden;
};

struct RewardsViewsTest : testing::Test {
  RewardsViewsTest() : game(folder, "{}") {
    Device::Current().screen.SetSize(1080, 1920);
    Rendering::Current().SetDrawsForFeatures(false);
    Serve<TestMissions>(test);
    currencies = Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    ServeSession(test);
    ui = Serve<UIService>(test);
    // Whatever the setup has logged is dropped, so that the check in the destructor covers the
    // test alone.
    test.log.clear();
  }
  ~RewardsViewsTest() override {
    // Anything but a plain message fails the test. One that provokes an error or a warning must
    // look for it and then clear the log.
    for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
  }

  static bool Shows(std::string_view text) { return ScreenReader::Current().showsText(text); }
  void Tap() {
    // The press and the release each get their own frame, so that the input sees both of them.
    Input::Current().PressPointer(0, {100, 1200});
    test.Frames();
    Input::Current().ReleasePointer(0, {100, 1200});
    test.Frames();
  }
  void TakePicture(const std::string& name) {
    SavePng(testing::TempDir() + "rewards_" + name + ".png", test.Await(Rendering::Current().TakePicture()));
  }
  template <class T>
  Ref<T> Place(const char* address) {
    const auto original = Content::Current().Load<Template>(address);
    return SceneObject::Instantiate(original->Root(), &SceneWorld::Current().FindFirst<UIRoot>()->Transform())
        ->template Get<T>();
  }

  // The order matters: members are built from top to bottom, game takes the folder, and test
  // refers into game.
  TestFolder folder;
  ProgressGame game;
  TestApp& test = game.test;
  Ref<CurrencyService> currencies;
  Ref<UIService> ui;
};

TEST_F(RewardsViewsTest, ThePopupGoesFromTheBoxThroughEachThingToAllOfThem) {
  RewardBox bag;
  bag.name = "Lost Bag";
  bag.closedBoxSprite = "icons/MailBagClosed";
  bag.openedBoxSprite = "icons/MailBagOpened";
  // The balance that RewardOwnedPlugin should report further down, chosen to differ from every
  // count in the reward.
  currencies->Set(CurrencyKeys::gems, 62);
  // Added in another order than they are shown: the popup sorts them, so the hat comes first, then
  // the parts, then the stamps.
  Reward(bag)
      .Add(RewardHelper::Currency(CurrencyKeys::gems, 50))
      .Add(RewardHelper::Currency(CurrencyKeys::trainParts, 120))
      .Add(New<Hat>())
      .Show();
  test.Seconds(1.5);
  EXPECT_TRUE(Shows("Tap to open") && Shows("Lost Bag"));
  TakePicture("box");
  Tap();  // opens it
  // Short enough to catch the picture while the box step is giving way to the next.
  test.Seconds(0.4);
  TakePicture("opens");
  test.Seconds(1.5);
  // By now the hat has been replaced, yet its sentence must stay beside the stamps, because
  // RewardNoveltyPlugin leaves it alone after the turn.
  EXPECT_TRUE(Shows("You have Old Hat already."));
  EXPECT_TRUE(Shows("Stamps") && Shows("+7")) << "the hat has turned into them";
  TakePicture("second");
  Tap();
  test.Seconds(1.2);
  for (const char* name : {"Parts", "Stamps"}) {
    EXPECT_TRUE(Shows(name)) << name;
    // The same view is used again for these things. They have no replacement, so the sentence
    // about the hat must be gone.
    EXPECT_FALSE(Shows("You have Old Hat already."));
    // Only the stamps have a balance of 62, and showing the 50 in the reward doesn't add to it.
    EXPECT_EQ(Shows("You have 62."), std::string_view(name) == "Stamps");
    TakePicture(name);
    Tap();
    test.Seconds(1.2);
  }
  EXPECT_TRUE(Shows("All yours"));
  EXPECT_TRUE(Shows("120"));
  // The summary makes fresh views that begin with the hat again, so this proves that its idle
  // action has turned it as well.
  EXPECT_TRUE(Shows("7")) << "instead of the hat";
  TakePicture("all");
  // The summary waits for its tap, so the popup must still be there.
  EXPECT_EQ(ui->GetPopupCount(), 1);
  Tap();
  test.Seconds(1);
  EXPECT_EQ(ui->GetPopupCount(), 0);
}

struct Broken : Hat {
  // Thrown in the midst of ShowSteps, where the popup first asks for the data.
  RewardVisualData GetVisualData() const override { throw KeyNotFoundError("Nobody has drawn it."); }
};
TEST_F(RewardsViewsTest, ThePopupGoesWhateverItShows) {
  Reward().Add(New<Broken>()).Show();
  test.Seconds(3);
  EXPECT_EQ(ui->GetPopupCount(), 0);
  EXPECT_TRUE(test.Logged("Nobody has drawn it."));
  // The logged exception is expected; left in the log, it would fail the test in the destructor.
  test.log.clear();
}

TEST_F(RewardsViewsTest, ATapEndsOnePhaseOnly) {
  // The secret isn't hidden, so there are two things but one step of its own, and a summary must
  // follow.
  Reward().Add(RewardHelper::Currency(CurrencyKeys::gems, 50)).Add(New<Secret>(false)).Show();
  while (!Shows("Stamps")) test.Frames();
  // Falls in the appearance and cuts it short. Three seconds later the step must still be waiting,
  // since the idle phase wants another tap.
  Tap();  // it has come
  test.Seconds(3);
  EXPECT_TRUE(Shows("Stamps"));
  Tap();
  test.Seconds(1);
  EXPECT_TRUE(Shows("All yours"));
}

TEST_F(RewardsViewsTest, OneThingIsntShownTwiceAndTheBackKeyGoesOn) {
  const auto keys = Serve<BackButtonService>(test);
  // The hidden secret isn't counted, which leaves one thing shown alone and no summary after it.
  Reward().Add(RewardHelper::Currency(CurrencyKeys::gems, 1240)).Add(New<Secret>(true)).Show();
  test.Seconds(2);
  EXPECT_TRUE(Shows("+1,240"));
  // Handled like a tap: it ends the idle phase, and the popup closes after the finishing clip.
  keys->Handle();
  test.Seconds(1);
  EXPECT_EQ(ui->GetPopupCount(), 0);
}

TEST_F(RewardsViewsTest, EachPipLandsWithItsNoteAndTheLastOfAnEpicThingWithBrass) {
  std::string heard;
  AudioDevice::Current().Started.Add([&](const AudioSource& source) {
    const std::string& id = source.Clip()->Id();
    // std::size of the literal counts its closing zero, 13 letters and 1, which makes up for the
    // slash it lacks. So 14 characters are cut and "Pip1" is left.
    if (id.starts_with("sounds/chests/")) heard += id.substr(std::size("sounds/chests")) + " ";
  });
  // Three pips end without brass and four with it, so the cases lie on both sides of the limit.
  // With none, each call of the clip must be ignored.
  const std::pair<int, const char*> cases[] = {
      {0, ""}, {3, "Pip1 Pip2 Pip3 "}, {4, "Pip1 Pip2 Pip3 Pip4 Brass "}, {6, "Pip1 Pip2 Pip3 Pip4 Pip5 Pip6 Brass "}};
  for (const auto& [pips, sounds] : cases) {
    heard.clear();
    Reward().Add(New<Treasure>(pips)).Show();
    test.Seconds(2);
    // Checked before any tap, since a tap would cut the clip short and silence the pips still to
    // come.
    EXPECT_EQ(heard, sounds);
    while (ui->GetPopupCount() > 0) Tap();
  }
  heard.clear();
  Reward().Add(New<Treasure>(6)).Show();
  while (heard.empty()) test.Frames();
  // Comes right after the first sound, while the appearance is still playing.
  Tap();
  const std::string beforeTheTap = heard;
  test.Seconds(1);
  EXPECT_EQ(heard, beforeTheTap) << "it skips the others";
}

TEST_F(RewardsViewsTest, PartsOfAViewAreThereWithWhatTheyShow) {
  const auto view = Place<RewardView>("rewards/Rewards");
  const auto things = [&] { return view->Transform().Children().size(); };
  view->SetReward(Reward().Add(New<Secret>(true)).Add(RewardHelper::Currency(CurrencyKeys::gems, 12)));
  test.Seconds(1.5);
  // A hidden thing still has its view; it is only invisible and left out of the layout.
  ASSERT_EQ(things(), 2u);
  const Transform& hidden = *view->Transform().Children()[0];
  const Transform& gems = *view->Transform().Children()[1];
  EXPECT_TRUE(Shows("12"));
  EXPECT_NEAR(gems.Position().x, view->Transform().Position().x, 1) << "the hidden one takes no room";
  // The same view now gets data that isn't hidden and has only a name, so its count and icon must
  // switch themselves off.
  hidden.Get<RewardResourceView>()->SetData({.name = "Nothing to count"});
  EXPECT_FALSE(hidden.Find("Count")->Owner().IsActive());
  EXPECT_FALSE(hidden.Find("Icon")->Owner().IsActive());
  Reward many;
  for (const char* id : {"gems", "trainParts", "missionPoints", "key_chest_rare", "upgradeMaterial_driver"}) {
    many.Add(RewardHelper::Currency(CurrencyKey(id), 1234));
  }
  view->SetReward(many);
  test.Seconds(1);
  TakePicture("many");
  view->SetReward(Reward());
  // The old views are counted only after a frame has passed since they were destroyed.
  test.Frames();
  EXPECT_EQ(things(), 0u);
}

TEST_F(RewardsViewsTest, PricesFollowWhatThePlayerHas) {
  const auto view = Place<CurrencyPriceView>("rewards/Price");
  const auto texts = [&] {
    std::string all;
    // Joins the labels in the order of the hierarchy, so the comparisons below check the order of
    // the currencies too.
    for (const auto& label : view->Owner().GetAllInChildren<Label>()) all += label->Text() + " ";
    return all;
  };
  CurrencyPrice price(CurrencyKeys::gems, 10);
  price.Add(CurrencyKeys::trainParts, 100);
  price.Add(CurrencyKeys::missionPoints, 1);
  view->SetPrice(price);
  // Added after SetPrice, so the 40 can only appear if the view follows the balance.
  currencies->Add(CurrencyKeys::trainParts, 40);
  test.Frames();
  const std::string lacking = "<color=#FF3B6EFF>", enough = "<color=#FFF3DCFF>";
  EXPECT_EQ(texts(), lacking + "40</color>/100 " + lacking + "0</color>/10 " + lacking + "0</color>/1 ");
  TakePicture("price");

  // A currency that costs nothing drops out: the text below has two entries instead of three.
  price.Set(CurrencyKeys::missionPoints, 0);
  view->SetPrice(price);
  // Makes 40 + 60 = 100, exactly the price, which must count as enough.
  currencies->Add(CurrencyKeys::trainParts, 60);
  test.Frames();
  EXPECT_EQ(texts(), enough + "100</color>/100 " + lacking + "0</color>/10 ");
  view->SetPrice({});
  test.Frames();
  EXPECT_EQ(texts(), "");
}

TEST_F(RewardsViewsTest, AButtonShowsOneCurrency) {
  const auto button = Place<GameButton>("ui/GameButton");
  currencies->Add(CurrencyKeys::trainParts, 5);
  CurrencyPrice price(CurrencyKeys::gems, 10);
  // Without colours the text stays plain, though the player has none of the 10 gems.
  CurrencyPriceHelper::SetPrice(button, price);
  EXPECT_EQ(button->Text(), "10");
  // With a colour for each case, the red one for lacking is taken, as 0 is less than 10.
  CurrencyPriceHelper::SetPrice(button, price, kWhite, Color{1, 0, 0, 1});
  EXPECT_EQ(button->Text(), "<color=#FF0000FF>10</color>");
  CurrencyPriceHelper::SetPrice(button, {});
  EXPECT_EQ(button->Text(), "");
  EXPECT_FALSE(button->Transform().Find("Icon")->Owner().IsActive());

  // Now there are two currencies, but the button has room for one: the parts come first, and the
  // other is reported in the log.
  price.Add(CurrencyKeys::trainParts, 5);
  CurrencyPriceHelper::SetPrice(button, price);
  EXPECT_EQ(button->Text(), "5");
  EXPECT_TRUE(test.Logged("only the first one will be displayed"));
  test.log.clear();
}

}  // namespace
}  // namespace vantor

/*
 * Plays tutorials from a small settings document in a game with its services running, and reads
 * back which tutorial runs, whether the saves are locked, how fast time goes and what has been
 * saved. Steps are ended as a player or another screen would end them: by tag, click, tap or
 * elapsed time. Each test opens a TutorialGame on the fixture's folder. Two of them copy that
 * folder while the game is still open and start a second game on the copy, which stands for a
 * process that was killed.
 */
#include "screens/tutorials/TutorialService.h"

#include <gtest/gtest.h>

#include "core/services/ServicesManagerEvents.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/Scene.h"
#include "framework/storage/KilledProcess.h"
#include "inventory/requirements/RequirementsService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/missions/Testing.h"
#include "screens/tutorials/TutorialProgression.h"
#include "screens/tutorials/TutorialProgressionController.h"
#include "screens/tutorials/TutorialRequirementsService.h"
#include "screens/tutorials/TutorialTag.h"
#include "screens/tutorials/TutorialToggle.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/ButtonView.h"

namespace vantor {
namespace {

using namespace engine;

// Progress counts a step's place within its tutorial, not its stepId: "waits" has the stepIds 1, 2
// and 3 at the places 0, 1 and 2, although steps of "points" lie between them. Place 0 of "waits"
// is the only checkpoint here. "lost" refers to entries with id 7, which neither waitUntilSteps
// nor pointerSteps has, and to a step type that isn't supported. The order of tutorialRequirements
// counts too, because the first rule that fits wins.
constexpr const char* kDocument = R"({
  "requirements": {"requirements": [
    {"requirementId": "first", "requirementType": "static", "value": 0},
    {"requirementId": "second", "requirementType": "static", "value": 0}
  ]},
  "economy": {"tutorialRequirements": [
    {"tutorialId": "waits", "requirementId": "first"}, {"tutorialId": "points", "requirementId": "second"}
  ]},
  "tutorial_steps": {
    "steps": [
      {"stepId": 1, "tutorialId": "waits", "stepType": "waitUntil", "referencedStepId": 1, "checkpoint": true},
      {"stepId": 8, "tutorialId": "points", "stepType": "pointer", "referencedStepId": 1},
      {"stepId": 2, "tutorialId": "waits", "stepType": "waitUntil", "referencedStepId": 2},
      {"stepId": 3, "tutorialId": "waits", "stepType": "waitUntil", "referencedStepId": 3},
      {"stepId": 9, "tutorialId": "points", "stepType": "pointer", "referencedStepId": 2},
      {"stepId": 4, "tutorialId": "lost", "stepType": "waitUntil", "referencedStepId": 7},
      {"stepId": 5, "tutorialId": "lost", "stepType": "juggle", "referencedStepId": 1},
      {"stepId": 6, "tutorialId": "lost", "stepType": "pointer", "referencedStepId": 7},
      {"stepId": 7, "tutorialId": "shows", "stepType": "displayObject", "referencedStepId": 1},
      {"stepId": 10, "tutorialId": "popups", "stepType": "slides", "referencedStepId": 1},
      {"stepId": 11, "tutorialId": "popups", "stepType": "waitForSeconds", "referencedStepId": 1},
      {"stepId": 12, "tutorialId": "popups", "stepType": "slides", "referencedStepId": 2},
      {"stepId": 13, "tutorialId": "popups", "stepType": "fullScreenPopup", "referencedStepId": 1},
      {"stepId": 14, "tutorialId": "insists", "stepType": "pointer", "referencedStepId": 3},
      {"stepId": 15, "tutorialId": "insists", "stepType": "dialogWithPointer", "referencedStepId": 1},
      {"stepId": 16, "tutorialId": "reads", "stepType": "slides", "referencedStepId": 2},
      {"stepId": 17, "tutorialId": "reads", "stepType": "waitUntil", "referencedStepId": 1}
    ],
    "popupSteps": [
      {"id": 4, "imageId": "hud/Train", "title": "Four", "subtitle": "Rolls on", "description": "A train that goes by itself."},
      {"id": 9, "iconId": "hud/Star", "title": "Nine"}
    ],
    "popupGroupSteps": [{"id": 1, "slidesId": [9, 4]}, {"id": 2, "slidesId": [4]}],
    "waitForSecondsSteps": [{"id": 1, "secondsToWait": 0}],
    "fullScreenPopupSteps": [{"id": 1}],
    "waitUntilSteps": [{"id": 1, "tag": "A"}, {"id": 2, "tag": "B"}, {"id": 3, "tag": "C"}],
    "pointerSteps": [{"id": 1, "tag": "Left", "stopTime": true, "sequenceDelay": 0.5, "waitForAvailability": true},
                     {"id": 2, "tag": "right", "stopTime": true, "sequenceDelay": 0.5, "waitForAvailability": true},
                     {"id": 3, "tag": "left"}],
    "dialogWithPointerSteps": [{"id": 1, "tag": "left", "speaker": "nell", "text": "Again!"}],
    "displayObjectSteps": [{"id": 1, "tag": "Lamp"}]
  }
})";

// A game on the given folder with the services that tutorials need; its helpers turn the state of
// the service into values that a test can compare.
struct TutorialGame : ProgressGame {
  explicit TutorialGame(const std::filesystem::path& folder) : ProgressGame(folder, kDocument) {
    saves = Serve<GameProgressionService>(test);
    requirements = Serve<RequirementsService>(test);
    tutorials = Serve<TutorialService>(test);
    Serve<TutorialRequirementsService>(test);
    // The status is set before the event goes out, so whoever listens to the event already finds
    // the services initialized.
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    // Drops what starting up has logged, so that Logged answers only for what the test does.
    test.log.clear();
  }
  // The service answers null while nothing runs; here that becomes an empty string.
  std::string Running() const {
    const std::string* id = tutorials->TryGetActiveTutorial();
    return id != nullptr ? *id : "";
  }
  bool AreSavesLocked() const { return saves->GetProgression<TutorialProgression>()->IsLocked(); }
  // 0 while a step holds time still, 1 while nothing does.
  static float TimeScale() { return Time().slowestHold; }
  // The first call creates the screen, and later buttons share it. The ButtonView has to be added
  // before the tag, because the tag looks for something to listen to when it's enabled and would
  // otherwise hear no press.
  TutorialTag& Button(const std::string& tag) {
    if (!screen) screen = Ref(&SceneObject::CreateRect("Screen")->Add<Canvas>());
    SceneObject& object = *SceneObject::CreateRect(tag, &screen->Transform());
    object.Add<ButtonView>();
    object.Add<TutorialTag>().SetTag(tag);
    return *object.Get<TutorialTag>();
  }
  // Lets a frame pass after the click, so that the step it ends has made way for the next one.
  void Press(const TutorialTag& tag) {
    tag.Get<ButtonView>()->Click();
    test.Frames();
  }

  Ref<GameProgressionService> saves;
  Ref<RequirementsService> requirements;
  Ref<TutorialService> tutorials;
  Ref<Canvas> screen;
};

class TutorialServiceTest : public testing::Test {
 protected:
  // _killed receives the copy of _folder that the second game opens.
  const TestFolder _folder, _killed;
};

// The steps at places 0 and 1 are done before the kill, but only place 0 is a checkpoint, so the
// second game goes on at place 1 and has to do it again.
TEST_F(TutorialServiceTest, GoesOnBehindTheLastCheckpointAfterAKill) {
  {
    TutorialGame game(_folder);
    game.tutorials->StartTutorial("waits");
    EXPECT_TRUE(game.AreSavesLocked());
    // These tags are compared with their case: the step waits for "A", and "a" leaves it as it is.
    EXPECT_FALSE(TutorialService::TryFinishTaggedStep("a"));
    EXPECT_TRUE(TutorialService::TryFinishTaggedStep("A"));
    EXPECT_TRUE(TutorialService::TryFinishTaggedStep("B"));
    // "B" ended place 1, which is no checkpoint, so the save still says 0.
    EXPECT_EQ(game.saves->GetProgression<TutorialProgression>()->GetLastCompletedStepFromTutorialId("waits"), 0);
    // Copied while the game is alive, so nothing that closing it may write gets into the copy.
    CopyAsKilled(_folder, _killed);
  }
  TutorialGame game(_killed);
  // A tutorial that was cut off doesn't go on by itself; it has to be started again.
  EXPECT_EQ(game.Running(), "");
  game.tutorials->StartTutorial("waits");
  // The start goes to place 0 + 1 = 1, which waits for "B", so nothing waits for "A" any more.
  EXPECT_FALSE(TutorialService::TryFinishTaggedStep("A"));
  EXPECT_TRUE(TutorialService::TryFinishTaggedStep("B"));
  EXPECT_TRUE(TutorialService::TryFinishTaggedStep("C"));
  EXPECT_EQ(game.Running(), "");
  EXPECT_TRUE(game.tutorials->IsTutorialCompleted("waits"));
  EXPECT_FALSE(game.AreSavesLocked());
  // The end of a tutorial is saved although its last step is no checkpoint: the last place is 2.
  EXPECT_EQ(game.saves->GetProgression<TutorialProgression>()->GetLastCompletedStepFromTutorialId("waits"), 2);
}

// Aborting and skipping both give the saves free, but only skipping counts the tutorial as done.
TEST_F(TutorialServiceTest, EveryEndUnlocksTheSavesAndARefusedStartEndsNothing) {
  TutorialGame game(_folder);
  std::vector<std::string> ends;
  game.tutorials->OnTutorialFinished.Add([&](const TutorialResult& result) { ends.push_back(result.Error); });
  game.tutorials->StartTutorial("waits");
  // An unknown id is refused before the running tutorial is touched, so no end is reported.
  game.tutorials->StartTutorial("nobody");
  EXPECT_TRUE(game.test.Logged("Tried to start a tutorial not registered nobody", LogKind::Error));
  EXPECT_EQ(game.Running(), "waits");
  EXPECT_TRUE(ends.empty());

  game.tutorials->InterruptTutorial();
  EXPECT_FALSE(game.AreSavesLocked());
  EXPECT_FALSE(game.tutorials->IsTutorialCompleted("waits"));
  game.tutorials->StartTutorial("waits");
  game.tutorials->SkipTutorial();
  EXPECT_FALSE(game.AreSavesLocked());
  EXPECT_TRUE(game.tutorials->AreAllTutorialsCompleted());
  // One entry for each real end, in order; the refused start has left none.
  EXPECT_EQ(ends, (std::vector<std::string>{"Aborted tutorial", "Skipped tutorial"}));
}

// A step without its entry must not hold up a player whose progress is already saved.
TEST_F(TutorialServiceTest, WhatTheSettingsHaveLostCountsAsDone) {
  TutorialGame game(_folder);
  std::string error;
  game.tutorials->OnTutorialFinished.Add([&](const TutorialResult& result) { error = result.Error; });
  // Place 0 has no entry and is passed over; place 1 has the unsupported type and ends the run,
  // which is the 1 in the error.
  game.tutorials->StartTutorial("lost");
  EXPECT_TRUE(game.test.Logged("Tutorial step type juggle is not supported", LogKind::Error));
  EXPECT_EQ(error, "Error stergint tutorial step 1");
  // The second start gets past place 1, and the missing entry of place 2 is passed over as well,
  // so the tutorial ends without an error.
  game.tutorials->StartTutorial("lost");
  EXPECT_EQ(error, "");
  EXPECT_TRUE(game.tutorials->IsTutorialCompleted("lost"));

  // A later version of the settings has fewer steps.
  game.saves->GetProgression<TutorialProgression>()->SaveTutorialProgression("waits", 40, false);
  // The last place is 2, so behind 40 there is no step left and the start completes the tutorial
  // at once.
  game.tutorials->StartTutorial("waits");
  EXPECT_TRUE(game.tutorials->IsTutorialCompleted("waits"));
}

// Both requirements are met before the service gets time to choose.
TEST_F(TutorialServiceTest, TheFirstRuleThatFitsStartsWhenARequirementChanges) {
  TutorialGame game(_folder);
  // "second" is met first and "waits" still wins: the order of the rules decides, not the order of
  // the changes.
  game.requirements->InjectRequirement(StaticRequirementDto("second", 1));
  game.requirements->InjectRequirement(StaticRequirementDto("first", 1));
  game.test.Seconds(1.2);
  EXPECT_EQ(game.Running(), "waits");
  game.tutorials->SkipTutorial();
  game.tutorials->ResetTutorialProgression();
  // Both requirements are still met and no tutorial is done, but none of them has changed, so
  // nothing starts.
  game.test.Seconds(1.2);
  EXPECT_EQ(game.Running(), "");
  // This is the change that makes the service look again; "first" no longer fits, so the rule
  // behind it gets its turn.
  game.requirements->InjectRequirement(StaticRequirementDto("first", 0));
  game.test.Seconds(1.2);
  EXPECT_EQ(game.Running(), "points");
}

// Both pointers have a sequenceDelay of 0.5 seconds, and time stops only after it.
TEST_F(TutorialServiceTest, EachPointerStopsTimeUntilItsTargetIsPressed) {
  TutorialGame game(_folder);
  const TutorialTag& left = game.Button("left");
  // The document says "Left" and "right": tags of pointers are found whatever their case.
  const TutorialTag& right = game.Button("RIGHT");
  game.tutorials->StartTutorial("points");
  // After 0.3 seconds the target is already lifted, but the delay isn't over; after 0.7 in all it
  // is, and time stands still.
  game.test.Seconds(0.3);
  EXPECT_TRUE(left.IsUIElement());
  EXPECT_EQ(game.TimeScale(), 1);
  game.test.Seconds(0.4);
  EXPECT_EQ(game.TimeScale(), 0);
  // A press on another tagged button doesn't end the step.
  game.Press(right);
  EXPECT_EQ(game.TimeScale(), 0);

  game.Press(left);
  EXPECT_EQ(game.TimeScale(), 1);
  // The second pointer has a delay of its own, so time ran again after the press and stops once
  // more within these 0.7 seconds.
  game.test.Seconds(0.7);
  EXPECT_FALSE(left.IsUIElement());
  EXPECT_TRUE(right.IsUIElement());
  EXPECT_EQ(game.TimeScale(), 0);
  // Skipping in the middle of a step has to undo both what it lifted and its hold on time.
  game.tutorials->SkipTutorial();
  game.test.Frames(2);
  EXPECT_EQ(game.TimeScale(), 1);
  EXPECT_FALSE(right.IsUIElement());
}

// Both steps of "insists" point at the same button, so one puts it back just as the other lifts
// it.
TEST_F(TutorialServiceTest, ATargetIsLiftedAgainInTheFrameThatPutsItBack) {
  TutorialGame game(_folder);
  const TutorialTag& left = game.Button("left");
  game.tutorials->StartTutorial("insists");
  game.test.Frames(2);
  // Starting again while it runs does the same to the first step: the button is put back and
  // lifted anew.
  game.tutorials->StartTutorial("insists");
  game.test.Frames(2);
  EXPECT_TRUE(left.IsUIElement());
  // Ends the pointer; the dialog that follows wants the same button, which must be lifted again by
  // now.
  game.Press(left);
  EXPECT_EQ(game.Running(), "insists");
  EXPECT_TRUE(left.IsUIElement());
  game.Press(left);
  EXPECT_EQ(game.Running(), "");
  EXPECT_FALSE(game.test.Logged("", LogKind::Error));
}

// A target that never appears aborts the tutorial, while one that is there but disabled lets its
// step pass.
TEST_F(TutorialServiceTest, ATargetThatCantBePressedBlocksNobodyForLong) {
  TutorialGame game(_folder);
  game.tutorials->StartTutorial("points");
  // The wait for a missing target still goes on after 4.5 seconds and is over after 5.5.
  game.test.Seconds(4.5);
  EXPECT_EQ(game.Running(), "points");
  game.test.Seconds(1);
  EXPECT_EQ(game.Running(), "");  // the target never came
  // It wasn't completed, so it can be started again below.
  EXPECT_FALSE(game.tutorials->IsTutorialCompleted("points"));

  game.Button("left").Get<ButtonView>()->SetEnabled(false);  // can't be paid
  game.Button("right").Get<ButtonView>()->SetEnabled(false);
  game.tutorials->StartTutorial("points");
  // Enough for both steps to run out one after the other, so that the whole tutorial counts as
  // done.
  game.test.Seconds(11);
  EXPECT_TRUE(game.tutorials->IsTutorialCompleted("points"));
  EXPECT_EQ(game.TimeScale(), 1);
}

TEST_F(TutorialServiceTest, PopupsStopTimeUntilTheyLeave) {
  TutorialGame game(_folder);
  const auto shows = [](std::string_view text) { return ScreenReader::Current().showsText(text); };
  // Press and release go into separate frames, as with a finger. An element that isn't on the
  // screen makes value() throw, which fails the test.
  const auto tap = [&](std::string_view element) {
    const Vector2 point = ScreenReader::Current().findElement(element).value();
    Input::Current().PressPointer(0, point);
    game.test.Frames();
    Input::Current().ReleasePointer(0, point);
    game.test.Frames();
  };
  game.tutorials->StartTutorial("popups");
  game.test.Seconds(0.5);
  // The slides follow slidesId, [9, 4], and not the order of popupSteps, so "Nine" comes first.
  EXPECT_TRUE(shows("Nine") && shows("1/2"));
  EXPECT_EQ(game.TimeScale(), 0);
  tap("Next");
  EXPECT_TRUE(shows("Four") && shows("2/2"));
  // The picture is there to be looked at; nothing compares it.
  SavePng(testing::TempDir() + "tutorial_slides.png", game.test.Await(Rendering::Current().TakePicture()));
  tap("Close");

  // The next ones come while the first ones leave.
  game.test.Seconds(0.5);
  // Group 2 holds only slide 4, so "1/1" tells it from the last slide of group 1, which read
  // "2/2".
  EXPECT_TRUE(shows("Four") && shows("1/1"));
  EXPECT_EQ(game.TimeScale(), 0);
  tap("Close");
  game.test.Seconds(0.5);
  EXPECT_EQ(game.Running(), "popups");
  game.test.Seconds(1);
  EXPECT_EQ(game.TimeScale(), 0);
  // The press alone ends the full-screen popup; no release is sent.
  Input::Current().PressPointer(0, {100, 100});
  game.test.Frames(2);
  EXPECT_EQ(game.Running(), "");
  EXPECT_EQ(game.TimeScale(), 1);
}

// The second click reaches a popup that is already leaving, and must not end the waitUntil step
// that has begun meanwhile.
TEST_F(TutorialServiceTest, SlidesThatLeaveEndNoOtherStep) {
  TutorialGame game(_folder);
  game.tutorials->StartTutorial("reads");
  game.test.Frames(2);
  // Group 2 has a single slide, so its button is "Close" from the start.
  const auto close = SceneWorld::Current().FindByName("Close")->Get<ButtonView>();
  close->Click();
  close->Click();
  EXPECT_EQ(game.Running(), "reads");
}

TEST_F(TutorialServiceTest, ObjectsStayAsTheTutorialHasSwitchedThem) {
  // Created asleep so that the tag is set before OnWake calls Init, which does nothing while the
  // tag is empty.
  const auto add = [](std::string tag) {
    const Ref<SceneObject> lamp = SceneObject::CreateAsleep("Lamp");
    lamp->Add<TutorialToggle>().SetTag(std::move(tag));
    lamp->Transform().SetParent(nullptr);
    return lamp;
  };
  {
    TutorialGame game(_folder);
    game.tutorials->StartTutorial("shows");
    const Ref<SceneObject> lamp = add("Lamp");
    // Nothing is saved for "Lamp" yet, so it hides itself until the step switches it on.
    EXPECT_FALSE(lamp->IsActive());
    game.test.Seconds(0.6);
    EXPECT_TRUE(lamp->IsActive());
    EXPECT_EQ(game.Running(), "");
    CopyAsKilled(_folder, _killed);
  }
  TutorialGame game(_killed);
  // The second game runs no tutorial: the lamp is on because of the save alone, and "Flag", which
  // has none, stays off.
  EXPECT_TRUE(add("Lamp")->IsActive());
  EXPECT_FALSE(add("Flag")->IsActive());
}

}  // namespace
}  // namespace vantor

/*
 * Puts invisible views in place of the game's screens, so that runs go on without anyone touching
 * them. AnswerScreens stores the callbacks, registers the view types and points the game's screen
 * addresses at them. When the game then shows such a screen, its view calls the stored callback or
 * simply closes itself.
 */
#include "autoplayer/Screens.h"

#include "analytics/consent/GdprRemoteConfig.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "progress/rewards/RewardHelper.h"
#include "run/completion/EndGamePageConfig.h"
#include "ui/views/Views.h"

namespace vantor {

namespace {

// The callbacks belong to the current App, so AnswerScreens needs one, and the views find the
// answers there without being handed them.
ScreenAnswers& Answers() { return engine::App::Current().Static<ScreenAnswers>(); }

// Hands back finished tasks for showing and hiding, so nothing waits for an animation.
template <class View>
class Unseen : public View {
 protected:
  void InitializeAnimation() override {}
  engine::Task<> DoShowAnimation() override { return engine::Task<>::From(); }
  engine::Task<> DoHideAnimation() override { return engine::Task<>::From(); }
};

class NoHud : public Unseen<IHUD> {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<NoHud>().Base<AUIView>(); }
};

// Holds the pause token from Activate to Deactivate, so the simulation already stands still when
// onRunEnded is called.
class EndOfRun : public Unseen<APageView<EndGamePageConfig>> {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<EndOfRun>().Base<AUIView>(); }

 protected:
  engine::Task<bool> Activate() override {
    _pause = GetService<SimulationService>()->Pause();
    return engine::Task<bool>::From(true);
  }
  void OnShowEnded() override { Answers().onRunEnded(*config); }
  void Deactivate() override {
    // The member is emptied before the token is disposed, so a second Deactivate finds nothing to
    // release.
    if (_pause) std::exchange(_pause, {})->Dispose();
  }

 private:
  engine::Ptr<IToken> _pause;
};

// Passes on the offered boxes first and closes after, so the choice is made while the popup is
// still open.
class LevelUp : public Unseen<APopupView<UpgradePopupConfig, bool>> {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<LevelUp>().Base<AUIView>(); }

 protected:
  void OnShowEnded() override {
    Answers().onLevelUp(config->boxIds);
    Close();
  }
};

class Unread : public Unseen<APopupView<AAssetConfig, bool>> {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Unread>().Base<AUIView>(); }

 protected:
  void OnShowEnded() override { Close(); }
};

}  // namespace

void AnswerScreens(ScreenAnswers answers) {
  Answers() = std::move(answers);
  RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
  RewardHelper::SetPopup([](const Reward&) {});
  engine::TypeRegistry::Current().Add<NoHud, EndOfRun, LevelUp, Unread>();
  engine::Content& content = engine::Content::Current();
  content.Mount(engine::Content::ProjectFolder().parent_path() / "src/autoplayer/content");
  // The addresses stay those the game asks for; only what they lead to changes. Two of them share
  // NoHud and two share Unread.
  content.SetAddress("GameplayHud", "autoplayer/NoHud");
  content.SetAddress("StageInfoPopup", "autoplayer/NoHud");
  content.SetAddress("EndGamePage", "autoplayer/EndOfRun");
  content.SetAddress("UpgradePopup", "autoplayer/LevelUp");
  content.SetAddress("NewChapterPopup", "autoplayer/Unread");
  content.SetAddress("FinalePopup", "autoplayer/Unread");
}

}  // namespace vantor

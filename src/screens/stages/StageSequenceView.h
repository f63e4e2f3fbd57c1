#pragma once

#include "core/services/ServicesManager.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/scene/AuthoredEvent.h"
#include "progress/chapters/StagesService.h"

namespace engine {
class Label;
}

namespace vantor {

// Names the stage where the player was, and the one where he goes.
class StageSequenceView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // By default the player has seen all that he has won from now on, and gets the rewards of the chapters behind him.
  void Initialize();

  void ShowTransition() { _OnTransitionFinished.Raise(); }  // for the end of an authored animation

 private:
  bool _markActiveAsShownOnStart = true;
  engine::Ref<engine::Label> _stageNameText, _nextStageNameText, _chapterNameText, _nextChapterNameText;
  engine::AuthoredEvent<> _OnTransitionFinished;
  CachedService<StagesService> _stagesService;
};

// One stage on the way, which plays a clip for its state and for a change of it.
class StageSequenceWaypoint : public engine::Component {
 public:
  struct InstantFeedback {
    static void Describe(engine::TypeBuilder& type);
    EStageState state = EStageState::Unknown;
    engine::Ptr<engine::AnimationClip> clip;
  };
  struct TransitionFeedback {
    static void Describe(engine::TypeBuilder& type);
    EStageState from = EStageState::Unknown, to = EStageState::Unknown;
    engine::Ptr<engine::AnimationClip> clip;
  };
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override { _animation = Get<engine::ClipPlayer>(); }

  void Initialize(std::string chapterId, std::string stageId);
  void Show(EStageVisibility visibility);
  // Whether the player hasn't seen yet what has become of it.
  bool HasUnshownChanges() const;
  engine::Task<> ShowWithTransition();
  // Ends with the clip. Without one, and while it is inactive, it ends at once.
  engine::Task<> SetStateVisual(EStageState previousState, EStageState state);

 private:
  EStageState State(EStageVisibility visibility) const {
    return _stagesService->GetStageState(_chapterId, _stageId, visibility);
  }
  engine::Ptr<engine::AnimationClip> GetClip(EStageState previousState, EStageState nextState) const;

  std::vector<InstantFeedback> _instantFeedbacks;
  std::vector<TransitionFeedback> _transitionFeedbacks;
  CachedService<StagesService> _stagesService;
  engine::Ref<engine::ClipPlayer> _animation;
  std::string _chapterId, _stageId;
};

}  // namespace vantor

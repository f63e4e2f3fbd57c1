/*
 * Shows how far the player has come by comparing two answers of StagesService for a stage: what he
 * was last shown, and what is actually so. StageSequenceView writes the names of both stages into
 * its labels. StageSequenceWaypoint stands for one stage, given by its ids, and turns its state or
 * a change of it into a clip. Initialize has to give a waypoint its ids before it is shown or
 * asked for changes.
 */
#include "screens/stages/StageSequenceView.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "engine/interface/Label.h"
#include "engine/motion/AnimationClip.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void StageSequenceView::Describe(engine::TypeBuilder& type) {
  type.Class<StageSequenceView>("Game.Meta.Stages.StageSequenceView")
      .Base<Component>()
      .Field("_markActiveAsShownOnStart", &StageSequenceView::_markActiveAsShownOnStart)
      .Field("_stageNameText", &StageSequenceView::_stageNameText)
      .Field("_nextStageNameText", &StageSequenceView::_nextStageNameText)
      .Field("_chapterNameText", &StageSequenceView::_chapterNameText)
      .Field("_nextChapterNameText", &StageSequenceView::_nextChapterNameText)
      .Field("_OnTransitionFinished", &StageSequenceView::_OnTransitionFinished)
      .Operation("ShowTransition", &StageSequenceView::ShowTransition);
}

void StageSequenceView::Initialize() {
  // The mark comes before both reads, so the labels get what the service answers with the mark
  // already made.
  if (_markActiveAsShownOnStart) _stagesService->MarkActualStageAsShown();
  const StageInfo shown = _stagesService->GetCurrentStage(EStageVisibility::Shown);
  const StageInfo actual = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  // Each label may be missing, and its name is then skipped.
  const auto write = [](const engine::Ref<engine::Label>& label, const std::string& name) {
    if (label) label->SetText(name);
  };
  write(_stageNameText, shown.config->name);
  write(_chapterNameText, shown.chapterConfig->name);
  write(_nextStageNameText, actual.config->name);
  write(_nextChapterNameText, actual.chapterConfig->name);
}

void StageSequenceWaypoint::InstantFeedback::Describe(engine::TypeBuilder& type) {
  type.Class<InstantFeedback>("Game.Meta.Stages.StageSequenceWaypoint.InstantFeedback")
      .Field("state", &InstantFeedback::state)
      .Field("clip", &InstantFeedback::clip);
}

void StageSequenceWaypoint::TransitionFeedback::Describe(engine::TypeBuilder& type) {
  type.Class<TransitionFeedback>("Game.Meta.Stages.StageSequenceWaypoint.TransitionFeedback")
      .Field("from", &TransitionFeedback::from)
      .Field("to", &TransitionFeedback::to)
      .Field("clip", &TransitionFeedback::clip);
}

void StageSequenceWaypoint::Describe(engine::TypeBuilder& type) {
  // OnWake takes the ClipPlayer from the same object, and SetStateVisual uses it without a check.
  type.Class<StageSequenceWaypoint>("Game.Meta.Stages.StageSequenceWaypoint")
      .Base<Component>()
      .Requires<engine::ClipPlayer>()
      .Field("_instantFeedbacks", &StageSequenceWaypoint::_instantFeedbacks)
      .Field("_transitionFeedbacks", &StageSequenceWaypoint::_transitionFeedbacks);
}

void StageSequenceWaypoint::Initialize(std::string chapterId, std::string stageId) {
  // Until this has run, both ids are empty and State asks the service with empty ones.
  _chapterId = std::move(chapterId);
  _stageId = std::move(stageId);
}

void StageSequenceWaypoint::Show(EStageVisibility visibility) {
  if (!IsActiveAndEnabled()) return;
  const EStageState state = State(visibility);
  // The same state twice means no change, so GetClip passes over the transitions and takes the
  // clip of the state itself. Nobody waits for its end here.
  SetStateVisual(state, state).Forget();
}

bool StageSequenceWaypoint::HasUnshownChanges() const {
  // Compares states and not stages, so progress elsewhere counts only when it alters the state of
  // this one.
  return State(EStageVisibility::Shown) != State(EStageVisibility::Actual);
}

engine::Task<> StageSequenceWaypoint::ShowWithTransition() {
  const EStageState shown = State(EStageVisibility::Shown), actual = State(EStageVisibility::Actual);
  // The old state is played to its end first, so that the change starts from the right picture.
  // When both states are equal, the second call plays the clip of that state once more.
  co_await SetStateVisual(shown, shown);
  co_await SetStateVisual(shown, actual);
}

engine::Task<> StageSequenceWaypoint::SetStateVisual(EStageState previousState, EStageState state) {
  // An inactive waypoint gets no clip, which leads to the same early end as a state that has none.
  const auto clip = IsActiveAndEnabled() ? GetClip(previousState, state) : engine::Ptr<engine::AnimationClip>();
  if (!clip) return engine::Task<>::From();
  // Every clip goes in under the one name that is played next, so it has to be added before each
  // PlayAsync.
  _animation->AddClip(clip, "State");
  return _animation->PlayAsync("State");
}

engine::Ptr<engine::AnimationClip> StageSequenceWaypoint::GetClip(EStageState previousState,
                                                                  EStageState nextState) const {
  // A transition must fit on both sides, and the first fitting entry wins. With entries A to B and
  // B to C, a change from A to C finds neither and falls back to the instant clip of C. An entry
  // with equal sides is never taken.
  const auto change = std::ranges::find_if(_transitionFeedbacks, [&](const TransitionFeedback& feedback) {
    return previousState != nextState && feedback.from == previousState && feedback.to == nextState;
  });
  // A fitting entry without a clip gives none, and the instant clip isn't tried in its place.
  if (change != _transitionFeedbacks.end()) return change->clip;
  const auto state = std::ranges::find(_instantFeedbacks, nextState, &InstantFeedback::state);
  return state != _instantFeedbacks.end() ? state->clip : engine::Ptr<engine::AnimationClip>();
}

}  // namespace vantor

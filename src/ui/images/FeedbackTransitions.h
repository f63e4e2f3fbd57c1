#pragma once

#include <vector>

#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"

namespace vantor {

// Which feedback player belongs to a state, or to the change from one to another. A field of components with states T.
template <class T>
class FeedbackTransitions {
 public:
  using Player = engine::Ref<engine::FeedbackPlayer>;
  struct InstantFeedback {
    static void Describe(engine::TypeBuilder& type) {
      type.Class<InstantFeedback>()
          .Field("state", &InstantFeedback::state)
          .Field("feedback", &InstantFeedback::feedback);
    }
    T state{};
    Player feedback;
  };
  struct TransitionFeedback {
    static void Describe(engine::TypeBuilder& type) {
      type.Class<TransitionFeedback>()
          .Field("from", &TransitionFeedback::from)
          .Field("to", &TransitionFeedback::to)
          .Field("feedback", &TransitionFeedback::feedback);
    }
    T from{}, to{};
    Player feedback;
  };
  static void Describe(engine::TypeBuilder& type) {
    type.Class<FeedbackTransitions>()
        .Field("_instantFeedbacks", &FeedbackTransitions::instantFeedbacks)
        .Field("_transitionFeedbacks", &FeedbackTransitions::transitionFeedbacks);
  }

  // That of the change, or else of the new state; none when there is neither. The first entry counts.
  Player GetFeedback(T previousState, T nextState) const {
    if (previousState != nextState) {
      for (const TransitionFeedback& each : transitionFeedbacks) {
        if (each.from == previousState && each.to == nextState) return each.feedback;
      }
    }
    for (const InstantFeedback& each : instantFeedbacks) {
      if (each.state == nextState) return each.feedback;
    }
    return {};
  }
  Player GetFeedback(T state) const { return GetFeedback(state, state); }

  std::vector<InstantFeedback> instantFeedbacks;
  std::vector<TransitionFeedback> transitionFeedbacks;
};

}  // namespace vantor

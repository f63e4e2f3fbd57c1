/*
 * Makes the motion types known to the current type registry, then ties two file endings to the
 * content types among them.
 */
#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/motion/Feedbacks.h"

namespace engine {

void RegisterMotionTypes() {
  TypeRegistry::Current()
      .Add<AnimationClip, ClipPlayer, AnimatorGraph, AnimatorBehaviour, Animator, FeedbackPlayer, PropertyFeedback,
           ShakeFeedback, ColorFeedback, EventFeedback>();
  // Both types tied here have been added above.
  Content& content = Content::Current();
  content.AddKind(".clip.json", TypeInfoOf<AnimationClip>());
  content.AddKind(".animator.json", TypeInfoOf<AnimatorGraph>());
}

}  // namespace engine

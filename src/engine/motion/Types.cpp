#include "engine/motion/Types.h"

#include "engine/content/Content.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"

namespace engine {

void RegisterMotionTypes() {
  TypeRegistry::Current().Add<AnimationClip, ClipPlayer, AnimatorGraph, AnimatorBehaviour, Animator>();
  Content& content = Content::Current();
  content.AddKind(".clip.json", TypeInfoOf<AnimationClip>());
  content.AddKind(".animator.json", TypeInfoOf<AnimatorGraph>());
}

}  // namespace engine

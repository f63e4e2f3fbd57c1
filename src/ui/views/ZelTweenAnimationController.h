#pragma once

#include "ui/components/ZelTweenSequence.h"
#include "ui/views/AAnimationController.h"

namespace vantor {

// Moves the view by two authored sequences. It becomes visible before the first and invisible after the second.
class ZelTweenAnimationController : public AAnimationController {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> Show(engine::Ref<AUIView> view) override;
  engine::Task<> Hide(engine::Ref<AUIView> view) override;

 private:
  ZelTweenSequence ShowSequence, HideSequence;
};

}  // namespace vantor

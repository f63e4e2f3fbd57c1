/*
 * Puts the components and the config of the picture widgets into the current type registry.
 * ADualStateView, on which the views with two looks build, isn't among them.
 */
#include "engine/types/Type.h"
#include "ui/images/AddressableImage.h"
#include "ui/images/AddressableImageConfig.h"
#include "ui/images/CountableResourcePlate.h"
#include "ui/images/DualStateViews.h"

namespace vantor {

void RegisterUiImagesTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<AddressableImage, AddressableImageConfig, CountableResourcePlate>();
  types.Add<DualStateViewSimple, DualStateViewAnimation, DualStateViewAnimator, DualStateViewZelTween>();
  types.Add<DualStateViewMMFPlayer, DualStateViewCombined, PressReleaseDualStateFeedback>();
}

}  // namespace vantor

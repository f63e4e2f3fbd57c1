#include "ui/components/Types.h"

#include "ui/components/ButtonView.h"
#include "ui/components/InputBlockerService.h"
#include "ui/components/ProgressBarView.h"
#include "ui/components/SafeAreaContainer.h"
#include "ui/components/UICulling.h"
#include "ui/components/ZelTweenerComponent.h"

void Zelkor::RegisterUiComponentsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<UI::ButtonView, UI::ProgressBarView, UI::PercentProgressBarView, UI::TextualProgressBarView>();
  types.Add<UI::UICulling, UI::Tweening::ZelTweenerComponent, SafeArea::SimpleSafeAreaContainer>();
  types.Add<Game::Core::InputBlockerService>();
}

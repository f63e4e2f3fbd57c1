/*
 * Registers the component's fields and its Play and Stop operations, and starts the step whenever
 * the component is enabled, unless _showOnEnable is off.
 */
#include "ui/components/ZelTweenerComponent.h"

#include "engine/types/Describe.h"

namespace vantor {

void ZelTweenerComponent::Describe(engine::TypeBuilder& type) {
  type.Class<ZelTweenerComponent>("Zelkor.UI.Tweening.ZelTweenerComponent")
      .Base<engine::Component>()
      .Field("_data", &ZelTweenerComponent::_data)
      .Field("_showOnEnable", &ZelTweenerComponent::_showOnEnable)
      .Operation("Play", &ZelTweenerComponent::Play)
      .Operation("Stop", &ZelTweenerComponent::Stop);
}

void ZelTweenerComponent::OnEnable() {
  if (_showOnEnable) Play();
}

}  // namespace vantor

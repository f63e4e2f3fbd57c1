/*
 * Turns changes of an entity's base health into numbers over its head. A change is added to a
 * label that still counts for the same type, or a new label is fetched, which may take a while, so
 * Show checks the entity's life and the labels again after its wait. Labels that fade stay in the
 * list and hold their lane until they are back in the pool. Init and Clear enclose one life of the
 * entity.
 */
#include "entities/look/DamageLabelContainer.h"

#include <algorithm>

#include "core/objects/TransformHelper.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;

void DamageLabelContainer::Describe(engine::TypeBuilder& type) {
  type.Class<DamageLabelContainer>()
      .Base<Component>()
      .Field("_damageLabelAddressable", &DamageLabelContainer::_damageLabelAddressable)
      .Field("_defaultType", &DamageLabelContainer::_defaultType)
      .Field("_healType", &DamageLabelContainer::_healType)
      .Field("_labelParent", &DamageLabelContainer::_labelParent)
      .Option("Required")
      .Field("_laneHeight", &DamageLabelContainer::_laneHeight);
}

void DamageLabelContainer::Init(EntityController& controller) {
  _controller = VersionedEntityController(controller);
  controller.Model().Parameters().Subscribe(EntityParameters::CURRENT_HEALTH,
                                            {this, &DamageLabelContainer::OnHealthChanged});
}

void DamageLabelContainer::Clear() {
  // A Show that still waits compares this count with the one it started with, and gives its label
  // back instead of putting it over the entity's next life.
  ++_life;
  if (_controller) {
    _controller->Model().Parameters().Unsubscribe(EntityParameters::CURRENT_HEALTH,
                                                  {this, &DamageLabelContainer::OnHealthChanged});
  }
  while (!_labels.empty()) {
    const Taken taken = std::move(_labels.back());
    _labels.pop_back();
    // A label that went back on its own may already serve somebody else, so only one with the same
    // use count is released.
    if (taken.IsOurs()) taken.label->Release();
  }
}

void DamageLabelContainer::OnHealthChanged(const EntityParameterDTO& change) {
  if (!_controller || !_controller->Enabled() || change.sourceInfo.suppressFeedback) return;
  const float delta = change.baseValue - change.previousBaseValue;
  if (delta == 0) return;
  const Ptr<ElementaryDamageType>& type = change.sourceInfo.elementaryType;
  // A gain counts as healing whatever type the change carries. From 100 to 88 gives -12 under the
  // change's own type, or under the default one when it has none.
  Show(delta > 0 ? _healType : type ? type : _defaultType, delta).Forget();
}

DamageLabel* DamageLabelContainer::Find(const Ptr<ElementaryDamageType>& type) const {
  const auto found = std::ranges::find_if(_labels, [&](const Taken& taken) {
    return taken.IsOurs() && !taken.label->Detached() && taken.label->Type() == type;
  });
  return found != _labels.end() ? found->label.Get() : nullptr;
}

engine::Task<> DamageLabelContainer::Show(Ptr<ElementaryDamageType> type, float delta) {
  if (DamageLabel* present = Find(type)) co_return present->AddValue(delta);
  const uint32_t life = _life;
  const Ref<DamageLabelContainer> self(this);
  const Ref<engine::SceneObject> object = co_await _damageLabelAddressable.TryGet({}, {});
  const Ref<DamageLabel> label = object ? object->Get<DamageLabel>() : Ref<DamageLabel>();
  if (!label) co_return;
  // The entity's life may be over by now, or another hit has brought a label meanwhile.
  DamageLabel* present = self && life == _life ? Find(type) : nullptr;
  if (!self || life != _life || present != nullptr) {
    label->Release();
    if (present != nullptr) present->AddValue(delta);
    co_return;
  }
  label->Transform().SetParent(_labelParent.Get());
  ResetLocalTransform(label->Transform());
  label->Init(type, _controller);
  // This frees the lanes of labels that went back to the pool, and lets ResortLabels use each
  // label without a check.
  std::erase_if(_labels, [](const Taken& taken) { return !taken.IsOurs(); });
  const int lane = FreeLane();
  _labels.push_back({label, label->Uses(), lane});
  label->Transform().SetLocalPosition({0, static_cast<float>(lane) * _laneHeight, 0});
  ResortLabels();
  label->AddValue(delta);
}

int DamageLabelContainer::FreeLane() const {
  // The lowest lane that nobody holds: with 0 and 2 taken it is 1.
  int lane = 0;
  while (std::ranges::find(_labels, lane, &Taken::lane) != _labels.end()) ++lane;
  return lane;
}

void DamageLabelContainer::ResortLabels() {
  const auto priority = [](const Taken& taken) { return taken.label->Type() ? taken.label->Type()->Priority() : 0; };
  std::ranges::sort(_labels, [&](const Taken& a, const Taken& b) {
    // Lower priority comes first, then the older label; a label without a type counts as 0.
    return std::pair(priority(a), a.label->CreationTime()) < std::pair(priority(b), b.label->CreationTime());
  });
  int place = 0;
  for (const Taken& taken : _labels) {
    if (!taken.label->Detached()) taken.label->Transform().SetSiblingIndex(place++);
  }
}

}  // namespace vantor

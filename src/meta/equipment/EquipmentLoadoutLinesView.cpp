/*
 * Turns the rarities of an item's config into lines of text and shows them, unlocked up to the
 * item's own rarity and locked above it. GetLoadoutEntities walks the rarities from low to high,
 * drops what was just told, and sorts the rest by rarity and priority. Init then hands each entry
 * to a line, making more lines when there are too few and hiding those left over.
 */
#include "meta/equipment/EquipmentLoadoutLinesView.h"

#include <algorithm>
#include <map>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentItem.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

namespace {

// Within a rarity. Levels of wagons, perks and the like follow.
constexpr int kStartingLoadoutPriority = -3, kInitialConditionPriority = -2, kSpawnablePriority = -1;

// Higher rarities repeat what the lower ones bring. It is told once.
bool IsNews(std::string& last, const std::string& description) {
  // An empty text leaves the last one in place, so "A", "", "A" is told once. The comparison goes
  // back one text and no further: in "A", "B", "A" the second "A" is news again.
  if (description.empty() || description == last) return false;
  last = description;
  return true;
}

}  // namespace

void EquipmentLoadoutLineView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentLoadoutLineView>("Game.Meta.Equipment.UI.EquipmentLoadoutLineView")
      .Base<Component>()
      .Field("_unlockedIcon", &EquipmentLoadoutLineView::_unlockedIcon)
      .Option("Required")
      .Field("_lockedIcon", &EquipmentLoadoutLineView::_lockedIcon)
      .Option("Required")
      .Field("_unlockedDescription", &EquipmentLoadoutLineView::_unlockedDescription)
      .Option("Required")
      .Field("_lockedDescription", &EquipmentLoadoutLineView::_lockedDescription)
      .Option("Required")
      .Field("_stylizer", &EquipmentLoadoutLineView::_stylizer)
      .Option("Required");
}

void EquipmentLoadoutLineView::Init(const LoadoutEntity& entity) {
  // The style is that of the rarity which brings the line, not that of the item, so lines of one
  // item can differ in style.
  _stylizer->ApplyStyle(entity.rarity->styleId);
  _unlockedIcon->SetActive(entity.isUnlocked);
  _lockedIcon->SetActive(!entity.isUnlocked);
  _unlockedDescription->Owner().SetActive(entity.isUnlocked);
  _lockedDescription->Owner().SetActive(!entity.isUnlocked);
  (entity.isUnlocked ? _unlockedDescription : _lockedDescription)->SetText(entity.description);
}

void EquipmentLoadoutLinesView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentLoadoutLinesView>("Game.Meta.Equipment.UI.EquipmentLoadoutLinesView")
      .Base<Component>()
      .Field("_loadoutLineContainer", &EquipmentLoadoutLinesView::_loadoutLineContainer)
      .Option("Required")
      .Field("_loadoutLinePrefab", &EquipmentLoadoutLinesView::_loadoutLinePrefab)
      .Option("Required");
}

EquipmentLoadoutLinesView::LoadoutEntities EquipmentLoadoutLinesView::GetLoadoutEntities(const EquipmentItem& item) {
  const GameConfigDTO& config = GetService<GameConfigService>()->GameConfig();
  LoadoutEntities entities;
  std::string lastSpawnable;
  std::map<std::string, std::string> lastDescriptions;  // by entity
  std::vector<std::pair<const EquipmentRarityConfigDTO*, const EquipmentItemRarityConfigDTO*>> rarities;
  for (const EquipmentItemRarityConfigDTO& embedded : item.Config().rarities) {
    // A rarity that the game config doesn't know is left out, along with all that it would bring.
    const EquipmentRarityConfigDTO* rarity = config.equipment.GetRarityById(embedded.rarityId);
    if (rarity != nullptr) rarities.emplace_back(rarity, &embedded);
  }
  // IsNews compares with what a lower rarity told, so the walk has to go upwards, whatever order
  // the config lists them in.
  std::ranges::stable_sort(rarities, {}, [](const auto& entry) { return entry.first->order; });
  for (const auto& [rarity, embedded] : rarities) {
    const auto add = [&](const std::string& description, int priority) {
      if (description.empty()) return;
      // An item of order 2 has the lines of orders 0 to 2 unlocked, and those of order 3 locked.
      entities.push_back({rarity, item.Rarity().order >= rarity->order, description, priority});
    };
    add(embedded->startingLoadoutDescription, kStartingLoadoutPriority);
    add(embedded->initialCondition.description, kInitialConditionPriority);
    const std::string& spawnable = embedded->spawnable.description;
    // The id is checked first, so that a spawnable without one doesn't change what counts as told
    // last.
    if (!embedded->spawnable.id.empty() && IsNews(lastSpawnable, spawnable)) add(spawnable, kSpawnablePriority);
    for (size_t i = 0; i < embedded->loadouts.size(); ++i) {
      const LoadoutConfigDTO& loadout = embedded->loadouts[i];
      // The starting loadout is already covered by its own description, if there is one. Without
      // that it gets a line like the others.
      const bool isTold = loadout.isStartingLoadout && !embedded->startingLoadoutDescription.empty();
      if (loadout.isHidden || isTold) continue;
      const ILoadoutConfig* entity = config.combat.GetLoadoutById(loadout.entityId);
      // A custom description wins over the entity's own. If the entity is unknown and there is no
      // custom text, the result is empty and IsNews drops it.
      const std::string description =
          !loadout.customDescription.empty() || entity == nullptr ? loadout.customDescription : entity->description;
      // The priority is the place in the config's list, from 0 on, which puts these lines behind
      // the three negative priorities. A skipped loadout leaves a gap in the numbers, which
      // doesn't matter for sorting.
      if (IsNews(lastDescriptions[loadout.entityId], description)) add(description, static_cast<int>(i));
    }
  }
  std::ranges::stable_sort(entities, {},
                           [](const auto& entity) { return std::pair(entity.rarity->order, entity.priority); });
  return entities;
}

void EquipmentLoadoutLinesView::Init(const EquipmentItem& item) {
  const LoadoutEntities entities = GetLoadoutEntities(item);
  _loadoutLineContainer->Owner().SetActive(!entities.empty());
  // Lines are kept for the next item. After one with five entries, an item with two uses the first
  // two lines and the loop below hides the other three.
  while (_loadoutLines.size() < entities.size()) {
    _loadoutLines.push_back(engine::SceneObject::Instantiate(*_loadoutLinePrefab, _loadoutLineContainer.Get()));
  }
  for (size_t i = 0; i < _loadoutLines.size(); ++i) {
    _loadoutLines[i]->Owner().SetActive(i < entities.size());
    if (i < entities.size()) _loadoutLines[i]->Init(entities[i]);
  }
}

}  // namespace vantor

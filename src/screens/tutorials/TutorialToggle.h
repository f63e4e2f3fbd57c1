/*
 * Declares objects whose visibility follows the saved tutorial progress, and the map that finds
 * them by tag.
 */
#pragma once

#include <map>
#include <vector>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace vantor {

class TutorialService;

// An object that a tutorial switches on or off, once and for all.
class TutorialToggle : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& Tag() const noexcept { return _tag; }
  // Only stores the tag, so it belongs before Init: a toggle already entered in the map stays
  // under its earlier tag.
  void SetTag(std::string tagToSet) { _tag = std::move(tagToSet); }

  void Init();
  void Toggle();

  void OnWake() override { Init(); }
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void Show(bool isSwitched);

  std::string _tag;
  bool _toggleOn = true;  // how it is once it's switched
  CachedService<TutorialService> _tutorialService;
  engine::Subscription _skips;
  // Set once the toggle is in the map; OnDestroy takes it out only then.
  bool _isInit = false;
};

// Several toggles may share a tag, so each tag has a list, which stays in the map even when it's
// empty.
class TutorialSharedData {
 public:
  using Toggles = std::map<std::string, std::vector<engine::Ref<TutorialToggle>>>;
  static const Toggles& TutorialTogglesMap() { return Map(); }
  static void RegisterTutorialToggle(TutorialToggle& tutorialToggle);
  static void UnregisterTutorialToggle(const TutorialToggle& tutorialToggle);

 private:
  static Toggles& Map();
};

}  // namespace vantor

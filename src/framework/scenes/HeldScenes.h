#pragma once

#include "engine/scene/Scene.h"

namespace vantor {

// The scenes that somebody loaded, from the begin of their load to their end. One of them can be persistent: it stays
// when the others are switched.
class HeldScenes : public engine::Shared {
 public:
  HeldScenes();

  // Loads with the function, and holds the scene once it is there. One that isn't additive takes the place of all but
  // the persistent one.
  using Start = std::function<engine::Ptr<engine::SceneLoading>(bool additive)>;
  engine::Task<> Load(Start start, bool additive, bool setActive);
  // One that is still on its way in is forgotten; whoever loads it ends it when it has come.
  engine::Task<> Unload(engine::Ptr<engine::Scene> scene);

  void Add(engine::Ptr<engine::Scene> scene) { _scenes.push_back(std::move(scene)); }
  void Remove(const engine::Ptr<engine::Scene>& scene);
  engine::Ptr<engine::Scene> Find(std::string_view name) const;
  std::vector<engine::Ptr<engine::Scene>> AllButPersistent() const;
  void Clear();

  // One that is held, or the active scene when that may be somebody else's. For another it does nothing, after a word
  // to the log.
  void SetPersistent(const std::string& name, bool mayAdopt = true);
  const engine::Ptr<engine::Scene>& Persistent() const { return _persistent; }  // none when none is set
  bool IsPersistent(std::string_view name) const;                               // whatever the letter case
  // Moves a root to the persistent scene. Without one it does nothing, after a word to the log.
  void Persist(engine::SceneObject& object) const;

 private:
  std::vector<engine::Ptr<engine::Scene>> _scenes;
  engine::Ptr<engine::Scene> _persistent;
};

// The roots that come to a scene from now on. They belong to whatever is being loaded meanwhile.
class LateRoots {
 public:
  explicit LateRoots(engine::Ptr<engine::Scene> scene);
  void MoveTo(const engine::Ptr<engine::Scene>& scene) const;

 private:
  engine::Ptr<engine::Scene> _scene;
  std::vector<int> _early;  // instance ids
};

}  // namespace vantor

#pragma once

#include "engine/content/AssetReference.h"
#include "engine/scene/Component.h"

namespace vantor {

// On the root of a template whose objects come from a pool and go back there.
class APoolable : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The object's own template, by which it finds its pool.
  const engine::AssetReference& AssetReference() const noexcept { return _assetReference; }
  void SetAssetReference(engine::AssetReference reference) { _assetReference = std::move(reference); }

  // Goes back to its pool, once until it is handed out again. In a scene without pools it stays as it is.
  virtual void Release();
  // Its user needs it no longer. Objects that have something to finish go back when they have.
  virtual void LetGo() { Release(); }

  // Called by the pools, when it is handed out and when it is taken back.
  virtual void OnGet() { _released = false; }
  virtual void OnRelease();

  // Since it was taken back, until it is handed out again.
  bool IsReleased() const noexcept { return _released; }

 private:
  engine::AssetReference _assetReference;
  bool _released = false;
};

}  // namespace vantor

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
  virtual void OnGet() {
    _state = State::HandedOut;
    ++_uses;
  }
  virtual void OnRelease();

  // Between the two. One that was never in a pool is neither.
  bool IsHandedOut() const noexcept { return _state == State::HandedOut; }
  bool IsReleased() const noexcept { return _state == State::Released; }
  // How often it was handed out, by which a user sees that it is no longer his.
  uint32_t Uses() const noexcept { return _uses; }

 private:
  enum class State : uint8_t { New, HandedOut, Released };

  engine::AssetReference _assetReference;
  State _state = State::New;
  uint32_t _uses = 0;
};

}  // namespace vantor

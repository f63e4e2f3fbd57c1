#pragma once

#include "engine/content/AssetLoader.h"

namespace vantor {

// Holds what was loaded for its object, and gives it back when the object is destroyed.
class RequesterReleaser : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // In place of OnDestroy, which doesn't come to objects that never were active.
  ~RequesterReleaser() override;

  void AddHandler(engine::Ptr<engine::AssetLoad> handle) { handles.push_back(std::move(handle)); }

 private:
  std::vector<engine::Ptr<engine::AssetLoad>> handles;
};

}  // namespace vantor

#pragma once

#include "engine/interface/MeshEffects.h"

namespace vantor {

// Shows a graphic greyer, tinted or brightened: what can't be used, what is chosen, what was just hit.
class UIUberParameters : public engine::MeshEffect {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Amounts from 0 to 1.
  float Grayscale() const noexcept { return _grayscale; }
  void SetGrayscale(float grayscale) { Set(_grayscale, grayscale); }
  float Tint() const noexcept { return _tint; }
  void SetTint(float tint) { Set(_tint, tint); }
  engine::Color TintColor() const noexcept { return _tintColor; }
  void SetTintColor(engine::Color color) { Set(_tintColor, color); }
  float Dodge() const noexcept { return _dodge; }
  void SetDodge(float dodge) { Set(_dodge, dodge); }
  engine::Color DodgeColor() const noexcept { return _dodgeColor; }
  void SetDodgeColor(engine::Color color) { Set(_dodgeColor, color); }

  void ModifyMesh(engine::GraphicMesh& mesh) override;

 private:
  float _grayscale = 0, _tint = 0, _dodge = 0;
  engine::Color _tintColor = engine::kWhite, _dodgeColor = engine::kWhite;
};

}  // namespace vantor

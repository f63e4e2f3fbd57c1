#pragma once

#include "engine/content/LayerMask.h"
#include "engine/picture/Material.h"
#include "engine/picture/RenderFeature.h"
#include "engine/scene/Component.h"

namespace vantor {

class PlayerSilhouetteToken;

// What shows the player's train behind things that hide it. It is drawn while a token is switched on somewhere.
class PlayerSilhouetteSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  void RegisterToken(PlayerSilhouetteToken& token);
  void UnregisterToken(PlayerSilhouetteToken& token);

 private:
  void AddFeatures();
  void ChangeOverlayVisibility(bool isVisible);

  std::vector<engine::Ptr<engine::RenderFeature>> _rendererFeatures;
  std::vector<engine::Ref<PlayerSilhouetteToken>> _tokens;
};

class PlayerSilhouetteToken : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ptr<PlayerSilhouetteSO> _config;
};

// Hatches what is hidden of some layers in one colour.
class SilhouetteRenderFeature : public engine::RenderFeature {
 public:
  static void Describe(engine::TypeBuilder& type);
  static void RegisterShader();
  void AddPasses(const engine::Camera& camera, engine::RenderPasses& passes) override;

 private:
  void ApplyColor() { _material->SetColor("_BaseColor", _color); }

  engine::LayerMask _layers;
  engine::Color _color = engine::kWhite;
  const engine::Ptr<engine::Material> _material = engine::New<engine::Material>("Silhouette");
};

}  // namespace vantor

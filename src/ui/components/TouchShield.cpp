#include "ui/components/TouchShield.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/scene/Scene.h"
#include "ui/components/BackButton.h"

namespace vantor {

using namespace engine;

namespace {

constexpr int kBelowAds = 900;

}  // namespace

Subscription ShieldFromTouches() {
  const Ref<SceneObject> shield = SceneObject::CreateRect("TouchShield");
  SceneWorld::Current().KeepForever(*shield);
  shield->Add<Canvas>().SetSortingOrder(kBelowAds);
  shield->Add<BackButtonIgnore>();
  const Ref<SceneObject> area = SceneObject::CreateRect("Area", &shield->Transform());
  area->RectTransform()->SetAnchors({0, 0}, {1, 1});
  area->RectTransform()->SetSizeDelta({0, 0});
  area->Add<Image>().SetColor({0, 0, 0, 0});
  return Subscription([shield] {
    if (!shield) return;
    shield->SetActive(false);
    Destroy(shield);
  });
}

}  // namespace vantor

#pragma once

#include "engine/content/DataAsset.h"
#include "engine/motion/Tween.h"
#include "engine/picture/Light.h"
#include "engine/picture/RenderSettings.h"
#include "engine/scene/Component.h"

namespace vantor {

// What the air and the sun are like.
class Weather : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::RenderSettings air;
  engine::Color sunColor = engine::kWhite;
  float sunIntensity = 1;
};

// Lets one weather pass into another.
class WeatherChanger : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Change(int index);
  void OnEnable() override;

 private:
  std::vector<engine::Ptr<Weather>> _weathers;  // it begins with the first
  engine::Ref<engine::Light> _sun;
  engine::Tween _change;
};

}  // namespace vantor

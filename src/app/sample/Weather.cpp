/*
 * Fades the air and the sun from what they are now to a chosen weather. Change copies the present
 * values and starts a tween that blends them with those of the weather asset. It writes to the
 * current RenderSettings, which aren't the component's own.
 */
#include "app/sample/Weather.h"

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Weather::Describe(TypeBuilder& type) {
  type.Class<Weather>("Game.Sample.Weather")
      .Base<DataAsset>()
      .Field("air", &Weather::air)
      .Field("sunColor", &Weather::sunColor)
      .Field("sunIntensity", &Weather::sunIntensity);
}

void WeatherChanger::Describe(TypeBuilder& type) {
  type.Class<WeatherChanger>("Game.Sample.WeatherChanger")
      .Base<Component>()
      .Field("weathers", &WeatherChanger::_weathers)
      .Field("sun", &WeatherChanger::_sun)
      .Operation("Change", &WeatherChanger::Change, {"index"});
}

namespace {

// Blends field by field: fog that starts at 10 in a and at 30 in b starts at 15 for t = 0.25. A
// field left out here would fall back to its default during a fade.
RenderSettings Between(const RenderSettings& a, const RenderSettings& b, float t) {
  return {.fogColor = Lerp(a.fogColor, b.fogColor, t),
          .fogStartDistance = Lerp(a.fogStartDistance, b.fogStartDistance, t),
          .fogEndDistance = Lerp(a.fogEndDistance, b.fogEndDistance, t),
          .skyColor = Lerp(a.skyColor, b.skyColor, t),
          .ambientSky = Lerp(a.ambientSky, b.ambientSky, t),
          .ambientSide = Lerp(a.ambientSide, b.ambientSide, t),
          .ambientGround = Lerp(a.ambientGround, b.ambientGround, t),
          .ambientIntensity = Lerp(a.ambientIntensity, b.ambientIntensity, t)};
}

}  // namespace

void WeatherChanger::OnEnable() {
  Change(0);
  // Ends the fade at once, so the first weather is simply there.
  _change.Complete();
}

void WeatherChanger::Change(int index) {
  // With two weathers, -1 and 2 are ignored, and a fade under way goes on.
  if (index < 0 || index >= static_cast<int>(_weathers.size())) return;
  // Two fades at once would overwrite each other's values.
  _change.Kill();
  // The captures hold copies of the start values. If the sun is at 2 on its way from 1 to 3, a new
  // change starts from 2, without a jump.
  _change = TweenBetween(*this, 0.0f, 1.0f, 1.2f,
                         [to = _weathers[static_cast<size_t>(index)], sun = _sun, air = RenderSettings::Current(),
                          color = _sun->Color(), intensity = _sun->Intensity()](float t) {
                           RenderSettings::Current() = Between(air, to->air, t);
                           sun->SetColor(Lerp(color, to->sunColor, t));
                           sun->SetIntensity(Lerp(intensity, to->sunIntensity, t));
                         });
}

}  // namespace vantor

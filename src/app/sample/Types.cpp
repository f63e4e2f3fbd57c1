/*
 * Adds the sample's classes, controls and weather alike, to the type registry that is current when
 * it is called.
 */
#include "app/sample/Types.h"

#include "app/sample/Controls.h"
#include "app/sample/Framing.h"
#include "app/sample/Menu.h"
#include "app/sample/Popup.h"
#include "app/sample/Weather.h"

namespace vantor {

void RegisterAppSampleTypes() {
  engine::TypeRegistry::Current().Add<Framing, Menu, Popup, Springy, TextLinks, Weather, WeatherChanger>();
}

}  // namespace vantor

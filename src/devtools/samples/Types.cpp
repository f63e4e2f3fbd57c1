/*
 * Registers the sample views and their script with the type registry in one call.
 */
#include "devtools/samples/TestViews.h"
#include "devtools/samples/UIServiceTestScript.h"

namespace vantor {

void RegisterDevtoolsSamplesTypes() {
  engine::TypeRegistry::Current().Add<TestGamePage, TestMenuPage, TestPopup, TestPopupStack2, UIServiceTestScript>();
}

}  // namespace vantor

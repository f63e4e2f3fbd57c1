/*
 * Adds four list components to the type registry that is current when the call is made.
 */
#include "engine/types/Type.h"
#include "ui/lists/GridPooledScroller.h"
#include "ui/lists/LinearPooledScroller.h"
#include "ui/lists/RecyclingScrollList.h"
#include "ui/lists/ScrollList.h"

namespace vantor {

void RegisterUiListsTypes() {
  engine::TypeRegistry::Current().Add<LinearPooledScroller, GridPooledScroller, ScrollList, RecyclingScrollList>();
}

}  // namespace vantor

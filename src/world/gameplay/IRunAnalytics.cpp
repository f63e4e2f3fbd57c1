/*
 * Looks up the implementing service anew at each call, keeping nothing between calls.
 */
#include "world/gameplay/IRunAnalytics.h"

#include "core/services/Implementers.h"

namespace vantor {

engine::Ref<IRunAnalytics> IRunAnalytics::Find() { return engine::Ref(FindImplementer<IRunAnalytics>()); }

}  // namespace vantor

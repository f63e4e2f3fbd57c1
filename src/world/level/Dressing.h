#pragma once

#include "engine/base/Task.h"
#include "engine/scene/SceneObject.h"

namespace vantor {

// Dresses what lies in an object for the biome of the stage. There are no dresses yet.
inline engine::Task<> Dress(engine::Ref<engine::SceneObject> root) { return engine::Task<>::From(); }

}  // namespace vantor

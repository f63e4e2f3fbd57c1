#pragma once

#include <span>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {
class Label;
}

namespace vantor {

// In pixels.
bool IsPointerOverUI(engine::Vector2 screenPosition);
// Gives labels one font size: the largest with which each text fits, up to the largest maximum of them all. Absent ones
// are skipped, and a single label stays as it is.
void SyncTextSizes(std::span<const engine::Ref<engine::Label>> texts);

// Whether a button lies under the pointer, also below something else.
bool IsTouchOverUIObject();

}  // namespace vantor

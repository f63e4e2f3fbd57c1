/*
 * Reads a set of layers from one number or from a list and writes it as one number.
 */
#include "engine/content/LayerMask.h"

#include "engine/content/Content.h"
#include "engine/types/Json.h"

namespace engine {

bool ValueTypeFor<LayerMask>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  // Filled apart from `value`, which stays untouched when reading fails. Layers 0 and 3 give 1 | 8
  // = 9.
  LayerMask mask;
  if (const auto bits = from.Int()) {
    mask.bits = static_cast<uint32_t>(*bits);
  } else if (from.IsArray()) {
    for (const JsonValue element : from) {
      const int layer = Content::Current().LayerOf(element);
      if (layer < 0) {
        context.Problem(element, "There is no such layer.");
        return false;
      }
      mask.bits |= 1u << layer;
    }
  } else {
    context.Problem(from, "This is no " + Name() + ".");
    return false;
  }
  *static_cast<LayerMask*>(value) = mask;
  return true;
}

void ValueTypeFor<LayerMask>::Write(const void* value, JsonWriter& to) const {
  // Signed, so that all 32 bits come out as -1.
  to.Int(static_cast<int32_t>(static_cast<const LayerMask*>(value)->bits));
}

}  // namespace engine

/*
 * Evaluates colours over time from two separate key lists, and reads and writes them as JSON. The
 * constructors leave both lists ordered by time, which the lookup's binary search needs. Reading
 * gathers keys in local lists first and assigns the gradient only when all of them were good, so a
 * failure leaves the old value untouched.
 */
#include "engine/motion/Gradient.h"

#include <algorithm>

#include "engine/types/Json.h"

namespace engine {

namespace {

template <class T>
void Sort(std::vector<Gradient::Key<T>>& keys) {
  // Stable, so that keys with equal times keep the order in which they were given; At relies on
  // that order for hard steps.
  std::stable_sort(keys.begin(), keys.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
}

template <class T>
T At(const std::vector<Gradient::Key<T>>& keys, float time, T none) {
  if (keys.empty()) return none;
  // Finds the first key later than the time. With two keys at 0.5, a time of 0.5 takes the second
  // one's value, a hard step. The division below can't be by zero, since next is later than time
  // and the key before it isn't. For keys at 0.2 and 0.6, time 0.3 blends by 0.25.
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float at, const auto& key) { return at < key.time; });
  if (next == keys.begin()) return next->value;
  if (next == keys.end()) return next[-1].value;
  return Lerp(next[-1].value, next->value, (time - next[-1].time) / (next->time - next[-1].time));
}

}  // namespace

Gradient::Gradient(const std::vector<Color>& colors) {
  // Three colours get the times 0, 0.5 and 1. Counting at least two keeps the divisor at 1 for a
  // single colour, which then sits at 0.
  const float last = static_cast<float>(std::max<size_t>(colors.size(), 2) - 1);
  for (const Color& color : colors) {
    const float time = static_cast<float>(_colors.size()) / last;
    _colors.push_back({time, color});
    _alphas.push_back({time, color.a});
  }
}

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas)
    : _colors(std::move(colors)), _alphas(std::move(alphas)) {
  Sort(_colors);
  Sort(_alphas);
}

// The alpha of the colour keys is replaced here; without alpha keys the result is opaque.
Color Gradient::Evaluate(float time) const { return At(_colors, time, kWhite).WithAlpha(At(_alphas, time, 1.0f)); }

// --- as data ---

namespace {

template <class T>
bool ReadKeys(std::vector<Gradient::Key<T>>& keys, const JsonValue& from, ReadContext& context) {
  for (const JsonValue key : from) {
    const auto time = key[0].Double();
    if (!time || key.Size() != 2) {
      context.Problem(key, "A key of a gradient is a place and a value.");
      return false;
    }
    // The key is added first so that its value can be read in place; when that fails, the caller
    // drops the whole list.
    keys.push_back({static_cast<float>(*time), T{}});
    if (!TypeOf<T>().Read(&keys.back().value, key[1], context)) return false;
  }
  return true;
}

template <class T>
void WriteKeys(const char* name, const std::vector<Gradient::Key<T>>& keys, JsonWriter& to) {
  to.Key(name);
  to.BeginArray();
  for (const auto& key : keys) {
    to.BeginArray();
    to.Float(key.time);
    TypeOf<T>().Write(&key.value, to);
    to.EndArray();
  }
  to.EndArray();
}

}  // namespace

bool ValueTypeFor<Gradient>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  auto& gradient = *static_cast<Gradient*>(value);
  // The first entry alone decides between plain colours and keys with places.
  if (from.IsArray() && !from[0].IsArray()) {
    std::vector<Color> colors;
    if (!TypeOf<std::vector<Color>>().Read(&colors, from, context)) return false;
    gradient = Gradient(colors);
    return true;
  }
  std::vector<Gradient::ColorKey> colors;
  std::vector<Gradient::AlphaKey> alphas;
  if (from.IsArray()) {
    if (!ReadKeys(colors, from, context)) return false;
    // This form has no alphas of its own, so each colour's alpha becomes a key at the same time.
    for (const Gradient::ColorKey& key : colors) alphas.push_back({key.time, key.value.a});
  } else if (from.IsObject()) {
    if (!ReadKeys(colors, from["colors"], context) || !ReadKeys(alphas, from["alphas"], context)) return false;
  } else {
    context.Problem(from, "This is no gradient.");
    return false;
  }
  gradient = Gradient(std::move(colors), std::move(alphas));
  return true;
}

// Uses the object form for every gradient, as only that one can hold colour and alpha keys at
// different times.
void ValueTypeFor<Gradient>::Write(const void* value, JsonWriter& to) const {
  const auto& gradient = *static_cast<const Gradient*>(value);
  to.BeginObject();
  WriteKeys("colors", gradient.Colors(), to);
  WriteKeys("alphas", gradient.Alphas(), to);
  to.EndObject();
}

}  // namespace engine

#pragma once

#include <vector>

#include "engine/types/ValueTypes.h"

namespace engine {

// A colour over a value from 0 to 1; colour and alpha have keys of their own. White without keys. In data it is
//
//   ["#FF0000", "#0000FF00"]                                       evenly spread
//   [[0, "#FF0000"], [0.2, "#00FF00"], [1, "#0000FF"]]             with their places
//   {"colors": [[0, "#FF0000"], ...], "alphas": [[0, 1], [1, 0]]}
class Gradient {
 public:
  template <class T>
  struct Key {
    float time = 0;
    T value{};
    friend bool operator==(const Key&, const Key&) = default;
  };
  using ColorKey = Key<Color>;  // its alpha doesn't count
  using AlphaKey = Key<float>;

  Gradient() = default;
  // Evenly spread, with their alphas.
  explicit Gradient(const std::vector<Color>& colors);
  Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas);

  Color Evaluate(float time) const;
  const std::vector<ColorKey>& Colors() const noexcept { return _colors; }
  const std::vector<AlphaKey>& Alphas() const noexcept { return _alphas; }
  friend bool operator==(const Gradient&, const Gradient&) = default;

 private:
  std::vector<ColorKey> _colors;
  std::vector<AlphaKey> _alphas;
};

template <>
struct ValueTypeFor<Gradient> : PlainType<Gradient> {
  std::string Name() const override { return "gradient"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

}  // namespace engine

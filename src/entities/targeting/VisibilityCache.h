#pragma once

#include <bit>
#include <cstdint>
#include <vector>

namespace vantor {

// Who sees whom, for a while. Pairs are those of instance ids, which nobody else ever gets.
class VisibilityCache {
 public:
  template <class Look>
  bool Get(int from, int to, float now, float lifetime, Look&& look) {
    const uint64_t pair = static_cast<uint64_t>(from) << 32 | static_cast<uint32_t>(to);
    Answer* answer = Find(pair);
    if (answer == nullptr || answer->pair != pair) {
      if (_used * 2 >= _answers.size()) DropOld(now, lifetime);
      answer = Find(pair);
      ++_used;
    } else if (IsFresh(*answer, now, lifetime)) {
      return answer->isVisible;
    }
    *answer = {pair, now, look()};
    return answer->isVisible;
  }

 private:
  struct Answer {
    uint64_t pair = 0;  // 0 for a free place
    float time = 0;
    bool isVisible = false;
  };
  // What was seen in this frame holds whatever the lifetime.
  static bool IsFresh(const Answer& answer, float now, float lifetime) {
    return answer.time == now || now - answer.time < lifetime;
  }
  // Its place, or the free one where it belongs.
  Answer* Find(uint64_t pair) {
    if (_answers.empty()) return nullptr;
    const size_t last = _answers.size() - 1;
    size_t at = (pair * 0x9E3779B97F4A7C15u) >> 32 & last;
    while (_answers[at].pair != 0 && _answers[at].pair != pair) at = (at + 1) & last;
    return &_answers[at];
  }
  void DropOld(float now, float lifetime) {
    _old.swap(_answers);
    std::erase_if(_old, [&](const Answer& answer) { return answer.pair == 0 || !IsFresh(answer, now, lifetime); });
    _used = _old.size();
    _answers.assign(std::bit_ceil(_used * 3 + 64), {});
    for (const Answer& answer : _old) *Find(answer.pair) = answer;
  }

  std::vector<Answer> _answers;  // a power of two of places, half of them free at least
  std::vector<Answer> _old;      // only to keep its memory
  size_t _used = 0;
};

}  // namespace vantor

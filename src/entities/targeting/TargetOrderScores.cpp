/*
 * Turns one raw value into a weighted share of a target's score.
 */
#include "entities/targeting/TargetOrderScores.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace vantor {

void TargetOrderScores::ThrowNoRank() { throw engine::ArgumentOutOfRangeError("rank", "Rank must be between 0 и 8."); }

void TargetOrderScoreModifier::AddScore(TargetOrderScores& scores, float value) const {
  // With limit 20 and weight 2, a value of 5 adds 0.5 and 50 adds 2.
  if (_normalizationLimit) value = *_normalizationLimit == 0 ? 0 : std::clamp(value / *_normalizationLimit, -1.f, 1.f);
  scores.Set(_rank, scores.Get(_rank) + value * _weight);
}

}  // namespace vantor

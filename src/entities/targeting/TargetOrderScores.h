#pragma once

#include <array>
#include <optional>
#include <vector>

namespace vantor {

class EntityController;

// How good a target is: the lowest number of the first rank wins, later ranks settle ties.
class TargetOrderScores {
 public:
  static constexpr int kRanks = 9;

  float Get(int rank) const noexcept { return IsRank(rank) ? _scores[static_cast<size_t>(rank)] : 0; }
  void Set(int rank, float score) {
    if (!IsRank(rank)) ThrowNoRank();
    _scores[static_cast<size_t>(rank)] = score;
  }

  friend bool operator==(const TargetOrderScores&, const TargetOrderScores&) = default;
  // What isn't a number is lower than every number.
  friend bool operator<(const TargetOrderScores& a, const TargetOrderScores& b) noexcept {
    for (size_t i = 0; i < kRanks; ++i) {
      const float x = a._scores[i], y = b._scores[i];
      if (x != y) return x < y || (x != x && y == y);
    }
    return false;
  }

 private:
  static constexpr bool IsRank(int rank) noexcept { return rank >= 0 && rank < kRanks; }
  [[noreturn]] static void ThrowNoRank();

  std::array<float, kRanks> _scores{};
};

struct TargetOrderedEntity {
  EntityController* entity;
  TargetOrderScores scores = {};
  friend bool operator<(const TargetOrderedEntity& a, const TargetOrderedEntity& b) noexcept {
    return a.scores < b.scores;
  }
};
using TargetList = std::vector<TargetOrderedEntity>;

// Where and how a step writes its scores.
class TargetOrderScoreModifier {
 public:
  // Scores are divided by the limit and kept within -1 and 1. With a limit of 0 all of them are 0.
  explicit TargetOrderScoreModifier(int rank, float weight = 1, std::optional<float> normalizationLimit = {})
      : _rank(rank), _weight(weight), _normalizationLimit(normalizationLimit) {}
  TargetOrderScoreModifier(const TargetOrderScoreModifier& rankOf, float weight,
                           std::optional<float> normalizationLimit)
      : TargetOrderScoreModifier(rankOf._rank, weight, normalizationLimit) {}

  void AddScore(TargetOrderScores& scores, float value) const;

 private:
  int _rank;
  float _weight;
  std::optional<float> _normalizationLimit;
};

}  // namespace vantor

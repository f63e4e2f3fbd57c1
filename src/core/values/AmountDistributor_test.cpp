/*
 * Checks that the pieces are even, add up to the total and are followed by 0.
 */
#include "core/values/AmountDistributor.h"

#include <gtest/gtest.h>

#include <vector>

namespace vantor {
namespace {

TEST(AmountDistributor, GivesEvenPiecesAndAllOfIt) {
  const struct {
    int total, pieces;
    // Each list takes one piece too many, hence the 0 at its end. No pieces count as one, so 7 in
    // 0 is 7.
    std::vector<int> expected;
  } cases[] = {{10, 3, {3, 3, 4, 0}}, {10, 4, {2, 3, 2, 3, 0}}, {7, 0, {7, 0}}, {2, 5, {0, 0, 1, 0, 1, 0}}};
  for (const auto& [total, pieces, expected] : cases) {
    AmountDistributor distributor(total, pieces);
    std::vector<int> taken;
    for (size_t i = 0; i < expected.size(); ++i) taken.push_back(distributor.Take());
    EXPECT_EQ(taken, expected) << total << " in " << pieces;
  }
}

}  // namespace
}  // namespace vantor

#pragma once

#include <algorithm>
#include <optional>
#include <vector>

// Searches for the elements of a long list that pass a test and stand side by side, such as the rows that are seen.
// They look at a few elements instead of all.
namespace vantor::ScrollerUtils {

struct Cluster {
  int first, last;
  friend constexpr bool operator==(const Cluster&, const Cluster&) = default;
};

// The index of some element that passes, or -1. It looks coarsely first, and at every element in the end.
template <class T, class Check>
int JumpSearch(const std::vector<T>& list, const Check& check) {
  const int count = static_cast<int>(list.size());
  for (int stride = std::max(count / 2, 1); stride >= 1; stride /= 2) {
    for (int i = stride / 2; i < count; i += stride) {
      if (check(list[i])) return i;
    }
  }
  return -1;
}

// The first or the last index of the run that one known index belongs to.
template <class T, class Check>
int FindClusterEdge(const std::vector<T>& list, const Check& check, int knownIndex, bool searchLeft) {
  int edge = knownIndex;
  int low = searchLeft ? 0 : knownIndex, high = searchLeft ? knownIndex : static_cast<int>(list.size()) - 1;
  while (low <= high) {
    const int middle = low + (high - low) / 2;
    const bool passes = check(list[middle]);
    if (passes) edge = middle;
    if (passes == searchLeft) {
      high = middle - 1;
    } else {
      low = middle + 1;
    }
  }
  return edge;
}

// The run of elements that pass. The hint is an index that probably belongs to it.
template <class T, class Check>
std::optional<Cluster> GetClusterRange(const std::vector<T>& list, const Check& check, int hintIndex) {
  const bool isHintGood = hintIndex >= 0 && hintIndex < static_cast<int>(list.size()) && check(list[hintIndex]);
  const int known = isHintGood ? hintIndex : JumpSearch(list, check);
  if (known < 0) return std::nullopt;
  return Cluster{FindClusterEdge(list, check, known, true), FindClusterEdge(list, check, known, false)};
}

}  // namespace vantor::ScrollerUtils

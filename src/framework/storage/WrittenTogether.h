#pragma once

#include "framework/storage/FileStorage.h"

namespace vantor {

// What changes while one of these lives is never parted on the disk: the next start finds all of it or nothing. Unlike
// what is SavedTogether it may wait, and goes with the next write. Nothing may be waited for meanwhile.
class WrittenTogether {
 public:
  WrittenTogether() { FileStorage::SetHeld(true); }
  WrittenTogether(const WrittenTogether&) = delete;
  WrittenTogether& operator=(const WrittenTogether&) = delete;
  ~WrittenTogether() { FileStorage::SetHeld(false); }
};

}  // namespace vantor

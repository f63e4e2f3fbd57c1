#pragma once

#include "assets/pools/APoolable.h"

namespace vantor {

// On the root of an entity that comes from a pool. Its life begins when it is handed out, and it goes back when that
// life has ended.
class PoolableEntity : public APoolable {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Ends the entity's life.
  void Release() override;
  void OnGet() override;
  // For the view: nothing of the life is left to do.
  void ReturnToPool() { APoolable::Release(); }
};

}  // namespace vantor

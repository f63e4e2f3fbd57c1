#pragma once

#include "engine/base/Shared.h"

namespace vantor {

class EntityController;

// One life of an entity, for those who keep it. It is outdated, and reads as none, when the entity was destroyed or has
// begun another life. An entity that waits in its pool for the next one isn't outdated yet: ask whether it is enabled.
class VersionedEntityController {
 public:
  VersionedEntityController() = default;
  VersionedEntityController(std::nullptr_t) {}
  VersionedEntityController(EntityController* controller);
  VersionedEntityController(EntityController& controller) : VersionedEntityController(&controller) {}
  VersionedEntityController(const engine::Ptr<EntityController>& controller)
      : VersionedEntityController(controller.Get()) {}

  bool IsOutdated() const;
  // None when it is outdated.
  EntityController* Get() const { return IsOutdated() ? nullptr : _controller.Get(); }
  explicit operator bool() const { return !IsOutdated(); }
  EntityController* operator->() const;  // NullReferenceError when it is outdated
  EntityController& operator*() const { return *operator->(); }

  // Whichever life it is.
  const engine::Ptr<EntityController>& Entity() const noexcept { return _controller; }
  friend bool operator==(const VersionedEntityController& a, const VersionedEntityController& b) noexcept {
    return a._controller == b._controller;
  }

 private:
  engine::Ptr<EntityController> _controller;
  int _version = 0;
};

}  // namespace vantor

template <>
struct std::hash<vantor::VersionedEntityController> {
  size_t operator()(const vantor::VersionedEntityController& value) const noexcept {
    return std::hash<engine::Ptr<vantor::EntityController>>()(value.Entity());
  }
};

#pragma once

#include <optional>

#include "core/values/EnumArray.h"
#include "entities/model/EntityController.h"
#include "entities/model/EntityList.h"

namespace vantor {

// Which entities are asked for: all, or those of a group, with a tag, with an id.
struct EntityControllerRequest {
  EntityControllerRequest() = default;
  EntityControllerRequest(EEntityGroup group) : group(group) {}
  EntityControllerRequest(const EntityTag& tag) : tag(tag) {}

  EntityControllerRequest Group(EEntityGroup value) const;
  EntityControllerRequest Tag(const EntityTag& value) const;
  EntityControllerRequest ConfigId(std::string value) const;
  std::string ToString() const;

  std::optional<EEntityGroup> group;
  EntityTag tag;         // none is any
  std::string configId;  // empty is any
};

// The answer: a look at the living, not a list of its own. Entities may live and die while one walks over it.
//
//   for (EntityController& enemy : service->GetControllers(EEntityGroup::ENEMY)) ...
class EntityControllers {
 public:
  EntityControllers(const EntityList<EntityController>& list, EntityControllerRequest request)
      : _list(list), _request(std::move(request)) {}

  class Walk {
   public:
    explicit Walk(const EntityControllers& from) : _from(from), _walk(from._list) { Skip(); }
    EntityController& operator*() const { return *_walk; }
    Walk& operator++() {
      ++_walk;
      Skip();
      return *this;
    }
    bool operator==(std::default_sentinel_t end) const noexcept { return _walk == end; }

   private:
    void Skip() {
      while (_walk != std::default_sentinel && !_from.Fits(*_walk)) ++_walk;
    }
    const EntityControllers& _from;
    EntityList<EntityController>::Walk _walk;
  };
  Walk begin() const { return Walk(*this); }
  std::default_sentinel_t end() const { return {}; }

  bool IsEmpty() const { return begin() == end(); }
  size_t Count() const;

 private:
  bool Fits(const EntityController& controller) const {
    return (_request.tag.IsEmpty() || controller.Tags().Contains(_request.tag)) &&
           (_request.configId.empty() || controller.Id() == _request.configId);
  }
  const EntityList<EntityController>& _list;
  EntityControllerRequest _request;
};

// All living entities, and which one is the player's. It stays through all starts of the services.
class EntityCatalog : public engine::Shared {
 public:
  void Add(EntityView& view);
  void Remove(EntityView& view);

  EntityControllers GetControllers(EntityControllerRequest request = {}) const;
  const EntityList<EntityController>& GetAllControllers() const noexcept { return _controllers; }
  const EntityList<EntityView>& GetViews() const noexcept { return _views; }

  engine::Ptr<EntityController> playerEntity;

  // Keeps the memory of what has ended until the next frame, since those who walk may still be at it.
  void Retire(engine::Ptr<engine::Shared> object) { _retired.push_back(std::move(object)); }
  void FreeRetired() { _retired.clear(); }

 private:
  EntityList<EntityView> _views;
  EntityList<EntityController> _controllers;
  EnumArray<EntityList<EntityController>, EEntityGroup> _controllersByGroup;
  std::vector<engine::Ptr<engine::Shared>> _retired;
};

}  // namespace vantor

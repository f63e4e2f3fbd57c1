/*
 * Runs the lives of an entity: it gathers the components below an object, gives them a controller,
 * begins and ends lives, and passes updates on to the components. InitializeEntity registers the
 * view, links it to its parent and calls OnInitialize. A reset event leads through OnDoReset and
 * EndLife to the pool or to destruction. Hooks may end a life or begin another at nearly any
 * point, so _life carries a number that loops compare after each call. A linked parent and child
 * also keep chosen parameters equal in both directions.
 */
#include "entities/model/EntityView.h"

#include <algorithm>

#include "engine/base/LogConsole.h"
#include "engine/collision/Collider.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "entities/model/OrderedEntityComponents.h"
#include "entities/model/PoolableEntity.h"
#include "entities/model/TargetingEvent.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;
using engine::SceneObject;

void EntityComponent::Describe(engine::TypeBuilder& type) {
  type.Class<EntityComponent>().Base<engine::Component>().Field("_updateBehaviours",
                                                                &EntityComponent::_updateBehaviours);
}

void EntityView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityView>()
      .Base<EntityComponent>()
      .Order(1000)  // a life begins when everything in the tree is awake
      .Single()
      .Field("_entityConfig", &EntityView::_entityConfig)
      .Option("Required")
      .Field("_targetTransform", &EntityView::_targetTransform)
      .Field("_vfxTransform", &EntityView::_vfxTransform)
      .Field("_collider", &EntityView::_collider)
      .Field("_defaultParentEntityView", &EntityView::_defaultParentEntityView);
}

namespace {

// Logs an exception under the component's name and goes on, so one failing hook does not keep the
// other components from theirs.
template <class F>
void Guarded(const EntityComponent& component, F&& call) {
  try {
    call();
  } catch (...) {
    engine::LogException(std::current_exception(), component.InstanceId(), component.LogName());
  }
}

// The components of an entity, without those of the entities below it.
void Collect(const SceneObject& object, std::vector<Ptr<EntityComponent>>& components) {
  for (engine::Component* component : object.Components()) {
    auto* found = dynamic_cast<EntityComponent*>(component);
    // The view is an EntityComponent itself and is left out, or it would be called as one of its
    // own components.
    if (found != nullptr && dynamic_cast<EntityView*>(component) == nullptr) components.push_back(found);
  }
  for (const engine::Transform* child : object.Transform().Children()) {
    // A child with its own view is not entered. A turret with a view on a wagon keeps its
    // components, while a plain child object adds its own to the wagon's.
    if (!child->Owner().Get<EntityView>()) Collect(child->Owner(), components);
  }
}

// What lies below the object, in a list of its own: hooks may change the tree.
template <class T>
std::vector<Ref<T>> AllBelow(const SceneObject& object) {
  // Refs, since a hook called for one entry may destroy a later one. Callers test each before they
  // use it. The object itself is not in the list, as the search begins at its children.
  std::vector<Ref<T>> all;
  for (const engine::Transform* child : object.Transform().Children()) {
    std::ranges::move(child->Owner().GetAllInChildren<T>(true), std::back_inserter(all));
  }
  return all;
}

}  // namespace

// --- a life ---

void EntityView::CreateController() {
  // Done once, before the first life. The list then stays the same for all later lives, so
  // components added afterwards are not in it.
  Collect(Owner(), _components);
  OrderedEntityComponents::Sort(_components);
  const Ref<engine::Transform> root(&Transform());
  _controller = engine::New<EntityController>(*this, EntityTransforms(root, _targetTransform, _vfxTransform), _collider,
                                              _components);
  // Hooks reach the entity through this controller, so it is set before the first OnInitialize.
  for (const Ptr<EntityComponent>& component : _components) component->_controller = _controller;
  _controller->AddListener(this, &EntityView::OnDoReset);
  Model().Effects().OnElementaryTypeAdded.Add(this, &EntityView::OnElementaryTypeAdded);
  // Decides how a life ends: with a PoolableEntity the object goes back to its pool, without one
  // it is destroyed.
  _poolable = Get<PoolableEntity>();
  _controller->_isPoolable = static_cast<bool>(_poolable);
}

void EntityView::InitializeEntity() {
  // Makes a second call during a life do nothing. Parents, children and the view itself may
  // therefore all ask for the beginning, in whatever order.
  if (_isRegistered || IsDying()) return;
  CountAsAwake();
  if (!_controller) CreateController();
  Model().Initialize(*_entityConfig);
  // A new number for each life. If life 3 ends in a hook, _life is 0, and if the object is then
  // used again it is 4. Either way it differs from the local 3 and the rest of this call is
  // skipped.
  const int life = _life = ++_lives;
  _begun = 0;
  _catalog = _entityService->EntityCatalog();
  // Set before the parent is initialized, so that a parent which calls back here finds the view
  // registered and does not begin it twice.
  _isRegistered = true;
  _catalog->Add(*this);

  // Whatever is called from here on may end this life, and even begin the next one.
  if (_defaultParentEntityView) _defaultParentEntityView->InitializeEntity();
  // Comes after the parent's own beginning, because SetParent copies parameter values that the
  // parent must already have.
  if (_life == life) SetParent(_defaultParentEntityView ? _defaultParentEntityView->_controller.Get() : nullptr);
  if (_life == life) _controller->SetEnabled(true);
  if (_life != life) return;
  // Inner entities begin before this one's components, whose OnInitialize can then find them
  // running.
  for (const Ref<EntityView>& inner : AllBelow<EntityView>(Owner())) {
    if (_life == life && inner) inner->InitializeEntity();
  }
  const size_t first = OrderedEntityComponents::CountFirst(_components);
  // Goes one step past the end so that the rewards are also applied when all components belong to
  // the first group. With 5 components and first = 2, components 0 and 1 begin, then come the
  // rewards, then 2 to 4.
  for (size_t i = 0; i <= _components.size() && _life == life; ++i) {
    if (i == first && _entityService->TrainRoad()) _entityService->TrainRoad()->ApplyRewardsToEntity(*_controller);
    if (_life != life || i == _components.size()) break;
    // Counted before the hook runs, so a component that throws or ends the life in OnInitialize
    // still gets its OnReset.
    _begun = i + 1;
    if (_components[i]->IsAlive()) {
      Guarded(*_components[i], [&] { _components[i]->OnInitialize(); });
    }
  }
  // Comes last, so listeners hear of an entity whose components have all had their turn.
  if (_life == life) Raise({ETargetingEventType::Global_Created, *_controller});
}

void EntityView::OnDoReset(const DoResetEntityEvent&) {
  if (_life == 0) return;                   // its end calls for its end, as that of the player does
  const Ref<SceneObject> object(&Owner());  // hooks may destroy it
  const bool isBeingDestroyed = !_poolable;
  EndLife(isBeingDestroyed);
  if (!object) return;
  // What hangs on it from pools goes back there, or it would be lost with this one or come again in its next life.
  for (const Ref<APoolable>& inner : AllBelow<APoolable>(*object)) {
    if (inner && inner->IsHandedOut()) inner->Release();
  }
  if (!object) return;
  for (const Ref<EntityView>& inner : AllBelow<EntityView>(*object)) {
    if (inner) inner->EndLife(isBeingDestroyed);
  }
  // Only now may the pool hand it out again.
  if (_poolable) {
    _poolable->ReturnToPool();
  } else {
    Destroy(object);
  }
}

void EntityView::EndLife(bool isBeingDestroyed) {
  // Lets OnDoReset call this for inner entities that have already ended.
  if (_life == 0) return;
  // Cleared before any hook runs: a reset raised from within finds 0 and returns, and loops of
  // this life that are still running stop.
  _life = 0;
  _controller->SetEnabled(false);
  _updateCounter = {};
  Model().Reset();
  for (const Ptr<EntityComponent>& component : _components) component->_updateCounter = {};
  // Only components whose turn came are reset. If the third ended the life in OnInitialize, _begun
  // is 3 and the fourth hears nothing.
  for (size_t i = 0; i < _begun; ++i) {
    EntityComponent& component = *_components[i].Get();
    if (component.IsAlive()) Guarded(component, [&] { component.OnReset(isBeingDestroyed); });
  }
  // Comes after the hooks, which still find the link to the parent. As the view is still
  // registered until here, InitializeEntity called from OnReset does nothing.
  Leave();
}

void EntityView::Leave() {
  Unlink();
  // The flag is cleared before the catalog is called, so leaving twice, as after EndLife and then
  // OnDestroy, removes the view once.
  if (std::exchange(_isRegistered, false)) _catalog->Remove(*this);
}

void EntityView::OnDestroy() {
  _life = 0;
  Leave();
  if (_controller) _controller->Dispose();
  // The catalog receives a Ptr to this view, and EntityUpdater calls FreeRetired at the start of a
  // frame, before it goes through the views. Taking _catalog out first prevents a second
  // retirement.
  if (const auto catalog = std::exchange(_catalog, nullptr)) catalog->Retire(Ptr<EntityView>(this));
}

void EntityView::Update(UpdateType type) {
  // Indexed by the value of UpdateType, so the order here must be that of the enum.
  static constexpr void (EntityComponent::* kHooks[])() = {&EntityComponent::OnUpdate, &EntityComponent::OnFixedUpdate,
                                                           &EntityComponent::OnLateUpdate};
  const auto hook = kHooks[static_cast<int>(type)];
  const int life = _life;
  if (life == 0 || !ShouldUpdate(type)) return;
  // The life is compared before each component, as the one before may have ended it. The view's
  // own ShouldUpdate has been asked first and can hold back all of them.
  for (size_t i = 0; i < _components.size() && _life == life; ++i) {
    EntityComponent& component = *_components[i].Get();
    if (!component.IsAlive() || !component.ShouldUpdate(type)) continue;
    Guarded(component, [&] { (component.*hook)(); });
  }
}

void EntityView::Raise(const TargetingEvent& event) {
  if (const auto& bus = _eventDispatcher.TryCache()) bus->Raise(event);
}

void EntityView::OnElementaryTypeAdded(const Ptr<ElementaryDamageType>& type) {
  Raise({.Type = ETargetingEventType::Global_ElementaryTypeApplied, .target = *_controller, .elementaryType = type});
}

void EntityView::ChangeCollider(Ref<engine::Collider> collider) {
  // Kept here even without a controller, since CreateController passes it on later.
  _collider = std::move(collider);
  if (_controller) Model().ChangeCollider(_collider);
}

// --- the parent ---

void EntityView::SetParent(EntityController* parent) {
  Unlink();
  // Without a parent the entity is its own, so _parent still leads to a controller.
  _parent = parent != nullptr ? parent : _controller.Get();
  if (_parent.IsOutdated() || parent == nullptr || parent == _controller) return;
  for (const EntityParameter& parameter : _entityConfig->InheritedParameters) {
    // Inherited values are copied once and then go their own way. The ones in SyncParameters are
    // copied below and kept equal by Link.
    _controller->SetParameter(parameter, parent->GetParameterValue(parameter));
  }
  for (const EntityParameter& parameter : _entityConfig->SyncParameters) {
    _controller->SyncParameter(parameter, *parent);
  }
  if (!_linked && _parent == parent) Link(*parent);  // whoever heard of these may have set another one
}

EntityController& EntityView::RootParentControllerInHierarchy() const {
  const EntityView* at = this;
  while (EntityController* parent = at->_parent.Get()) {
    const EntityView* above = parent->View().Get();
    // Goes up only while the parent also stands above in the transform tree. An entity whose
    // parent is elsewhere in the scene is its own root, as is one that is its own parent.
    if (above == at || above == nullptr || !at->Transform().IsChildOf(above->Transform())) break;
    at = above;
  }
  return *at->_controller;
}

void EntityView::Link(EntityController& parent) {
  // Kept apart from _parent, so that Unlink finds the controller it subscribed to even after
  // _parent has changed.
  _linked = Ptr(&parent);
  for (const EntityParameter& parameter : _entityConfig->SyncParameters) {
    parent.Model().Parameters().Subscribe(parameter, {this, &EntityView::OnParentChange});
    parent.MarkParameterAsSynced(parameter, EntityParameterSyncType::AsParent, true);
    Model().Parameters().Subscribe(parameter, {this, &EntityView::OnOwnChange});
    _controller->MarkParameterAsSynced(parameter, EntityParameterSyncType::AsChild, true);
  }
}

void EntityView::Unlink() {
  // Taken out first, so a nested call finds nothing to undo. Each step below undoes one in Link,
  // and a change to one needs the same in the other.
  const Ptr<EntityController> parent = std::exchange(_linked, nullptr);
  if (!parent) return;
  for (const EntityParameter& parameter : _entityConfig->SyncParameters) {
    parent->Model().Parameters().Unsubscribe(parameter, {this, &EntityView::OnParentChange});
    parent->MarkParameterAsSynced(parameter, EntityParameterSyncType::AsParent, false);
    Model().Parameters().Unsubscribe(parameter, {this, &EntityView::OnOwnChange});
    _controller->MarkParameterAsSynced(parameter, EntityParameterSyncType::AsChild, false);
  }
}

void EntityView::OnParentChange(const EntityParameterDTO& change) {
  if (!_parent.IsOutdated()) Copy(change, *_controller);
}

void EntityView::OnOwnChange(const EntityParameterDTO& change) {
  if (!_parent.IsOutdated()) Copy(change, *_parent);
}

// The other side's change comes back as one of this side, and ends here.
void EntityView::Copy(const EntityParameterDTO& change, EntityController& to) {
  // When the parent's health changes, it is copied to the child, whose change calls OnOwnChange
  // and so comes back here. The id is still on the list then, and the copying stops.
  if (std::ranges::find(_syncingParameters, change.id) != _syncingParameters.end()) return;
  struct Syncing {
    // Takes the id off again even if a listener throws, as otherwise this parameter would no
    // longer be synced. Nested copies of other parameters end in reverse order, so the last entry
    // is the right one.
    ~Syncing() { parameters.pop_back(); }
    std::vector<EntityParameter>& parameters;
  } syncing{_syncingParameters};
  _syncingParameters.push_back(change.id);
  to.SyncParameter(change);
  // Its validators and listeners may have made something else of it: what the parent has then holds for both.
  if (_linked && !_parent.IsOutdated()) _controller->SyncParameter(change.id, *_linked);
}

}  // namespace vantor

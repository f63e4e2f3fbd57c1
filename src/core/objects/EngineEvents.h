/*
 * Gives names to the engine's authored event for common argument types, first for single values
 * and then for lists of them. These are aliases and not new types, so two names for the same
 * argument can't be told apart by overloads. The list names go through one template, which wraps
 * the element type in a vector.
 */
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {
// Declaring these is enough to name a Ref to them; code that uses the object itself needs the full
// header.
class Component;
class SceneObject;
}  // namespace engine

// Events with one argument to which authored data can listen.
namespace vantor {

using EngineStringEvent = engine::AuthoredEvent<std::string>;
using EngineBoolEvent = engine::AuthoredEvent<bool>;
using EngineIntEvent = engine::AuthoredEvent<int>;
using EngineFloatEvent = engine::AuthoredEvent<float>;
using EngineDoubleEvent = engine::AuthoredEvent<double>;
using EngineVector2Event = engine::AuthoredEvent<engine::Vector2>;
using EngineVector3Event = engine::AuthoredEvent<engine::Vector3>;
using EngineVector4Event = engine::AuthoredEvent<engine::Vector4>;
using EngineGameObjectEvent = engine::AuthoredEvent<engine::Ref<engine::SceneObject>>;
using EngineMonoBehaviourEvent = engine::AuthoredEvent<engine::Ref<engine::Component>>;

// Lists of bool use uint8_t as their element, because std::vector<bool> packs its values into bits
// and can't hand out a bool reference.
template <class T>
using EngineListEvent = engine::AuthoredEvent<std::vector<T>>;
using EngineListBoolEvent = EngineListEvent<uint8_t>;
using EngineListStringEvent = EngineListEvent<std::string>;
using EngineListIntEvent = EngineListEvent<int>;
using EngineListFloatEvent = EngineListEvent<float>;
using EngineListDoubleEvent = EngineListEvent<double>;
using EngineListVector2Event = EngineListEvent<engine::Vector2>;
using EngineListVector3Event = EngineListEvent<engine::Vector3>;
using EngineListVector4Event = EngineListEvent<engine::Vector4>;
using EngineListGameObjectEvent = EngineListEvent<engine::Ref<engine::SceneObject>>;
using EngineListMonoBehaviourEvent = EngineListEvent<engine::Ref<engine::Component>>;

}  // namespace vantor

#pragma once

#include <functional>

#include "engine/base/Task.h"
#include "engine/base/Waits.h"
#include "engine/types/Object.h"
#include "engine/types/Type.h"

namespace engine {

class Scene;
class SceneObject;
class Transform;
class RectTransform;

// Hooks that a class overrides, found when it is described, so that the loop visits only those who want it.
enum class Hook : uint32_t { FixedStep, Frame, LateFrame, Focus, Pause, Quit, Count };

// A behaviour or trait of a scene object. Derive from it, override the hooks you need, and describe the fields that
// authored data sets.
//
// Hooks come in this order: OnWake once, when the object is first active; OnEnable and OnDisable whenever the component
// starts or stops being active and enabled; OnStart once, before its first step or frame; OnDestroy when it goes, if it
// ever woke. All of them may create, switch off and destroy objects, this one included.
class Component : public Object {
 public:
  static void Describe(TypeBuilder& type);
  Component();
  ~Component() override;

  // The object that it belongs to. Throws when the component was destroyed.
  SceneObject& Owner() const;
  engine::Transform& Transform() const;
  // None when the object is no interface element.
  Ref<engine::RectTransform> RectTransform() const;

  // The name, tag and scene of a component are its object's.
  const std::string& Name() const noexcept override;
  void SetName(std::string name) override;
  std::string LogName() const override;  // such as "Arena/Monster (Game.Walker)"

  bool IsEnabled() const noexcept { return _enabled; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const noexcept { return _active; }
  // Somebody asked to destroy it, or its object; it goes at the end of the frame.
  bool IsDying() const noexcept;

  // The first component of the class, base or interface T; see SceneObject.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> GetInChildren(bool inactive = false) const;
  template <class T>
  Ref<T> GetInParents() const;

  // Runs a task that belongs to this component: a member function or a function with its arguments. It ends without a
  // word, where it waits or at its next wait, when the component is destroyed, its object is switched off, or somebody
  // stops it; its task is then cancelled. An inactive object starts none: the answer is a cancelled task.
  //
  // That is so for this one task. Others that it calls and awaits are tasks like any, and go on without it. A step that
  // should end with the component is a routine too:
  //
  //   Task<> Monster::Live() {
  //     while (true) {
  //       co_await StartRoutine(&Monster::WalkTo, Goal());  // not co_await WalkTo(Goal())
  //       co_await Seconds(1);
  //     }
  //   }
  template <class F, class... Args>
  auto StartRoutine(F function, Args&&... args) {
    using TaskType = std::invoke_result_t<F, Args...>;
    if (!CanRunRoutines()) return TaskType::Cancelled();
    RoutineStart start(*this);
    return start.Began(std::invoke(function, std::forward<Args>(args)...));
  }
  template <class T, class R, class... A, class... Args>
  R StartRoutine(R (T::*method)(A...), Args&&... args) {
    if (!CanRunRoutines()) return R::Cancelled();
    RoutineStart start(*this);
    return start.Began((static_cast<T*>(this)->*method)(std::forward<Args>(args)...));
  }
  void StopRoutine(const TaskBase& routine);
  void StopAllRoutines();

  // The hooks.
  virtual void OnWake() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnParentChanged() {}
  virtual void OnFocus(bool focus) {}
  virtual void OnPause(bool paused) {}
  virtual void OnQuit() {}
  // For layout. A child was added, removed, moved, switched on or off, or its rectangle changed its size; the object's
  // own did.
  virtual void OnChildrenChanged() {}
  virtual void OnRectChanged() {}

  // Which of the counted hooks a class overrides, a bit for each. One that can't be seen from outside counts as
  // overridden.
  template <class T>
  static constexpr uint32_t HooksOf() {
    return Bit<Hook::FixedStep>(!requires { requires Same<decltype(&T::OnFixedStep), void (Component::*)()>; }) |
           Bit<Hook::Frame>(!requires { requires Same<decltype(&T::OnFrame), void (Component::*)()>; }) |
           Bit<Hook::LateFrame>(!requires { requires Same<decltype(&T::OnLateFrame), void (Component::*)()>; }) |
           Bit<Hook::Focus>(!requires { requires Same<decltype(&T::OnFocus), void (Component::*)(bool)>; }) |
           Bit<Hook::Pause>(!requires { requires Same<decltype(&T::OnPause), void (Component::*)(bool)>; }) |
           Bit<Hook::Quit>(!requires { requires Same<decltype(&T::OnQuit), void (Component::*)()>; });
  }

 protected:
  // For work that begins before the object was ever active: OnWake won't come any more, and OnDestroy will.
  void CountAsAwake() noexcept { _awake = true; }

 private:
  template <class A, class B>
  static constexpr bool Same = std::is_same_v<A, B>;
  template <Hook hook>
  static constexpr uint32_t Bit(bool set) {
    return set ? 1u << static_cast<int>(hook) : 0;
  }

  friend class SceneObject;
  friend class SceneWorld;
  friend class HookList;

  class Routines;
  // While it lives, the next coroutine that begins belongs to the component.
  class RoutineStart {
   public:
    explicit RoutineStart(Component& component);
    ~RoutineStart();
    // What the function gave is the routine, also when it began others before.
    template <class T>
    Task<T> Began(Task<T> routine) {
      Settle(routine);
      return routine;
    }

   private:
    void Settle(const TaskBase& routine);
    Ptr<Routines> _routines;
    RoutineHost* _outerHost;
    uint32_t _outerStart, _stops;
  };
  bool CanRunRoutines() const;

  Ref<SceneObject> _owner;
  bool _enabled = true;
  bool _active = false;  // enabled, and the object active in a scene
  bool _awake = false, _started = false;
  bool _dying = false, _ending = false;  // asked to go; going in this call
  bool _listed = false;                  // in the lists of hooks
  int _places[6];                        // in those lists
  Ptr<Routines> _routines;
};

}  // namespace engine

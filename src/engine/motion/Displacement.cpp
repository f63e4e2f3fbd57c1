/*
 * Keeps the value a property has without effects apart from the sum of what effects add to it. Of
 * gives everyone who asks for the same object and property name one shared instance, and each Push
 * adds its offset to that instance's total. Before a total changes, TakeRest picks up what other
 * code wrote meanwhile; then Show writes rest plus total. At the stage Input those pushed since
 * the last one are put back to rest, and at LateUpdates those still at rest are shown again.
 */
#include "engine/motion/Displacement.h"

#include <algorithm>
#include <vector>

#include "engine/base/App.h"
#include "engine/base/FreeList.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Those that are in use.
class Displacement::All {
 public:
  All() {
    App::Current().On(Stage::Input, [this] { ForEach(&Displacement::Hide); });
    App::Current().On(Stage::LateUpdates, [this] {  // those that nobody moved on
      ForEach([](Displacement& each) {
        if (each._isHidden) each.Show();
      });
    });
  }

  Ptr<Displacement> Find(const SceneObject& object, std::string_view property) const {
    for (const Ref<Displacement>& each : _all) {
      if (each && each->_object == &object && each->_name == property) return each.Lock();
    }
    return {};
  }
  void Add(const Ptr<Displacement>& made) { _all.emplace_back(made); }

 private:
  template <class F>
  void ForEach(F function) {
    // Dead refs are dropped before the loop and not within it, so the indices stay valid while
    // functions run.
    std::erase_if(_all, [](const Ref<Displacement>& each) { return !each; });
    for (size_t i = 0; i < _all.size(); ++i) {  // setters may run code that adds some
      if (const Ptr<Displacement> each = _all[i].Lock()) std::invoke(function, *each);
    }
  }
  std::vector<Ref<Displacement>> _all;
};

void* Displacement::operator new(size_t size) { return FreeList::Take(size); }
void Displacement::operator delete(void* memory, size_t size) noexcept { FreeList::Return(memory, size); }

Ptr<Displacement> Displacement::Of(SceneObject& object, std::string_view property) {
  All& all = App::Current().Static<All>();
  // The key is the object and the exact name. A missing property is not registered, so it is
  // looked up again on the next call.
  if (Ptr<Displacement> found = all.Find(object, property)) return found;
  AnimatedProperty own = AnimatedProperty::Find(object, property);
  if (!own) return {};
  const auto made = New<Displacement>();
  made->_object = Ref<SceneObject>(&object);
  made->_name = property;
  made->_property = std::move(own);
  all.Add(made);
  return made;
}

void Displacement::Push::Set(const Ptr<Displacement>& on, Vector4 offset) {
  if (on != _on && _on) {
    _on->TakeRest();
    // The last one to leave sets the total to zero instead of subtracting, since float sums such
    // as 0.1 + 0.2 - 0.1 - 0.2 need not come out at 0.
    _on->_total = --_on->_pushes > 0 ? _on->_total - _offset : Vector4();
    _on->Show();
  }
  if (on) {
    on->TakeRest();
    if (on != _on) ++on->_pushes;
    // A push that stays on the same property replaces its own share: with a total of 6, an old
    // offset of 2 and a new one of 3, the total becomes 7.
    on->_total = on->_total + offset - (on == _on ? _offset : Vector4());
    on->_isMoving = true;
    on->Show();
  }
  _on = on;
  _offset = offset;
}

namespace {

// Compares bytes, so that the smallest write by others is noticed, whatever kind of value is held.
bool Same(const MotionValue& a, const MotionValue& b) { return std::memcmp(&a, &b, sizeof a) == 0; }

}  // namespace

// What others wrote counts for the rest.
void Displacement::TakeRest() {
  if (!_property) return;
  const MotionValue now = _property.Read();
  // While hidden, the property holds the true value, so it is taken as it is. While shown, it is
  // taken only if it differs from what Show left there; otherwise the pushes would become part of
  // the rest.
  if (_isHidden || !Same(now, _shown)) _rest = _shown = now;
}

Vector4 Displacement::Rest() {
  TakeRest();
  const bool isNumber = _property.Kind() == MotionKind::Whole || _property.Kind() == MotionKind::Number;
  return isNumber ? Vector4{static_cast<float>(_rest.number)} : FromMotion<Vector4>(_rest);
}

void Displacement::Show() {
  if (!_property) return;
  MotionValue value = _rest;
  // Without a push the rest is written unchanged, with no arithmetic that could round it.
  if (_total != Vector4()) {
    const MotionKind kind = _property.Kind();
    const MotionValue change = kind == MotionKind::Rotation
                                   ? ToMotion(Quaternion::FromEuler({_total.x, _total.y, _total.z}))
                               : kind == MotionKind::Floats ? ToMotion(_total)
                                                            : ToMotion(static_cast<double>(_total.x));
    value = Add(kind, _rest, change);
  }
  _property.Write(value);
  // Read back, because a property may keep something else than was written, a whole number for
  // instance. Otherwise TakeRest would mistake that difference for a write by others.
  _shown = _property.Read();
  _isHidden = false;
}

void Displacement::Hide() {
  // The flag is cleared here and set by the next Push::Set, so a push that no longer changes is
  // hidden once more, shown at LateUpdates and then left alone.
  if (!std::exchange(_isMoving, false) || !_property) return;
  TakeRest();
  _property.Write(_rest);
  _isHidden = true;
}

}  // namespace engine

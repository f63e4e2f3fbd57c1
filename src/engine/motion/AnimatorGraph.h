#pragma once

#include <optional>
#include <string_view>

#include "engine/motion/AnimationClip.h"

namespace engine {

class Animator;

// A name of a parameter or state as a number, which compares faster. It is the same in every run.
class AnimatorId {
 public:
  constexpr AnimatorId(std::string_view name) noexcept {
    uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    _hash = static_cast<int>(hash);
  }
  constexpr AnimatorId(const char* name) noexcept : AnimatorId(std::string_view(name)) {}
  AnimatorId(const std::string& name) noexcept : AnimatorId(std::string_view(name)) {}
  constexpr AnimatorId(int hash) noexcept : _hash(hash) {}

  constexpr int Hash() const noexcept { return _hash; }
  friend constexpr bool operator==(AnimatorId, AnimatorId) = default;

 private:
  int _hash;
};

// A trigger is a truth value that the transition which it starts sets back.
ENGINE_ENUM(AnimatorParameterKind, Float, Int, Bool, Trigger);

struct AnimatorParameter {
  static void Describe(TypeBuilder& type);
  std::string name;
  AnimatorParameterKind kind = AnimatorParameterKind::Trigger;
  float value = 0;  // at the start
};

// In data a text: "open", "!open", "speed > 0.5"; the comparisons are < > <= >= == !=.
struct AnimatorCondition {
  ENGINE_NESTED_ENUM(Test, Greater, Less, AtLeast, AtMost, Equal, Different);
  std::string parameter;
  Test test = Test::Different;
  float value = 0;

  bool IsMet(float now) const noexcept;
};
template <>
struct ValueTypeFor<AnimatorCondition> : PlainType<AnimatorCondition> {
  std::string Name() const override { return "condition"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

struct AnimatorTransition {
  static void Describe(TypeBuilder& type);
  std::string to;
  std::vector<AnimatorCondition> when;  // all of them
  // Only when the state's clip has come this far, 1 being its end; in a loop each time that it comes by. Without
  // conditions and an exit time nothing starts it.
  std::optional<float> exitTime;
  float duration = 0;  // seconds in which one pose fades into the other
};

// What an animator is doing on one of its layers.
struct AnimatorStateInfo {
  std::string_view name;     // as long as the graph is loaded
  float normalizedTime = 0;  // 1 is the end of the first pass; it goes on growing
  float length = 0;          // seconds of a pass at speed 1
  float speed = 1;
  bool loop = false;

  AnimatorId Id() const noexcept { return name; }
  bool IsName(std::string_view other) const noexcept { return name == other; }
};

// Hears when animators enter and leave the state that it was authored in. All animators with the same graph share it.
class AnimatorBehaviour : public Shared {
 public:
  static void Describe(TypeBuilder& type);
  virtual void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) {}
  virtual void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) {}
};

struct AnimatorState {
  static void Describe(TypeBuilder& type);
  std::string name;
  Ptr<AnimationClip> clip;      // without one a pass lasts one second and moves nothing
  float speed = 1;              // below 0 it plays backwards from the end
  std::string speedParameter;   // multiplies the speed
  std::string offsetParameter;  // by which part of its length the clip is ahead
  bool loop = false;
  std::vector<AnimatorTransition> transitions;  // the first that can go does
  std::vector<Ptr<AnimatorBehaviour>> behaviours;
};

struct AnimatorLayer {
  static void Describe(TypeBuilder& type);
  std::string name;
  std::vector<AnimatorState> states;               // it begins in the first
  std::vector<AnimatorTransition> anyTransitions;  // from every state but the one they lead to; they go first
};

// An authored graph of states: a file Name.animator.json.
//
//   {"parameters": [{"name": "open"}, {"name": "close"}],
//    "layers": [{"states": [
//      {"name": "Closed", "transitions": [{"to": "Open", "when": ["open"]}]},
//      {"name": "Open", "clip": "ui/Open", "transitions": [{"to": "Closed", "when": ["close"], "duration": 0.1}]}]}]}
//
// Layers run side by side; where they move the same, the last one wins.
class AnimatorGraph : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;

  // Names that aren't there, in sentences.
  std::vector<std::string> Mistakes() const;
  void OnLoad() override;
};

}  // namespace engine

#pragma once

#include "engine/base/Event.h"
#include "engine/motion/AnimatorGraph.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Poser.h"
#include "engine/scene/Component.h"

namespace engine {

// Moves its object through the states of a graph. Parameters and states are named by text or AnimatorId. When the
// object is switched off, everything begins anew.
class Animator : public Component, private MotionPart {
 public:
  static void Describe(TypeBuilder& type);
  Animator() : MotionPart(MotionOrder::Poses) {}

  const Ptr<AnimatorGraph>& Graph() const noexcept { return _graph; }
  void SetGraph(Ptr<AnimatorGraph> graph);

  // --- parameters ---
  // An absent one answers 0, and setting it is logged as a warning.
  bool HasParameter(AnimatorId id) const;
  float Float(AnimatorId id) const;
  int Int(AnimatorId id) const { return static_cast<int>(Float(id)); }
  bool Bool(AnimatorId id) const { return Float(id) != 0; }
  void SetFloat(AnimatorId id, float value);
  void SetInt(AnimatorId id, int value) { SetFloat(id, static_cast<float>(value)); }
  void SetBool(AnimatorId id, bool value) { SetFloat(id, value); }
  void SetTrigger(AnimatorId id) { SetFloat(id, 1); }
  void ResetTrigger(AnimatorId id) { SetFloat(id, 0); }

  // --- states ---
  int LayerCount() const;
  // While one state fades into the next, it is the present one until the next has taken over.
  AnimatorStateInfo State(int layer = 0) const;
  bool IsInTransition(int layer = 0) const;
  // Goes to a state, at once or fading over some seconds. False, and a warning, when there is none of that name.
  bool Play(AnimatorId state, int layer = 0, float normalizedTime = 0) {
    return CrossFade(state, 0, layer, normalizedTime);
  }
  bool CrossFade(AnimatorId state, float seconds, int layer = 0, float normalizedTime = 0);
  // Goes on at once by some seconds, and shows the pose; by 0 also while the game stands still.
  void Update(float seconds);

  // The state and its layer. Entering comes when it begins to show, leaving when it no longer does.
  Event<void(const AnimatorStateInfo&, int)> StateEntered, StateExited;

  float speed = 1;        // 0 holds still
  bool unscaled = false;  // follows real time, also while the game stands still

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Run {  // of a state
    int state = -1;
    double time = 0;  // in passes
    bool isFresh = true;

    explicit operator bool() const noexcept { return state >= 0; }
  };
  struct Layer {
    Run now, next;
    double fade = 0, fadeSeconds = 0;
    bool isCut = false;              // the next state fades in from a pose between two others
    std::vector<Poser::Clip> clips;  // of the states
  };
  // Told once the poses stand, since whoever hears of it may change everything.
  struct Notice {
    enum { Entry, Exit, Events } kind;
    int layer;
    AnimatorStateInfo info;
    const AnimatorState* state;
    double from = 0, to = 0;  // of the clip whose events come
    bool isFirst = false;
  };

  void Move(const MotionStep& step) override { Update(step.Seconds(unscaled) * speed); }
  void TakeGraph();
  void Reset();
  const AnimatorState& DataOf(int layer, const Run& run) const;
  int IndexOf(AnimatorId parameter) const;
  AnimatorStateInfo InfoOf(int layer, const Run& run) const;
  void Advance(int layer, Run& run, double seconds);
  bool Follow(int layer, double before);
  bool CanGo(const AnimatorTransition& transition, const AnimatorStateInfo& state, double before) const;
  void Go(int layer, int state, double seconds, double time);
  void Settle(int layer);
  double ClipTime(int layer, const Run& run, double time) const;
  void Pose(int layer);
  void TellNotices();

  Ptr<AnimatorGraph> _graph, _taken;
  std::vector<AnimatorId> _ids;  // of the parameters
  std::vector<float> _values;
  std::vector<Layer> _layers;
  Poser _poser;
  std::vector<Notice> _notices, _told;
};

}  // namespace engine

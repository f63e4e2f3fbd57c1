/*
 * Plays the states of a graph, with up to two runs a layer: the current one and one fading in.
 * Each Update moves the runs on, samples their clips through the shared `_poser`, then follows a
 * transition or ends a fade; the pose is written once after all layers. Entries, exits and passed
 * events are queued in `_notices` and told last, because a callback may change states, swap the
 * graph or destroy the animator. `_ids`, `_values` and `_layers` share the indices of the graph
 * they were built from.
 */
#include "engine/motion/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/LogConsole.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr double kRounding = 1e-4;  // by which the steps of frames may miss their sum

}  // namespace

void Animator::Describe(TypeBuilder& type) {
  type.Class<Animator>()
      .Base<Component>()
      .Field("graph", &Animator::_graph)
      .Field("speed", &Animator::speed)
      .Field("unscaled", &Animator::unscaled)
      .AfterRead(&Animator::TakeGraph);
}

void Animator::SetGraph(Ptr<AnimatorGraph> graph) {
  _graph = std::move(graph);
  TakeGraph();
}

void Animator::TakeGraph() {
  // `_graph` is what data or a caller sets, `_taken` what the layers were built from. Giving the
  // same graph again ends here and doesn't restart its states.
  if (_taken == _graph) return;
  _taken = _graph;
  _ids.clear();
  _layers.clear();
  if (_graph) {
    for (const AnimatorParameter& parameter : _graph->parameters) _ids.emplace_back(parameter.name);
    for (const AnimatorLayer& layer : _graph->layers) {
      Layer& made = _layers.emplace_back();
      for (const AnimatorState& state : layer.states) made.clips.emplace_back().asset = state.clip;
    }
  }
  Reset();
  // An animator that is active already starts the first states here, as Reset has just cleared the
  // runs.
  if (IsActiveAndEnabled()) OnEnable();
}

void Animator::Reset() {
  // Untold notices point into states of the graph, so they mustn't outlive a change of it.
  _notices.clear();
  _values.clear();
  if (_graph) {
    for (const AnimatorParameter& parameter : _graph->parameters) _values.push_back(parameter.value);
  }
  for (Layer& layer : _layers) layer.now = layer.next = Run();
}

void Animator::OnEnable() {
  for (int i = 0; i < LayerCount(); ++i) {
    if (!_layers[static_cast<size_t>(i)].now && !_graph->layers[static_cast<size_t>(i)].states.empty()) Go(i, 0, 0, 0);
  }
  if (!_layers.empty()) StartMoving();
}

void Animator::OnDisable() {
  StopMoving();
  // Switching off just the component keeps states and parameters; with an inactive object they are
  // lost and it starts over.
  if (!Owner().IsActive()) Reset();
}

// --- parameters ---

int Animator::IndexOf(AnimatorId parameter) const {
  const auto place = std::find(_ids.begin(), _ids.end(), parameter);
  return place != _ids.end() ? static_cast<int>(place - _ids.begin()) : -1;
}

bool Animator::HasParameter(AnimatorId id) const { return IndexOf(id) >= 0; }

float Animator::Float(AnimatorId id) const {
  const int index = IndexOf(id);
  return index >= 0 ? _values[static_cast<size_t>(index)] : 0;
}

void Animator::SetFloat(AnimatorId id, float value) {
  const int index = IndexOf(id);
  if (index >= 0) {
    _values[static_cast<size_t>(index)] = value;
  } else {
    LogWarning("The animator of " + Name() + " has no parameter with the id " + std::to_string(id.Hash()) + ".");
  }
}

// --- states ---

int Animator::LayerCount() const { return static_cast<int>(_layers.size()); }

const AnimatorState& Animator::DataOf(int layer, const Run& run) const {
  return _taken->layers[static_cast<size_t>(layer)].states[static_cast<size_t>(run.state)];
}

AnimatorStateInfo Animator::InfoOf(int layer, const Run& run) const {
  if (!run) return {};
  const AnimatorState& state = DataOf(layer, run);
  AnimatorStateInfo info;
  info.name = state.name;
  info.normalizedTime = static_cast<float>(run.time);
  // Advance divides by the length, so an empty clip counts as a millisecond and a state without a
  // clip as a second.
  info.length = state.clip ? std::max(state.clip->Length(), 0.001f) : 1;
  info.speed = state.speed * (state.speedParameter.empty() ? 1 : Float(state.speedParameter));
  info.loop = state.loop;
  return info;
}

AnimatorStateInfo Animator::State(int layer) const {
  return layer >= 0 && layer < LayerCount() ? InfoOf(layer, _layers[static_cast<size_t>(layer)].now)
                                            : AnimatorStateInfo();
}
bool Animator::IsInTransition(int layer) const {
  return layer >= 0 && layer < LayerCount() && _layers[static_cast<size_t>(layer)].next;
}

bool Animator::CrossFade(AnimatorId id, float seconds, int layer, float normalizedTime) {
  if (layer >= 0 && layer < LayerCount()) {
    const auto& states = _graph->layers[static_cast<size_t>(layer)].states;
    const auto state =
        std::find_if(states.begin(), states.end(), [&](const AnimatorState& each) { return each.name == id; });
    if (state != states.end()) {
      Go(layer, static_cast<int>(state - states.begin()), seconds, normalizedTime);
      return true;
    }
  }
  LogWarning("The animator of " + Name() + " has no state with the id " + std::to_string(id.Hash()) + " on layer " +
             std::to_string(layer) + ".");
  return false;
}

void Animator::Go(int index, int state, double seconds, double time) {
  Layer& layer = _layers[static_cast<size_t>(index)];
  const bool wasFading = static_cast<bool>(layer.next);
  // A layer holds two runs at most, so a fade under way ends first: its new state becomes the
  // current one and the old one gets its exit.
  if (wasFading) Settle(index);
  const Run run{state, time};
  Poser::Clip& clip = layer.clips[static_cast<size_t>(state)];
  if (clip.asset) _poser.Bind(clip, Transform());
  if (seconds > 0 && layer.now) {
    _poser.Remember();
    // The state that was fading in may not have reached full weight. Pose leaves it out during a
    // cut fade, since sampling it at 1 would make a jump.
    layer.isCut = wasFading;
    layer.next = run;
    layer.fade = 0;
    layer.fadeSeconds = seconds;
  } else {
    if (layer.now) _notices.push_back({Notice::Exit, index, InfoOf(index, layer.now), &DataOf(index, layer.now)});
    layer.now = run;
  }
  _notices.push_back({Notice::Entry, index, InfoOf(index, run), &DataOf(index, run)});
}

// The next state has taken over.
void Animator::Settle(int index) {
  Layer& layer = _layers[static_cast<size_t>(index)];
  _notices.push_back({Notice::Exit, index, InfoOf(index, layer.now), &DataOf(index, layer.now)});
  layer.now = std::exchange(layer.next, Run());
}

// Where its clip stands, in seconds of any loop.
double Animator::ClipTime(int layer, const Run& run, double time) const {
  const AnimatorState& state = DataOf(layer, run);
  if (!state.offsetParameter.empty()) time += static_cast<double>(Float(state.offsetParameter));
  // Times count in lengths of the clip, not seconds. With a negative speed, 0.25 in a clip of 2
  // seconds is (1 - 0.25) * 2 = 1.5. The state must have a clip.
  return (state.speed < 0 ? 1 - time : time) * static_cast<double>(state.clip->Length());
}

void Animator::Advance(int index, Run& run, double seconds) {
  const AnimatorStateInfo info = InfoOf(index, run);
  const AnimatorState& state = DataOf(index, run);
  // For a backwards state the sign is taken out here, since ClipTime turns the time round. At
  // speed -2 with a clip of 4 seconds, one second adds 0.5, and the clip goes from 4 to 2.
  const double before = run.time, speed = static_cast<double>(state.speed < 0 ? -info.speed : info.speed);
  run.time += seconds * speed / static_cast<double>(info.length);
  if (!state.clip || state.clip->events.empty()) return;
  // The first step of a run includes an event right at its start; `isFresh` is cleared so that
  // later steps don't.
  _notices.push_back({Notice::Events, index, info, &state, ClipTime(index, run, before), ClipTime(index, run, run.time),
                      std::exchange(run.isFresh, false)});
}

bool Animator::CanGo(const AnimatorTransition& transition, const AnimatorStateInfo& state, double before) const {
  if (transition.when.empty() && !transition.exitTime) return false;
  if (transition.exitTime) {
    const double exit = static_cast<double>(*transition.exitTime) - kRounding;
    const auto now = static_cast<double>(state.normalizedTime);
    // A looping state has to pass the exit point within this step: for 0.75, going from 1.7 to 1.8
    // passes it, from 1.8 to 1.9 doesn't. A state that doesn't loop can go at any time after it.
    if (now < exit || (state.loop && std::floor(now - exit) <= std::floor(before - exit))) return false;
  }
  return std::all_of(transition.when.begin(), transition.when.end(), [this](const AnimatorCondition& condition) {
    return condition.IsMet(Float(condition.parameter));
  });
}

// Takes the first transition that can go.
bool Animator::Follow(int index, double before) {
  const AnimatorLayer& data = _taken->layers[static_cast<size_t>(index)];
  const AnimatorStateInfo now = State(index);
  const auto take = [&](const AnimatorTransition& transition) {
    if (!CanGo(transition, now, before)) return false;
    for (const AnimatorCondition& condition : transition.when) {
      const int parameter = IndexOf(condition.parameter);
      // Triggers are spent when a transition can go, not when they are looked at, so one that has
      // to wait leaves them set.
      if (parameter >= 0 && _taken->parameters[static_cast<size_t>(parameter)].kind == AnimatorParameterKind::Trigger) {
        _values[static_cast<size_t>(parameter)] = 0;
      }
    }
    return CrossFade(transition.to, transition.duration, index);
  };
  for (const AnimatorTransition& transition : data.anyTransitions) {
    // Leaves out the current state, which could otherwise start again and again as long as the
    // conditions hold.
    if (!now.IsName(transition.to) && take(transition)) return true;
  }
  const auto& own = DataOf(index, _layers[static_cast<size_t>(index)].now).transitions;
  return std::any_of(own.begin(), own.end(), take);
}

void Animator::Pose(int index) {
  const Layer& layer = _layers[static_cast<size_t>(index)];
  const auto sample = [&](const Run& run, double weight) {
    const Poser::Clip& clip = layer.clips[static_cast<size_t>(run.state)];
    if (!clip.asset) return;
    const WrapMode mode = DataOf(index, run).loop ? WrapMode::Loop : WrapMode::Clamp;
    _poser.Sample(clip, clip.asset->TimeAt(ClipTime(index, run, run.time), mode), static_cast<float>(weight));
  };
  if (!layer.next || !layer.isCut) sample(layer.now, 1);
  if (layer.next) sample(layer.next, layer.fade / layer.fadeSeconds);
}

void Animator::Update(float seconds) {
  const Ptr<Animator> pin(this);
  for (int i = 0; i < LayerCount(); ++i) {
    Layer& layer = _layers[static_cast<size_t>(i)];
    if (!layer.now) continue;
    const double before = layer.now.time;
    Advance(i, layer.now, seconds);
    if (layer.next) Advance(i, layer.next, seconds);
    layer.fade = std::min(layer.fade + seconds, layer.fadeSeconds);
    Pose(i);  // also when it is the last of a state
    if (!layer.next) {
      // Follow has changed the runs, so the layer is sampled again: a new fade adds its state with
      // weight 0, a switch without a fade shows the new state in full.
      if (Follow(i, before)) Pose(i);
    } else if (layer.fade >= layer.fadeSeconds - kRounding) {
      Settle(i);
    }
  }
  _poser.Write();
  TellNotices();
}

void Animator::TellNotices() {
  if (_notices.empty() || !_told.empty()) return;  // what is told may come back here
  // Holds the graph whose states the notices point to, in case a callback sets another.
  const Ptr<AnimatorGraph> graph = _taken;
  // The loop runs over a list that no callback adds to; notices made meanwhile wait in `_notices`
  // for a later call.
  _told.swap(_notices);
  for (const Notice& notice : _told) {
    if (!IsAlive()) break;
    if (notice.kind == Notice::Events) {
      notice.state->clip->CallEvents(Transform(), notice.from, notice.to,
                                     notice.info.loop ? WrapMode::Loop : WrapMode::Clamp, notice.isFirst);
      continue;
    }
    const bool isEntry = notice.kind == Notice::Entry;
    for (const Ptr<AnimatorBehaviour>& behaviour : notice.state->behaviours) {
      if (!behaviour) continue;
      // Caught one by one, so a failing behaviour doesn't keep the others or the event below from
      // hearing of it.
      try {
        isEntry ? behaviour->OnStateEnter(*this, notice.info, notice.layer)
                : behaviour->OnStateExit(*this, notice.info, notice.layer);
      } catch (...) {
        LogCallbackError();
      }
    }
    (isEntry ? StateEntered : StateExited).Raise(notice.info, notice.layer);
  }
  _told.clear();
}

}  // namespace engine

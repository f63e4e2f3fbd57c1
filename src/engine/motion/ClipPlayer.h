#pragma once

#include <memory>
#include <optional>

#include "engine/motion/Motion.h"
#include "engine/motion/Poser.h"
#include "engine/scene/Component.h"

namespace engine {

// How a player plays one of its clips.
class ClipState {
 public:
  ClipState(std::string name, Ptr<AnimationClip> clip) : name(std::move(name)) { play.asset = std::move(clip); }

  const Ptr<AnimationClip>& Clip() const noexcept { return play.asset; }
  float Length() const { return play.asset->Length(); }
  // 0 is the beginning of the clip and 1 its end.
  void SetNormalizedTime(float fraction) { time = fraction * Length(); }

  const std::string name;
  float speed = 1;  // below 0 it plays backwards
  double time = 0;  // seconds

 private:
  friend class ClipPlayer;
  Poser::Clip play;
};

// Plays clips on its object, one at a time.
class ClipPlayer : public Component, private MotionPart {
 public:
  static void Describe(TypeBuilder& type);
  ClipPlayer() : MotionPart(MotionOrder::Poses) {}

  // The clip that is meant where no name is given.
  const Ptr<AnimationClip>& Clip() const noexcept { return _clip; }
  void SetClip(Ptr<AnimationClip> clip) { _clip = std::move(clip); }
  // Under its own name unless told. One of the same name is replaced.
  void AddClip(Ptr<AnimationClip> clip, std::string name = {});
  // None when there is no such clip.
  ClipState* State(std::string_view name = {});

  // From the time at which the clip stands, in place of another one; one that plays already goes on. False when there
  // is no such clip. An inactive player begins when it is switched on.
  bool Play(std::string_view name = {});
  // Leaves the pose, and puts the clip back to its beginning. That also happens at the end of a clip that plays once,
  // and when the player is switched off.
  void Stop();
  bool IsPlaying() const;
  // Shows the playing clip as it is at its time, without waiting for the next frame.
  void Sample();
  // Plays and ends with the clip: cancelled when it was stopped before. Without a clip, and while it is inactive, it
  // ends at once.
  Task<> PlayAsync(std::string_view name = {});

  bool playAutomatically = true;  // the default clip, whenever the player is switched on
  float startTime = 0;            // seconds at which it then begins, so that many alike don't move in step
  bool unscaled = false;          // follows real time, also while the game stands still

  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  void Move(const MotionStep& step) override;
  void End(bool completed);

  Ptr<AnimationClip> _clip;
  std::vector<Ptr<AnimationClip>> _clips;
  std::vector<std::unique_ptr<ClipState>> _states;
  Poser _poser;
  ClipState* _playing = nullptr;
  bool _isFresh = false;  // nothing of it was played yet
  std::optional<TaskCompletionSource<>> _done;
};

}  // namespace engine

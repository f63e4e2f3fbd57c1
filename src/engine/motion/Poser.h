#pragma once

#include <deque>

#include "engine/motion/AnimatedProperty.h"
#include "engine/motion/AnimationClip.h"

namespace engine {

// Puts an object and what is below it into the poses of clips. Properties are found once; what no clip moves stays as
// it is.
class Poser {
 public:
  // A clip with the properties that it moves.
  struct Clip {
    Ptr<AnimationClip> asset;
    struct Track {
      size_t slot;
      int member;  // of the property's numbers; -1 for all
      size_t curve;
    };
    std::vector<Track> tracks;  // those of one property side by side
    uint32_t revision = 0;      // of the tree in which they were found
  };

  // Finds the clip's properties, again when the tree has changed since. Those that aren't there are left out, and told
  // the first time.
  void Bind(Clip& clip, Transform& root);
  // Takes the present values as those from which Sample blends.
  void Remember();
  // Blends a clip's pose at a time into the present one, or replaces it. Nothing shows before Write.
  void Sample(const Clip& clip, float time, float weight = 1);
  void Write();

 private:
  struct Slot {
    AnimatedProperty property;
    std::string name;
    const Object* object;
    MotionValue value, start;
    MotionValue angles;  // of a rotation, for those that no track moves
    bool isMoved = false;
  };
  size_t FindSlot(Object& object, std::string_view property);
  std::deque<Slot> _slots;  // what a setter runs may add some
};

}  // namespace engine

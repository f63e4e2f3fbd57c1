/*
 * Keeps the running knocks in a list that belongs to the application, and sums up how far they
 * push a camera at a given place. Playing adds a knock and OffsetAt reads them; both go through
 * Felt, which first drops those that are over.
 */
#include "engine/cameras/CameraImpulse.h"

#include <algorithm>
#include <numbers>

#include "engine/base/App.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"

namespace engine {
namespace {

struct Knock {
  Vector3 place, velocity;
  float duration, reach;
  double begin;
};
struct Knocks {
  std::vector<Knock> felt;
};

std::vector<Knock>& Felt() {
  std::vector<Knock>& felt = App::Current().Static<Knocks>().felt;
  std::erase_if(felt, [now = Time().time](const Knock& knock) { return now >= knock.begin + knock.duration; });
  return felt;
}

}  // namespace

void CameraImpulse::Describe(TypeBuilder& type) {
  type.Class<CameraImpulse>()
      .Base<Feedback>()
      .Field("velocity", &CameraImpulse::velocity)
      .Field("duration", &CameraImpulse::duration)
      .Field("reach", &CameraImpulse::reach);
}

void CameraImpulse::OnPlay(FeedbackPlayer& player) {
  // Both are divisors in OffsetAt.
  if (duration <= 0 || reach <= 0) return;
  Felt().push_back({player.PlayPosition(), velocity * player.Intensity(), duration, reach, Time().time});
}

Vector3 CameraImpulse::OffsetAt(Vector3 place) {
  Vector3 offset;
  for (const Knock& knock : Felt()) {
    // Back and forth twice, less and less.
    constexpr float kSwing = 4 * std::numbers::pi_v<float>;
    const float t = static_cast<float>(Time().time - knock.begin) / knock.duration;
    const float near = std::max(1 - Distance(place, knock.place) / knock.reach, 0.0f);
    // The factor duration / kSwing makes the speed at the start equal to the velocity times
    // `near`: 10 units a second, felt at half the reach, begin with 5.
    offset += knock.velocity * (near * knock.duration / kSwing * std::sin(kSwing * t) * (1 - t) * (1 - t));
  }
  return offset;
}

}  // namespace engine

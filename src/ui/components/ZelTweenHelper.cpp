/*
 * Copies tween steps and takes the time out of them. A copy starts with an empty finish event, so
 * that it doesn't carry the original's listeners; on request it gets one listener that passes the
 * call on.
 */
#include "ui/components/ZelTweenHelper.h"

namespace vantor {

ZelTweenData Clone(const ZelTweenData& data, bool copyCallback) {
  ZelTweenData copy = data;
  copy.OnFinishedCallback = {};
  if (copyCallback) {
    // The original's listeners are looked up when the copy's event is raised, so those added after
    // copying count too.
    copy.OnFinishedCallback.Add([original = engine::Ref<const ZelTweenData>(&data)] {
      if (original) original->OnFinishedCallback.Raise();
    });
  }
  return copy;
}

std::vector<ZelTweenData> Clone(const std::vector<ZelTweenData>& data, bool copyCallback) {
  std::vector<ZelTweenData> copies;
  copies.reserve(data.size());
  for (const ZelTweenData& each : data) copies.push_back(Clone(each, copyCallback));
  return copies;
}

void MadeInstant(ZelTweenData& data) {
  data.Duration = data.Delay = 0;
  // An endless step would have no end to reach, and StartOffset would jump to From first.
  data.Loop = data.PingPong = data.StartOffset = false;
}

void MadeInstant(std::vector<ZelTweenData>& data) {
  for (ZelTweenData& each : data) MadeInstant(each);
}

}  // namespace vantor

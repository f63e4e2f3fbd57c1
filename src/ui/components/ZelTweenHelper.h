#pragma once

#include "ui/components/ZelTweenSequence.h"

// Copies of authored steps, for who has to play them otherwise than they were authored.
namespace vantor {

// Without its callback, or with one that raises the original's.
ZelTweenData Clone(const ZelTweenData& data, bool copyCallback = false);
std::vector<ZelTweenData> Clone(const std::vector<ZelTweenData>& data, bool copyCallback = false);

// It reaches its end in the frame in which it is played.
void MadeInstant(ZelTweenData& data);
void MadeInstant(std::vector<ZelTweenData>& data);

}  // namespace vantor

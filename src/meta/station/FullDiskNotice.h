#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class TextPopupConfigSO;

// Tells the player in the station when the disk takes nothing, once each time that the game begins; and when a file
// that can't be read has made room for a new one, once until the program ends.
class FullDiskNotice : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override { StartRoutine(&FullDiskNotice::Watch).Forget(); }

 private:
  engine::Task<> Watch();

  engine::Ptr<TextPopupConfigSO> _message, _unreadable;
};

}  // namespace vantor

/*
 * Runs a sample menu around a train journey. Callers reach it through the operations registered in
 * Describe, OnFrame offers some of the actions on keys, and Tell logs what was done. OnStart keeps
 * the authored texts as patterns, which ShowStop and Depart fill in for the current stop. Depart
 * opens the boarding popup, and Board closes it and moves the speed slider to its end.
 */
#include "app/sample/Menu.h"

#include "app/sample/Popup.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/input/Input.h"
#include "engine/interface/Label.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/sound/AudioSource.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

constexpr float kNotch = 10;       // kilometres an hour
constexpr float kUsualSpeed = 60;  // at which clips play as authored

}  // namespace

void Stop::Describe(TypeBuilder& type) {
  type.Class<Stop>("Game.Sample.Stop")
      .Field("name", &Stop::name)
      .Field("others", &Stop::others)
      .Field("coins", &Stop::coins);
}

void Menu::Describe(TypeBuilder& type) {
  type.Class<Menu>("Game.Sample.Menu")
      .Base<Component>()
      .Field("journey", &Menu::_journey)
      .Field("speed", &Menu::_speed)
      .Field("speedText", &Menu::_speedText)
      .Field("notice", &Menu::_notice)
      .Field("invitation", &Menu::_invitation)
      .Field("driver", &Menu::_driver)
      .Field("music", &Menu::_music)
      .Field("rails", &Menu::_rails)
      .Field("boarding", &Menu::_boarding)
      .Field("stops", &Menu::_stops)
      .Operation("SetSpeed", &Menu::SetSpeed, {"notch"})
      .Operation("SetWeather", &Menu::SetWeather, {"index"})
      .Operation("SetMusic", &Menu::SetMusic, {"on"})
      .Operation("SetDriver", &Menu::SetDriver, {"name"})
      .Operation("Choose", &Menu::Choose, {"wagon"})
      .Operation("NextStop", &Menu::NextStop)
      .Operation("Depart", &Menu::Depart)
      .Operation("Board", &Menu::Board);
}

void Menu::OnStart() {
  // Read before ShowStop replaces the label's text, since the placeholders are gone after that.
  _noticeText = _notice->Text();
  _invitationText = _invitation->Text();
  ShowStop();
  // Brings clips, sound and text in line with the slider's starting value.
  SetSpeed(_speed->Value());
}

void Menu::Tell(const std::string& text) { LogInfo("Menu: " + text); }

// Notch 3 is 30 km/h and pace 0.5, so pitch is 0.75 and volume 0.175. Notch 9 gives pace 1.5 and
// pitch 1.25, but the volume stops at 0.35. At 0 the clips stand still and the rails are silent.
void Menu::SetSpeed(float notch) {
  const float speed = notch * kNotch, pace = speed / kUsualSpeed;
  for (const Ref<ClipPlayer>& player : _journey->GetAllInChildren<ClipPlayer>()) player->State()->speed = pace;
  _rails->SetPitch(0.5f + 0.5f * pace);
  _rails->SetVolume(0.35f * Clamp01(pace));
  _speedText->SetText(Format("{0:N0} km/h", speed));
  Tell(Format("speed {0:N0}", speed));
}

void Menu::SetWeather(int index) { Tell(Format("weather {0}", index)); }

void Menu::SetMusic(bool on) {
  on ? _music->Play() : _music->Pause();
  Tell(on ? "music on" : "music off");
}

void Menu::SetDriver(std::string name) { Tell("driver " + name); }
void Menu::Choose(std::string wagon) { Tell("wagon " + wagon); }

void Menu::NextStop() {
  // After the last stop comes the first again: of three, 2 is followed by 0. The list must not be
  // empty.
  _stop = (_stop + 1) % _stops.size();
  ShowStop();
  Tell("next stop " + _stops[_stop].name);
}

void Menu::ShowStop() {
  const Stop& stop = _stops.at(_stop);
  // The pattern counts name, coins, others, which isn't the order of the fields in Describe.
  _notice->SetText(Format(_noticeText, stop.name, stop.coins, stop.others));
}

void Menu::Depart() {
  const std::string driver = _driver->Text().empty() ? "driver" : LiteralText(_driver->Text());
  _invitation->SetText(Format(_invitationText, driver, _stops.at(_stop).name));
  _boarding->Open();
  Tell("boarding");
}

void Menu::Board() {
  _boarding->Close();
  _speed->SetValue(_speed->MaxValue());
  Tell("departure");
}

void Menu::OnFrame() {
  const Input& input = Input::Current();
  // The key that ends the writing does nothing else.
  const bool wrote = std::exchange(_writes, _driver->IsFocused());
  // Here wrote is the focus of the last frame and _writes that of this one. The frame in which the
  // field loses focus is still skipped, and keys count from the next.
  if (wrote || _writes) return;
  // While the popup is open only Enter counts. The return also keeps one press from boarding and
  // then departing again in the same frame.
  if (_boarding->IsOpen()) {
    if (input.WasPressed(Key::Enter)) Board();
    return;
  }
  // One notch is 10 km/h. The limits are left to the slider.
  if (input.WasTyped(Key::LeftArrow)) _speed->SetValue(_speed->Value() - 1);
  if (input.WasTyped(Key::RightArrow)) _speed->SetValue(_speed->Value() + 1);
  if (input.WasPressed(Key::Enter)) Depart();
}

}  // namespace vantor

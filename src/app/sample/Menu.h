#pragma once

#include "engine/scene/Component.h"

namespace engine {
class AudioSource;
class ClipPlayer;
class Label;
class Slider;
class TextField;
}  // namespace engine

namespace vantor {

class Popup;

struct Stop {
  static void Describe(engine::TypeBuilder& type);
  std::string name, others;  // in English, and in the languages along the line
  int coins = 0;
};

// What the controls of the sample menu do. It tells all of it to the log.
class Menu : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetSpeed(float notch);  // of the driver's lever
  void SetWeather(int index);
  void SetMusic(bool on);
  void SetDriver(std::string name);
  void Choose(std::string wagon);
  void NextStop();
  void Depart();
  void Board();

  void OnStart() override;
  void OnFrame() override;

 private:
  void Tell(const std::string& text);
  void ShowStop();

  engine::Ref<engine::SceneObject> _journey;  // what moves with the train's speed
  engine::Ref<engine::Slider> _speed;
  engine::Ref<engine::Label> _speedText, _notice, _invitation;
  engine::Ref<engine::TextField> _driver;
  engine::Ref<engine::AudioSource> _music, _rails;
  engine::Ref<Popup> _boarding;
  std::vector<Stop> _stops;

  std::string _noticeText, _invitationText;  // with places for what changes
  size_t _stop = 0;
  bool _writes = false;
};

}  // namespace vantor

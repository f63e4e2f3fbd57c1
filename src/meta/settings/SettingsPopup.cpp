/*
 * Shows the program's version and lets players set two volumes and the haptics. When the plate
 * wakes, it reads the current values from the audio and haptics services, shows them and only then
 * listens to its controls. Each change goes out through the settings service, and the icon, toggle
 * and text are brought in line with it.
 */
#include "meta/settings/SettingsPopup.h"

#include "engine/base/Format.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Slider.h"
#include "engine/picture/Sprite.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"
#include "meta/settings/SettingsService.h"
#include "ui/buttons/ToggleButton.h"
#include "ui/components/ButtonView.h"
#include "ui/sound/AudioService.h"
#include "ui/sound/AudioVolume.h"
#include "ui/sound/HapticFeedbackService.h"

namespace vantor {

void SettingsPopupView::Describe(engine::TypeBuilder& type) {
  type.Class<SettingsPopupView>("Game.Meta.SettingsPopup.SettingsPopupView")
      .Base<IPopup>()
      .Field("_versionText", &SettingsPopupView::_versionText)
      .Option("Required")
      .Field("_versionTemplate", &SettingsPopupView::_versionTemplate);
}

void SettingsPopupView::OnStart() {
  // A template "Version {0}" with the version 1.2 gives "Version 1.2".
  _versionText->SetText(engine::Format(_versionTemplate, engine::Application::Version()));
}

void SettingsPlate::Describe(engine::TypeBuilder& type) {
  // The registered name isn't the class's name, so a search for one won't find the other.
  type.Class<SettingsPlate>("Game.Meta.SettingsPopup.ResponseSettingsPlate")
      .Base<Component>()
      .Field("_sfxSlider", &SettingsPlate::_sfxSlider)
      .Option("Required")
      .Field("_sfxImage", &SettingsPlate::_sfxImage)
      .Option("Required")
      .Field("_sfxActiveSprite", &SettingsPlate::_sfxActiveSprite)
      .Field("_sfxInactiveSprite", &SettingsPlate::_sfxInactiveSprite)
      .Field("_musicSlider", &SettingsPlate::_musicSlider)
      .Option("Required")
      .Field("_musicImage", &SettingsPlate::_musicImage)
      .Option("Required")
      .Field("_musicActiveSprite", &SettingsPlate::_musicActiveSprite)
      .Field("_musicInactiveSprite", &SettingsPlate::_musicInactiveSprite)
      .Field("_hapticLine", &SettingsPlate::_hapticLine)
      .Option("Required")
      .Field("_hapticButton", &SettingsPlate::_hapticButton)
      .Option("Required")
      .Field("_hapticToggle", &SettingsPlate::_hapticToggle)
      .Option("Required")
      .Field("_hapticText", &SettingsPlate::_hapticText)
      .Option("Required")
      .Field("_hapticTextOn", &SettingsPlate::_hapticTextOn)
      .Field("_hapticTextOnColor", &SettingsPlate::_hapticTextOnColor)
      .Field("_hapticTextOff", &SettingsPlate::_hapticTextOff)
      .Field("_hapticTextOffColor", &SettingsPlate::_hapticTextOffColor);
}

void SettingsPlate::OnWake() {
  // The stored volumes are put on the sliders before the handlers are added below, so that this
  // first setting doesn't come back as a player's change.
  SetSfx(_audioService->SfxVolume());
  SetMusic(_audioService->MusicVolume());
  // Asked only here, so a change of support shows when a plate next wakes.
  _hapticLine->SetActive(_hapticFeedbackService->IsSupportedForPlatform());
  // Set without animation, as nothing has been switched yet; SwitchHaptics uses the animated way.
  _hapticToggle->SetState(_hapticFeedbackService->IsHapticEnabled());
  ShowHaptics();
  _sfxSlider->onValueChanged.Add(this, &SettingsPlate::SetSfx);
  _musicSlider->onValueChanged.Add(this, &SettingsPlate::SetMusic);
  _hapticButton->OnClick.Add(this, &SettingsPlate::SwitchHaptics);
}

// What is kept is never less than the lowest volume, which is silence.
void SettingsPlate::SetSfx(float volume) {
  _settingsService->SetSfxVolume(volume);
  // Needed for the call from OnWake; when a player moves the slider, it already has this value.
  _sfxSlider->SetValue(volume);
  // Strictly greater, so both a slider at 0 and the stored lowest volume give the inactive icon.
  // That keeps the icon the same after the popup is opened again.
  _sfxImage->SetSprite(volume > kSfxVolume.lowest ? _sfxActiveSprite : _sfxInactiveSprite);
}
void SettingsPlate::SetMusic(float volume) {
  _settingsService->SetMusicVolume(volume);
  _musicSlider->SetValue(volume);
  _musicImage->SetSprite(volume > kMusicVolume.lowest ? _musicActiveSprite : _musicInactiveSprite);
}

void SettingsPlate::SwitchHaptics() {
  // The haptics service holds the current value, and the plate keeps no copy that could differ
  // from it.
  _settingsService->SetHapticEnabled(!_hapticFeedbackService->IsHapticEnabled());
  // Read back after the change, so that the toggle shows what the service now holds.
  _hapticToggle->SetAnimatedState(_hapticFeedbackService->IsHapticEnabled());
  ShowHaptics();
}
void SettingsPlate::ShowHaptics() {
  // Used both on waking and after a switch, so the text and its colour follow the same value.
  const bool isOn = _hapticFeedbackService->IsHapticEnabled();
  _hapticText->SetText(isOn ? _hapticTextOn : _hapticTextOff);
  _hapticText->SetColor(isOn ? _hapticTextOnColor : _hapticTextOffColor);
}

void SettingsButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<SettingsButtonView>("Game.Meta.SettingsPopup.SettingsButtonView").Base<APopupButton>();
}

}  // namespace vantor

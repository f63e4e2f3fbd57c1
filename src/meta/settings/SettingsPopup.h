/*
 * Declares the settings popup, the plate with its controls and the button that opens it. The
 * config ties them together: it names the prefab and is handed to the button's base class. The
 * popup and the plate don't call each other; the plate works with the services alone.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "ui/popups/GameAnimatedPopupView.h"
#include "ui/popups/PopupButton.h"

namespace engine {
class Image;
class Label;
class Slider;
class Sprite;
}  // namespace engine

namespace vantor {

class AudioService;
class HapticFeedbackService;
class SettingsService;
class ToggleButton;

struct SettingsPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "SettingsPopupView"; }
  // A popup that was closed isn't kept for the next opening, so the plate wakes anew and reads the
  // stored values again.
  bool IsReusable() const override { return false; }
};

// The popup itself only tells the program's version; its plate has the settings.
class SettingsPopupView : public GameAnimatedPopupView<SettingsPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  engine::Ref<engine::Label> _versionText;
  std::string _versionTemplate;  // with a {0}
};

// Two volumes and the switch for haptics.
class SettingsPlate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Fills the controls first and adds their handlers last.
  void OnWake() override;

 private:
  // Serves both as the slider's handler and as the first setting on waking.
  void SetSfx(float volume);
  void SetMusic(float volume);
  void SwitchHaptics();
  void ShowHaptics();

  engine::Ref<engine::Slider> _sfxSlider, _musicSlider;
  engine::Ref<engine::Image> _sfxImage, _musicImage;
  // Not marked as required in Describe, unlike the images that show them.
  engine::Ptr<engine::Sprite> _sfxActiveSprite, _sfxInactiveSprite, _musicActiveSprite, _musicInactiveSprite;
  engine::Ref<engine::SceneObject> _hapticLine;  // goes where nothing can be felt
  engine::Ref<ButtonView> _hapticButton;
  engine::Ref<ToggleButton> _hapticToggle;
  engine::Ref<engine::Label> _hapticText;
  std::string _hapticTextOn, _hapticTextOff;
  // Both white unless set, and then only the text tells on from off.
  engine::Color _hapticTextOnColor = engine::kWhite, _hapticTextOffColor = engine::kWhite;
  // Current values are read from the audio and haptics services, but changes are made through the
  // settings service.
  CachedService<AudioService> _audioService;
  CachedService<HapticFeedbackService> _hapticFeedbackService;
  CachedService<SettingsService> _settingsService;
};

// Opens the popup.
class SettingsButtonView : public APopupButton {
 public:
  SettingsButtonView() : APopupButton(engine::New<SettingsPopupConfig>()) {}
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor

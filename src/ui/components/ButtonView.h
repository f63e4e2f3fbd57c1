#pragma once

#include <optional>

#include "engine/interface/PointerEvents.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/Component.h"
#include "ui/components/ZelTweenSequence.h"
#include "ui/sound/ClipId.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace vantor {

// The button of all screens. It reacts while it is enabled and can be touched, which no canvas group above it may
// prevent: with a movement for the press and the release, a sound and its events for the click.
class ButtonView : public engine::Component,
                   public engine::IPointerDownHandler,
                   public engine::IPointerUpHandler,
                   public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Event<void()> OnClick;
  // The same as a player's click.
  void Click();

  bool CanBeTouched() const { return _enabled && CheckIfCanBeTouched(); }
  // The button's own switch: off, it looks so and nothing happens at a touch. The component has another one,
  // Component::SetEnabled, which keeps touches from it altogether and changes no look.
  bool Enabled() const noexcept { return _enabled; }
  void SetEnabled(bool enabled);

  // Of the label, which has to be there for reading; without one, writing does nothing.
  const std::string& Text() const;
  void SetText(std::string text);
  engine::Color TextColor() const;
  void SetTextColor(engine::Color color);

  // Of the image.
  const engine::Ref<engine::Image>& Image() const noexcept { return _image; }
  const engine::Ptr<engine::Sprite>& Sprite() const;
  void SetSprite(engine::Ptr<engine::Sprite> sprite);
  engine::Color Color() const;
  void SetColor(engine::Color color);

  void OnWake() override;
  void OnDisable() override;
  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnPointerClick(engine::PointerEvent& event) override;

 protected:
  virtual void OnClicked();

 private:
  bool CheckIfCanBeTouched() const;
  void PlayClickSound() const;
  static void Show(ZelTweenSequence& movement, ZelTweenSequence& other);

  ZelTweenSequence _pointerDownTweenData, _pointerUpTweenData;
  bool _enabled = true;
  engine::Ref<engine::Label> _buttonLabel;
  engine::Ref<engine::Image> _image;
  engine::Ptr<engine::Sprite> _disabledSprite;  // without one a disabled button is grey
  engine::AuthoredEvent<> _onClick;
  ClipId _onClickSound;

  bool _isPressed = false;

  // The look while it is enabled.
  engine::Ptr<engine::Sprite> _activeSprite;
  std::optional<engine::Color> _activeColor;  // from the first time on when it's disabled

  // What was found in this frame holds until its end.
  mutable int _lastCanBeTouchedFrame = -1;
  mutable bool _canBeTouchedCachedValue = true;
};

}  // namespace vantor

#pragma once

#include "engine/base/Cancellation.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/types/Enum.h"
#include "ui/components/InteractableListener.h"
#include "ui/images/SpriteSource.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class ButtonView;
class GameButtonBuilder;
class Style;
class Stylizer;

ENGINE_ENUM(GameButtonNotAvailableBehaviour, NonPressable, Pressable);

// The button of the game's screens: a label, an icon, a sign for an ad, and a style.
//
//   _go->OnClick.Add(this, &Shop::Buy);
//   _go->SetAvailable(canPay);
//
// One that isn't available either looks disabled and can't be pressed, or looks as always, shakes its head at a press
// and raises the other event. Where canvas groups keep players from touching it, it looks disabled too.
class GameButton : public engine::Component, public InteractableListener::IInteractableReceiver {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void()> OnClick, OnNotAvailableClick;
  // Ends with the next click, at once for none.
  static engine::Task<> WaitClick(engine::Ref<GameButton> button, engine::CancellationToken token = {});

  const engine::Ref<vantor::ButtonView>& ButtonView() const;
  const engine::Ref<vantor::Stylizer>& Stylizer() const;
  const engine::Ref<engine::Label>& TextReference() const noexcept { return _text; }

  bool Available() const noexcept { return _available; }
  void SetAvailable(bool available);
  GameButtonNotAvailableBehaviour NotAvailableBehaviour() const noexcept { return _notAvailableBehaviour; }
  void SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour behaviour);

  // An empty text and an invalid icon take no room.
  const std::string& Text() const;
  void SetText(std::string text);
  const SpriteSource& Icon() const;
  void SetIcon(SpriteSource icon);
  bool IsAdButton() const;
  void SetIsAdButton(bool isAd);

  void ApplyBuilder(const GameButtonBuilder& builder);
  void PlayWiggleFeedback();

  void OnEnable() override;
  void OnDisable() override;
  void OnInteractableStateChanged(bool interactable) override;

 private:
  bool CanBePressed() const noexcept {
    return _available || _notAvailableBehaviour == GameButtonNotAvailableBehaviour::Pressable;
  }
  void Clicked();
  void AvailabilityChanged();
  void TryUpdateDisabledState();

  engine::Ref<engine::Label> _text;
  engine::Ref<AddressableImage> _icon;
  mutable engine::Ref<vantor::ButtonView> _buttonView;
  mutable engine::Ref<vantor::Stylizer> _stylizer;
  engine::Ptr<Style> _disabledStyle;
  engine::Ref<engine::FeedbackPlayer> _wiggleFeedback;
  engine::Ref<engine::Image> _adIcon;
  bool _available = true;
  GameButtonNotAvailableBehaviour _notAvailableBehaviour = GameButtonNotAvailableBehaviour::NonPressable;

  engine::Ptr<Style> _previousActiveStyle;  // comes back after the disabled one
  bool _isDisabledStyleApplied = false;
  bool _interactable = true;
  bool _disableStateUpdating = false;
};

}  // namespace vantor

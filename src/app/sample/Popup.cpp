/*
 * Shows and hides a popup with one clip, played forwards or backwards. Open activates the object
 * before the clip starts, while Close just marks the popup as closing and leaves it to the routine
 * Leave to deactivate the object when the clip is done.
 */
#include "app/sample/Popup.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Popup::Describe(TypeBuilder& type) {
  type.Class<Popup>("Game.Sample.Popup")
      .Base<Component>()
      .Field("onOpen", &Popup::onOpen)
      .Field("onClose", &Popup::onClose)
      .Operation("Open", &Popup::Open)
      .Operation("Close", &Popup::Close)
      .Requires<ClipPlayer>();
}

void Popup::OnEnable() {
  // OnEnable runs again at each activation, while the action and its handler are made once and
  // then switched on and off.
  if (!_back) {
    _back = New<InputAction>("Back", InputActionKind::Button, "<Android>/backButton");
    _back->AddBinding("<Keyboard>/escape");
    _back->Performed.Add(this, [this](InputAction&) { Close(); });
  }
  _back->Enable();
}
void Popup::OnDisable() { _back->Disable(); }

// False already while the popup goes, so that Open can turn it round and a second Close does
// nothing.
bool Popup::IsOpen() const { return Owner().IsActiveSelf() && !_closing; }

void Popup::Open() {
  if (IsOpen()) return;
  _closing = false;
  Owner().SetActive(true);
  Move(1);
  onOpen.Raise();
}

void Popup::Close() {
  if (!IsOpen()) return;
  _closing = true;
  onClose.Raise();
  StartRoutine(&Popup::Leave).Forget();
}

// A movement under way turns round where it is.
ClipPlayer& Popup::Move(float speed) {
  ClipPlayer& player = *Get<ClipPlayer>();
  ClipState& clip = *player.State();
  // At rest, a backward clip has to start from its end, as at its beginning nothing would be left
  // to play.
  if (speed < 0 && !player.IsPlaying()) clip.SetNormalizedTime(1);
  clip.speed = speed;
  player.Play();
  return player;
}

Task<> Popup::Leave() {
  co_await Settled(Move(-1.5f).PlayAsync());
  // Open may have cleared the flag during the wait, and then the object stays active.
  if (_closing) Owner().SetActive(false);
}

}  // namespace vantor

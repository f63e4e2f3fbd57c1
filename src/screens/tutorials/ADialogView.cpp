/*
 * Runs a dialog step, from the opening of the box to the tap that ends it. InternalShowView opens
 * the box if needed and calls UpdateDialogView, which restarts the routine that uncovers the text.
 * The text ends by time or through CompleteText, and both ways lead to TextEnded and the arrow.
 * ADialogCharacterView fills in the speaker before the base class starts the text, and places the
 * box anew in each frame.
 */
#include "screens/tutorials/ADialogView.h"

#include "engine/base/App.h"
#include "engine/base/Utf8.h"
#include "engine/base/Waits.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/PointerEvents.h"
#include "engine/motion/Animator.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/CharactersTutorialSettings.h"

namespace vantor {

using namespace engine;

namespace {

constexpr AnimatorId kShowDialogTrigger = "showDialog";
constexpr int kLettersOfATick = 3;
constexpr float kScreenHeight = 1920;  // that the rows are written for

// A tag counts as one.
int CountLetters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); ++count) {
    // "<b>Hi</b>" gives 4: two tags and two letters. A '<' that no '>' follows is counted as an
    // ordinary character.
    const size_t end = text[at] == '<' ? text.find('>', at) : std::string_view::npos;
    if (end != std::string_view::npos) {
      at = end + 1;
    } else {
      NextCharacter(text, at);
    }
  }
  return count;
}

}  // namespace

void ADialogView::Describe(TypeBuilder& type) {
  type.Class<ADialogView>()
      .Base<AnyStepView>()
      .Field("dialogText", &ADialogView::dialogText)
      .Option("Required")
      .Field("anim", &ADialogView::anim)
      .Option("Required")
      .Field("eventTrigger", &ADialogView::eventTrigger)
      .Field("lettersDelay", &ADialogView::lettersDelay)
      .Field("arrow", &ADialogView::arrow)
      .Option("Required");
}

void ADialogView::OnWake() {
  if (eventTrigger) eventTrigger->On(PointerEventKind::Up).Add([this](PointerEvent&) { OnScreenTap(); });
}

void ADialogView::InternalShowView() {
  // The trigger is set only when the box was hidden. The next row in an open box changes the text
  // without opening it again.
  if (!std::exchange(ShowingDialog, true)) {
    Owner().SetActive(true);
    anim->SetTrigger(kShowDialogTrigger);
  }
  arrow->SetActive(false);
  UpdateDialogView();
}

void ADialogView::UpdateDialogView() {
  // The old routine has to stop first, or two of them would write to the same label.
  StopRoutine(_textRoutine);
  _textRoutine = StartRoutine(&ADialogView::ShowTextAnimated);
}

Task<> ADialogView::ShowTextAnimated() {
  IsTextAnimationInProgress = true;
  const std::string text = Row().GetText();
  const int count = CountLetters(text);
  dialogText->SetText(text);
  dialogText->SetMaximumVisibleCharacters(0);
  const double start = Time().time;
  for (int shown = 0; count > 0;) {
    co_await NextFrame();
    // Letters come from the time passed and not from the number of frames, so a slow frame catches
    // up: 0.11 seconds at a delay of 0.02 give 5.
    const int letters = static_cast<int>((Time().time - start) / lettersDelay);
    // The loop goes on while letters equal count, so the arrow comes about one delay after the
    // last letter. An empty text never enters the loop and ends at once.
    if (letters > count) break;
    dialogText->SetMaximumVisibleCharacters(letters);
    // Whole division finds when a multiple of three is passed: 2 to 3 letters calls TextGrew, 3 to
    // 5 doesn't. A jump from 5 to 10 passes two multiples but calls it once.
    if (letters / kLettersOfATick > std::exchange(shown, letters) / kLettersOfATick) TextGrew();
  }
  dialogText->SetMaximumVisibleCharacters(count);
  IsTextAnimationInProgress = false;
  TextEnded();
}

void ADialogView::TextEnded() { arrow->SetActive(true); }

bool ADialogView::CompleteText() {
  // Taking the flag away here makes a second call answer false, which is how the next tap gets to
  // end the step.
  if (!std::exchange(IsTextAnimationInProgress, false)) return false;
  StopRoutine(_textRoutine);
  // The size is in bytes, and no text has more characters than bytes, so this limit uncovers all
  // of it without counting.
  dialogText->SetMaximumVisibleCharacters(static_cast<int>(dialogText->Text().size()));
  TextEnded();
  return true;
}

void ADialogView::OnScreenTap() {
  // Taps on a hidden dialog do nothing. On an open one CompleteText goes first, and the step ends
  // only if there was nothing left to uncover.
  if (ShowingDialog && !CompleteText()) onStepCompleted();
}

void ADialogView::HideView() {
  // Lets the next InternalShowView activate the object and set the trigger again.
  ShowingDialog = false;
  arrow->SetActive(false);
  Owner().SetActive(false);
}

// --- somebody speaks ---

void ADialogCharacterView::Describe(TypeBuilder& type) {
  type.Class<ADialogCharacterView>()
      .Base<ADialogView>()
      .Field("speakerNameText", &ADialogCharacterView::speakerNameText)
      .Option("Required")
      .Field("speakerIcon", &ADialogCharacterView::speakerIcon)
      .Option("Required")
      .Field("dialogHolder", &ADialogCharacterView::dialogHolder)
      .Option("Required")
      .Field("_voices", &ADialogCharacterView::_voices);
}

void ADialogCharacterView::UpdateDialogView() {
  const TutorialCharacterDialogData& row = CharacterRow();
  const auto& characters = CharactersTutorialSettings::Instance()->CharactersDataMap();
  const auto speaker = characters.find(row.speaker);
  // When a step controller shows the view, StartStep catches this, logs it and counts the step as
  // completed.
  if (speaker == characters.end()) throw KeyNotFoundError("Nobody is called " + row.speaker);
  // Places the box for the new row now, so that it doesn't wait for the next frame at the old
  // row's height.
  ADialogCharacterView::OnFrame();
  speakerNameText->SetText(speaker->second->DisplayedName());
  speakerIcon->SetSprite(speaker->second->DialogIcon());
  const class Transform* voice = _voices ? _voices->Transform().Find(row.speaker) : nullptr;
  // A speaker without a sound clears the voice, or the one before him would go on sounding for his
  // letters.
  _voice = voice != nullptr ? voice->Get<FeedbackPlayer>() : Ref<FeedbackPlayer>();
  ADialogView::UpdateDialogView();
}

// Windows change their size while somebody speaks.
void ADialogCharacterView::OnFrame() { dialogHolder->SetAnchoredPosition({0, WantedHeight()}); }

// What the player has to see is in the middle of a high screen, too. The device's own bars cover nobody.
float ADialogCharacterView::WantedHeight() const {
  const float scale = Owner().GetInParents<Canvas>()->Scale(), wanted = CharacterRow().dialogYPosition;
  const Rect& safe = Device::Current().screen.safeArea;
  // Dividing by the scale turns device pixels into the units of the rows. With scale 1 and a safe
  // area from 60 to 2300, a row at 400 goes to 460, and one at 1500 to 1880, which is 420 below
  // the upper edge as 1500 is below 1920. Exactly 960 still counts from below.
  return wanted + (wanted > kScreenHeight / 2 ? safe.MaxY() / scale - kScreenHeight : safe.y / scale);
}

void ADialogCharacterView::TextGrew() {
  if (_voice) _voice->Play();
}

}  // namespace vantor

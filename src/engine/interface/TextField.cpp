/*
 * Lets a player edit a text, with a caret that blinks and a line that moves to keep it in view.
 * While the field has the focus, each frame's keys become calls of Write, Erase and
 * SetCaretPosition. Every edit of the text ends in Change, which filters it, limits the caret,
 * refreshes what is seen and then tells listeners. Caret positions count characters, not bytes, so
 * they are converted with ByteOf before the UTF-8 string is cut.
 */
#include "engine/interface/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/base/Utf8.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Image.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr float kCaretWidth = 4;
constexpr double kBlinkSeconds = 0.5;

// Walks from the start, since characters differ in length. A position past the end gives the size
// of the text.
size_t ByteOf(std::string_view text, int character) {
  size_t at = 0;
  for (int i = 0; i < character && at < text.size(); ++i) NextCharacter(text, at);
  return at;
}
int CharactersIn(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
  return count;
}

}  // namespace

void TextField::Describe(TypeBuilder& type) {
  type.Class<TextField>()
      .Base<Control>()
      .Field("text", &TextField::_text)
      .Field("label", &TextField::_label)
      .Field("placeholder", &TextField::_placeholder)
      .Field("content", &TextField::_content)
      .Field("characterLimit", &TextField::_characterLimit)
      .Field("multiline", &TextField::_multiline)
      .Field("onValueChanged", &TextField::onValueChanged)
      .Field("onEndEdit", &TextField::onEndEdit);
}

// --- the text ---

std::string TextField::Allowed(std::string_view text) const {
  std::string allowed;
  int count = 0;
  // The limit counts characters that were kept; those left out take no room.
  for (size_t at = 0; at < text.size() && (_characterLimit <= 0 || count < _characterLimit);) {
    const char32_t c = NextCharacter(text, at);
    const bool digit = c >= '0' && c <= '9',
               number = _content == TextContent::Integer || _content == TextContent::Decimal;
    const bool point = _content == TextContent::Decimal && c == '.' && allowed.find('.') == std::string::npos;
    // A minus may only come first and a point only once, so "-1.5.2" becomes "-1.52" as Decimal
    // and "-152" as Integer.
    if (number && !digit && !point && !(c == '-' && allowed.empty())) continue;
    if (c < ' ' && !(_multiline && c == '\n')) continue;
    AppendCharacter(allowed, c);
    ++count;
  }
  return allowed;
}

void TextField::SetText(const std::string& text) { Change(text, CharactersIn(text)); }

void TextField::Change(std::string text, int caret) {
  text = Allowed(text);
  // The caret is limited by the filtered text, which may be shorter than the one it was meant for.
  _caret = std::clamp(caret, 0, CharactersIn(text));
  _caretShownAt = Time().unscaledTime;
  const bool changed = text != _text;
  if (changed) _text = std::move(text);
  ShowText();
  // Comes last, so that listeners find the text, the caret and the label already up to date.
  if (changed) onValueChanged.Raise(_text);
}

// Letter by letter: one that may not stand there, or has no room, changes nothing.
void TextField::Write(std::string_view typed) {
  std::string text = _text;
  int caret = _caret;
  for (size_t at = 0; at < typed.size();) {
    const size_t begin = at;
    NextCharacter(typed, at);
    std::string longer = text;
    longer.insert(ByteOf(text, caret), typed.substr(begin, at - begin));
    // Trying the whole text also covers the limit: in a full field a letter put in the middle
    // would push out the last one, so the texts differ and the letter is refused. As Integer, "12"
    // with the caret at 1 and "a5" typed becomes "152", with the caret at 2.
    if (Allowed(longer) != longer) continue;
    text = std::move(longer);
    ++caret;
  }
  Change(std::move(text), caret);
}

void TextField::Erase(int character) {
  // Backspace at the start asks for -1 and Delete at the end for the count itself; both change
  // nothing.
  if (character < 0 || character >= CharactersIn(_text)) return;
  std::string text = _text;
  const size_t begin = ByteOf(text, character);
  text.erase(begin, ByteOf(text, character + 1) - begin);
  Change(std::move(text), character);
}

void TextField::SetContent(TextContent content) {
  _content = content;
  // The text that is already there has to pass the new rule too, and listeners hear of it if it
  // got shorter.
  Change(_text, _caret);
}

void TextField::SetCharacterLimit(int limit) {
  _characterLimit = limit;
  Change(_text, _caret);
}

void TextField::SetCaretPosition(int position) {
  _caret = std::clamp(position, 0, CharactersIn(_text));
  _caretShownAt = Time().unscaledTime;
  ShowCaret();
}

// --- focus ---

void TextField::Focus() {
  if (_focused || !CanInteract()) return;
  _focused = true;
  _caret = CharactersIn(_text);
  _caretShownAt = Time().unscaledTime;
  // Lasts only as long as the focus. A press on nothing, or on an object that isn't under this
  // field, ends the editing.
  _otherPresses = EventSystem::Current().Pressed.Subscribe(this, [this](PointerEvent& event) {
    if (!event.hit || !event.hit->Transform().IsChildOf(Transform())) Release();
  });
  ShowText();
}

void TextField::Release() {
  // Enter, Escape, presses elsewhere and OnDisable all lead here, and onEndEdit is raised just
  // once for each focus.
  if (!_focused) return;
  _focused = false;
  _otherPresses.Dispose();
  ShowText();
  onEndEdit.Raise(_text);
}

void TextField::OnPointerClick(PointerEvent& event) {
  Focus();
  if (!_focused || !_label) return;
  const auto point = ScreenToLocal(_label->Transform(), event.position, event.pressCamera.Get());
  // Focus has put the caret at the end; a click on the text moves it to the character there. This
  // fits passwords too, as the label has one dot for each character.
  if (point) SetCaretPosition(_label->Arranged().CharacterAt(*point));
}

void TextField::OnEnable() {
  Control::OnEnable();
  // Parts that were read from data haven't gone through SetParts, which turns off tags and shows
  // the text.
  SetParts(_label, _placeholder);
}

void TextField::OnDisable() {
  Control::OnDisable();
  Release();
}

void TextField::OnFrame() {
  if (!_focused) return;
  ReadKeys();
  // The keys may have ended the editing, and Release has hidden the caret by then.
  if (_focused) ShowCaret();
}

void TextField::ReadKeys() {
  const Input& input = Input::Current();
  // Typed text comes before the keys, so letters that arrive in the same frame as Enter are still
  // written before the field is released.
  if (!input.TypedText().empty()) Write(input.TypedText());
  if (input.WasTyped(Key::Backspace)) Erase(_caret - 1);
  if (input.WasTyped(Key::Delete)) Erase(_caret);
  if (input.WasTyped(Key::LeftArrow)) SetCaretPosition(_caret - 1);
  if (input.WasTyped(Key::RightArrow)) SetCaretPosition(_caret + 1);
  if (input.WasTyped(Key::Home)) SetCaretPosition(0);
  if (input.WasTyped(Key::End)) SetCaretPosition(CharactersIn(_text));
  if (input.WasTyped(Key::Enter) || input.WasTyped(Key::NumpadEnter)) _multiline ? Write("\n") : Release();
  if (input.WasPressed(Key::Escape)) Release();
}

// --- what is seen ---

void TextField::SetParts(Ref<Label> label, Ref<Graphic> placeholder) {
  _label = std::move(label);
  _placeholder = std::move(placeholder);
  if (_label) {
    TextStyle style = _label->Style();
    style.richText = false;  // players' texts have no tags
    _label->SetStyle(style);
  }
  ShowText();
}

void TextField::ShowText() {
  if (_label) {
    std::string shown = _text;
    if (_content == TextContent::Password) {
      shown.clear();
      for (int i = CharactersIn(_text); i > 0; --i) shown += "•";
    }
    _label->SetText(std::move(shown));
  }
  if (_placeholder) _placeholder->SetEnabled(_text.empty());
  ShowCaret();
}

void TextField::ShowCaret() {
  if (!_focused || !_label) {
    if (_caretGraphic) _caretGraphic->SetEnabled(false);
    return;
  }
  engine::RectTransform& line = *_label->RectTransform();
  // Made when it's first needed. As a child of the label it moves along with the line, and it
  // takes no pointers, so that it doesn't catch clicks meant for the field.
  if (!_caretGraphic) {
    const Ref<SceneObject> caret = SceneObject::CreateRect("Caret", &line);
    _caretGraphic = Ref<Graphic>(&caret->Add<Image>());
    _caretGraphic->SetTakesPointers(false);
  }
  const Rect place = _label->Arranged().CaretAt(_caret);
  engine::RectTransform& caret = *_caretGraphic->RectTransform();
  caret.SetSizeDelta({kCaretWidth, place.height});
  caret.SetLocalPosition(place.Center());
  _caretGraphic->SetColor(_label->Color());
  const double blinks = (Time().unscaledTime - _caretShownAt) / kBlinkSeconds;
  // Seen for the first half second and hidden for the next: after 0.3 seconds 0.6 is below 1,
  // after 0.7 seconds 1.4 is not. Edits and caret moves set _caretShownAt anew, so the caret is
  // seen right after them.
  _caretGraphic->SetEnabled(std::fmod(blinks, 2) < 1);

  // A long line moves so that the caret is seen.
  const auto* area = dynamic_cast<const engine::RectTransform*>(line.Parent());
  if (_multiline || area == nullptr) return;
  const float at = line.LocalPosition().x + place.x;
  const Rect seen = area->Rect();
  const float left = seen.x + kCaretWidth, right = seen.MaxX() - kCaretWidth;
  const float rest = line.LocalPosition().x - line.AnchoredPosition().x;  // where it lies when nothing has moved it
  float moved = line.AnchoredPosition().x;
  // If the area reaches from -100 to 100, the caret may go up to 96; at 120 the line moves 24 to
  // the left.
  if (at > right) moved -= at - right;
  if (at < left) moved += left - at;
  // Once the whole text fits again from its resting place, the line goes back there instead of
  // staying shifted.
  if (rest + place.x <= right && moved < 0 && rest + _label->PreferredSize().x <= right) moved = 0;
  if (moved != line.AnchoredPosition().x) line.SetAnchoredPosition({moved, line.AnchoredPosition().y});
}

}  // namespace engine

#pragma once

#include "engine/interface/Control.h"
#include "engine/interface/Label.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

ENGINE_ENUM(TextContent, Any, Integer, Decimal, Password);

// A text that players write. It has a label for the text, and may have something that is seen while there's none.
class TextField : public Control, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type);

  const std::string& Text() const noexcept { return _text; }
  void SetText(const std::string& text);  // without what may not stand there
  AuthoredEvent<std::string> onValueChanged;
  // The player is ready: by enter, or by touching something else.
  AuthoredEvent<std::string> onEndEdit;

  // While it has the focus it takes what is typed.
  bool IsFocused() const noexcept { return _focused; }
  void Focus();
  void Release();

  // Both are parts of the field; the label should lie in a mask.
  void SetParts(Ref<Label> label, Ref<Graphic> placeholder);
  Ref<Label> TextLabel() const { return _label; }
  void SetContent(TextContent content);
  void SetCharacterLimit(int limit);
  // The character before which the next one is written.
  int CaretPosition() const noexcept { return _caret; }
  void SetCaretPosition(int position);

  void OnPointerClick(PointerEvent& event) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  std::string Allowed(std::string_view text) const;
  void Write(std::string_view typed);
  void Erase(int character);
  void Change(std::string text, int caret);
  void ReadKeys();
  void ShowText();
  void ShowCaret();

  std::string _text;
  Ref<Label> _label;
  Ref<Graphic> _placeholder;
  TextContent _content = TextContent::Any;
  int _characterLimit = 0;  // 0 for none
  bool _multiline = false;
  bool _focused = false;
  int _caret = 0;
  double _caretShownAt = 0;
  Ref<Graphic> _caretGraphic;
  Subscription _otherPresses;
};

}  // namespace engine

/*
 * Fills a row of the console with text, colours and icon, and leads a tap on it back to the
 * LogSystem above it. SetLog builds on SetText and also remembers the message's index, which
 * ShowDetails hands on later.
 */
#include "devtools/console/LogTemplate.h"

#include "devtools/console/LogSystem.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// A message may be a whole document. Rows have room for two lines, and are laid out while developers scroll.
constexpr size_t kLongestText = 200;

std::string Beginning(std::string_view text) {
  if (text.size() <= kLongestText) return std::string(text);
  // Steps back over UTF-8 continuation bytes: if a letter takes bytes 199 to 201, byte 200
  // continues it, so the cut moves to 199 and the letter is left out whole.
  size_t end = kLongestText;
  while (end > 0 && (text[end] & 0xC0) == 0x80) --end;  // not within a letter
  return std::string(text.substr(0, end)) + "…";
}

}  // namespace

void LogTemplate::Describe(engine::TypeBuilder& type) {
  type.Class<LogTemplate>("Zelkor.InGame.Editor.LogTemplate")
      .Base<Component>()
      .Field("background", &LogTemplate::background)
      .Option("Required")
      .Field("icon", &LogTemplate::icon)
      .Field("description", &LogTemplate::description)
      .Option("Required")
      .Field("index", &LogTemplate::index)
      .Operation("ShowDetails", &LogTemplate::ShowDetails);
}

void LogTemplate::SetText(const std::string& text, bool isEven) {
  background->SetColor(isEven ? ColorFromBytes(33, 34, 37) : ColorFromBytes(20, 21, 23));
  description->SetText(text);
}

void LogTemplate::SetLog(const CapturedLog& log, const std::string& time, const engine::Image& typeIcon, bool isEven) {
  // Must change with the text, or a tap would open the message that the row showed before.
  _index = log.index;
  SetText(time + Beginning(log.ShortDescription()), isEven);
  index->SetText(std::to_string(log.index));
  icon->SetSprite(typeIcon.Sprite());
  icon->SetColor(LogSystem::ColorOf(log.Family()));
}

void LogTemplate::ShowDetails() { GetInParents<LogSystem>()->ShowLogDetails(_index); }

}  // namespace vantor

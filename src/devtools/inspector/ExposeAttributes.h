#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Options;
class TypeInfo;
}  // namespace engine

namespace vantor {

// How a member is shown to developers; framework/startup/DeveloperTools.h tells the words that descriptions have for
// it.
struct ParentExposeAttribute {
  // The mark is the option that exposes this kind of member.
  ParentExposeAttribute() = default;
  ParentExposeAttribute(const engine::Options& options, std::string_view mark);

  bool AutoCloseEditor = false, ForceFavorite = false;
  std::string GroupName;  // empty for the class's short name
  float AutoUpdateRealTime = 0;
  int AutoUpdateFrames = 0;
  std::optional<std::vector<std::string>> Args;
};

// Of values, which can be changed.
struct ParentEditableExposeAttribute : ParentExposeAttribute {
  ParentEditableExposeAttribute() = default;
  ParentEditableExposeAttribute(const engine::Options& options, std::string_view mark);

  bool ReadOnly = false, Secret = false, Slider = false;
  float Min = std::numeric_limits<float>::lowest(), Max = std::numeric_limits<float>::max();
  bool Shifter = false;
  float ShifterValue = 1;
  std::string GetDropdownValues;
};

// Whether the class or one above it is marked.
bool IsExposedClass(const engine::TypeInfo& type);

}  // namespace vantor

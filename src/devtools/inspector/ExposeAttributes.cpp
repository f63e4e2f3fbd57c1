/*
 * Turns the options in a type's description into the attributes that tell how members are shown.
 * Flags count by being there, while other settings are converted to the type of their field.
 */
#include "devtools/inspector/ExposeAttributes.h"

#include <algorithm>

#include "core/types/IntrospectionExtensions.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

namespace {

// Whoever writes a description may give a float as 5 or 5.0.
template <class T>
void Read(const engine::Options& options, std::string_view name, T& field) {
  // An option that isn't given leaves the field as its initializer in the header set it.
  const engine::Value* value = options.Find(name);
  if (value != nullptr) field = *ConvertTo(engine::TypeOf<T>(), *value).template As<T>();
}

}  // namespace

ParentExposeAttribute::ParentExposeAttribute(const engine::Options& options, std::string_view mark)
    : AutoCloseEditor(options.Has("AutoCloseEditor")),
      ForceFavorite(options.Has("ForceFavorite")),
      GroupName(options.Get<std::string>(mark, "")) {
  Read(options, "AutoUpdateRealTime", AutoUpdateRealTime);
  Read(options, "AutoUpdateFrames", AutoUpdateFrames);
  // Stays without a value when not given, which tells a command without default arguments from one
  // with an empty list.
  if (options.Has("Args")) Args = options.Get<std::vector<std::string>>("Args", {});
}

ParentEditableExposeAttribute::ParentEditableExposeAttribute(const engine::Options& options, std::string_view mark)
    : ParentExposeAttribute(options, mark),
      ReadOnly(options.Has("ReadOnly")),
      Secret(options.Has("Secret")),
      Slider(options.Has("Slider")),
      Shifter(options.Has("Shifter")) {
  Read(options, "Min", Min);
  Read(options, "Max", Max);
  Read(options, "ShifterValue", ShifterValue);
  Read(options, "GetDropdownValues", GetDropdownValues);
}

// Goes up through the bases, so one marked class exposes those derived from it at any depth.
bool IsExposedClass(const engine::TypeInfo& type) {
  return type.ClassOptions().Has("ExposeClass") ||
         std::ranges::any_of(type.Bases(), [](const engine::TypeInfo* base) { return IsExposedClass(*base); });
}

}  // namespace vantor

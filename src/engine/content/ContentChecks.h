#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/types/Type.h"

namespace engine {

class DataAsset;
class SceneObject;

// What has to be true of authored data beyond its form. Whoever has a rule adds it where he registers his types; it is
// asked for each T in content/, be it an asset, a component or a record in one of them:
//
//   ContentChecks::Current().Add<Wagon>([](const Wagon& wagon, const ContentChecks::Tell& tell) {
//     if (wagon.wheels < 4) tell("A wagon needs four wheels.");
//   });
//
// One rule is there already: a reference whose field has the option "Required" names something.
class ContentChecks {
 public:
  using Tell = std::function<void(std::string message)>;
  static ContentChecks& Current();

  template <class T>
  void Add(void (*check)(const T&, const Tell&)) {
    _checks.push_back({&TypeInfoOf<T>(),
                       [check](const void* object, const Tell& tell) { check(*static_cast<const T*>(object), tell); }});
  }

  // The same for texts: those of fields with the option, wherever they stand.
  void AddForTexts(std::string option, void (*check)(const std::string& text, const Tell& tell)) {
    _textChecks.push_back({std::move(option), check});
  }

  // Of templates their trees.
  void Run(DataAsset& asset, const Tell& tell) const;
  void Run(SceneObject& tree, const Tell& tell) const;
  // A record that is no part of an asset. Messages begin with the place.
  void Run(const TypeInfo& type, void* record, const std::string& place, const Tell& tell) const;

 private:
  struct Check {
    const TypeInfo* type;
    std::function<void(const void*, const Tell&)> run;
  };
  struct TextCheck {
    std::string option;
    void (*run)(const std::string& text, const Tell& tell);
  };
  void RunValue(const ValueType& type, void* value, const FieldInfo& field, const std::string& place,
                const Tell& tell) const;

  std::vector<Check> _checks;
  std::vector<TextCheck> _textChecks;
};

}  // namespace engine

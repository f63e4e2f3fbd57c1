#pragma once

#include "engine/base/App.h"
#include "engine/content/Content.h"

namespace vantor {

class IScriptableSingleton {
 public:
  virtual void OnInit() = 0;

 protected:
  ~IScriptableSingleton() = default;
};

// A settings asset that code reaches without naming a folder. It is the asset with the short name of its class, at the
// top of the content or in ShellData; without one, the class's defaults.
//
//   class InGameEditor : public ScriptableObjectSingleton<InGameEditor> { ... };
template <class T>
class ScriptableObjectSingleton : public engine::DataAsset, public IScriptableSingleton {
 public:
  // Found at first use, and then prepared with OnInit.
  static const engine::Ptr<T>& Instance() {
    engine::Ptr<T>& instance = Held();
    if (!instance) {
      instance = FindOrCreate();
      instance->OnInit();
    }
    return instance;
  }
  static void SetInstance(engine::Ptr<T> instance) { Held() = std::move(instance); }

  void OnInit() override {}

 private:
  static engine::Ptr<T>& Held() {
    struct Kept {
      engine::Ptr<T> instance;
    };
    return engine::App::Current().Static<Kept>().instance;
  }
  static engine::Ptr<T> FindOrCreate() {
    engine::Content& content = engine::Content::Current();
    const std::string name(engine::TypeInfoOf<T>().ShortName());
    if (auto asset = content.Load<T>(name)) return asset;
    if (const auto loaded = content.Loaded<T>(); !loaded.empty()) return loaded.front();
    if (auto asset = content.Load<T>("ShellData", name)) return asset;
    return engine::New<T>();
  }
};

}  // namespace vantor

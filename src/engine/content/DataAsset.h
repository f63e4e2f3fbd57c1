#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/types/Object.h"

namespace engine {

// Something authored that many share: settings, pictures, sounds, templates. There is one object for each file of
// content/, and all who use it see its changes. Others can be made in memory with New.
class DataAsset : public Object {
 public:
  static void Describe(TypeBuilder& type);

  // The path below content/ without the file's ending, such as "ui/Toaster"; empty for assets made in memory.
  const std::string& Id() const noexcept { return _id; }
  std::string ReferenceText() const override { return _id; }

  // After its fields were read, and when nobody uses the asset any longer.
  virtual void OnLoad() {}
  virtual void OnUnload() {}

 private:
  friend class Content;
  std::string _id;
};

// A plain text.
class TextAsset : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);
  std::string text;
};

// An authored object tree. Its own tree sleeps outside every scene: its components can be referred to and read, and no
// hook runs there.
class Template : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);
  ~Template() override;

  SceneObject& Root() const { return *_root; }
  Ref<SceneObject> Instantiate(Transform* parent = nullptr, bool keepWorldPose = false) const {
    return SceneObject::Instantiate(Root(), parent, keepWorldPose);
  }

 private:
  friend class Content;
  friend class TemplateReader;
  Ref<SceneObject> _root;
};

}  // namespace engine

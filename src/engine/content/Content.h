#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/base/Subscription.h"
#include "engine/content/DataAsset.h"

namespace engine {

class JsonValue;

// A mistake in an authored file.
struct ContentProblem {
  std::string file;  // below content/
  int line = 0;      // 0: no certain one
  std::string message;
  std::string Text() const { return file + (line > 0 ? ":" + std::to_string(line) : "") + ": " + message; }
};

// All authored data: the files of content/ and what was loaded from them. An asset's id is its path without the ending;
// an id that came from data is looked up among the files that are there, never joined to a path.
//
//   Name.asset.json     a data asset: {"type": "Game.Settings", fields...}
//   Name.template.json  an object tree, see TemplateReader.h
//   Name.scene.json     a scene: {"objects": [trees...]}
//   Name.txt            a text
//
// Other rooms add kinds of files with AddKind. A reference to an asset is its id or address, or the asset itself,
// written in place: "mesh": {"parts": [...]}. That one has no id, and "type" is needed only where the field leaves it
// open. The file project.json names the scenes in build order, addresses of assets that aren't their ids, and layers.
// JSON files may have comments.
class Content {
 public:
  static Content& Current();
  Content();
  ~Content();

  // Makes the files of a folder available, once for each application. A file of a later folder replaces one of the same
  // id.
  void Mount(const std::filesystem::path& folder);
  bool IsMounted() const noexcept { return !_files.empty(); }

  // The authored data of the project that this program was built from.
  static std::filesystem::path ProjectFolder();

  // Files whose name ends so, such as ".png", are assets that this function reads. For endings of JSON files
  // (".mesh.json") the type alone is enough.
  using Reader = std::function<Ptr<DataAsset>(const std::filesystem::path& file)>;
  void AddKind(std::string ending, Reader reader);
  void AddKind(std::string ending, const TypeInfo& type);

  // The asset of an id or address; it stays loaded. None when there is no such asset, or it is of another class;
  // whether it exists is asked with Exists. Mistakes in the file are logged, and the asset is what could be read of it.
  template <class T>
  Ptr<T> Load(std::string_view id) {
    return As<T>(LoadAsset(id));
  }
  template <class T>
  Ptr<T> Load(std::string_view folder, std::string_view name) {
    return Load<T>(std::string(folder) + "/" + std::string(name));
  }
  Ptr<DataAsset> LoadAsset(std::string_view id);
  bool Exists(std::string_view id) const { return !Resolve(id).empty(); }
  // The id behind an address or an id; empty when there is none.
  std::string Resolve(std::string_view address) const;
  // The ids of a folder's files, those of its folders included, in the order of the alphabet.
  std::vector<std::string> Ids(std::string_view folder) const;

  // Assets of the class among those that are loaded.
  template <class T>
  std::vector<Ptr<T>> Loaded() const {
    std::vector<Ptr<T>> found;
    for (const auto& [id, asset] : _assets) {
      if (Ptr<T> match = As<T>(asset)) found.push_back(std::move(match));
    }
    return found;
  }
  bool IsLoaded(std::string_view id) const { return _assets.contains(Resolve(id)); }
  // Lets go of an asset that nobody else holds. False when somebody does.
  bool Unload(std::string_view id);

  void SetAddress(std::string address, std::string id) { _addresses[std::move(address)] = std::move(id); }
  // By build index, the first scene of the program in front. A scene's name is the last word of its id.
  const std::vector<std::string>& Scenes() const noexcept { return _scenes; }
  int LayerByName(std::string_view name) const;  // -1 for none
  int LayerOf(const JsonValue& value) const;     // by name or number; -1 for none
  // The roots of a scene, asleep.
  std::vector<Ref<SceneObject>> LoadScene(std::string_view nameOrId);

  // Reads every file and tells all mistakes: types, fields, references and addresses that aren't there.
  std::vector<ContentProblem> Validate();
  // Tells a mistake that an asset found in itself, from its OnLoad.
  void Tell(const DataAsset& asset, std::string message);
  // Called for each mistake as it is found. By default it is logged as an error.
  void SetProblemHandler(std::function<void(const ContentProblem&)> handler);

 private:
  friend class TemplateReader;
  class Context;

  struct File {
    std::filesystem::path path;
    std::string name;  // below its mounted folder
    std::string ending;
  };
  struct Kind {
    std::string ending;
    Reader read;
    const TypeInfo* type;  // of the record that it is, without a reader
  };
  // What a reference in a file means: the named asset, of a template its root or the root's component, or the asset
  // that is written there. None after a word about the mistake.
  Ptr<Shared> FindReferred(const JsonValue& reference, const TypeInfo& wanted, const std::string& file);
  Ptr<DataAsset> ReadInPlace(const JsonValue& record, const TypeInfo& wanted, const std::string& file);
  // A new asset of the class that the record names, or else of the given one.
  Ptr<DataAsset> Create(const JsonValue& record, const TypeInfo* type, const std::string& file);
  void AddKind(Kind kind);
  void ReadProject(const std::filesystem::path& file);
  engine::Subscription BeginReading(const std::string& id);
  Ptr<DataAsset> ReadFile(const std::string& id, const File& file);
  Ptr<DataAsset> ReadRecord(const std::string& id, const File& file, const TypeInfo* type);
  void Tell(const std::string& file, int line, std::string message);

  std::vector<Kind> _kinds;  // the longest ending first
  std::map<std::string, File, std::less<>> _files;
  std::map<std::string, std::string, std::less<>> _addresses;
  std::map<std::string, int, std::less<>> _layers;
  std::vector<std::string> _scenes;
  std::map<std::string, Ptr<DataAsset>, std::less<>> _assets;
  std::string _reading;  // the id of the file
  // Templates of which a file names a part, by the file's id. They stay as long as its asset; a scene's stay.
  std::map<std::string, std::set<Ptr<DataAsset>>, std::less<>> _named;
  std::function<void(const ContentProblem&)> _problemHandler;
};

}  // namespace engine

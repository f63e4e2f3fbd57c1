/*
 * Finds assets in mounted folders, reads them on demand and keeps them by id until Unload or its
 * own end. Mount sorts files into kinds by their ending, so a kind has to be added before the
 * folder that uses it. LoadAsset reads a file through ReadFile, and references within a record
 * come back to LoadAsset through Context, so one load can bring in others. Records and templates
 * are entered in _assets before their contents are read, which lets references run in rings.
 * Problems in the data mostly go to the problem handler, with file and line, and reading goes on.
 */
#include "engine/content/Content.h"

#include <algorithm>
#include <fstream>

#include "engine/base/App.h"
#include "engine/content/AssetReference.h"
#include "engine/content/ContentChecks.h"
#include "engine/content/Scatter.h"
#include "engine/content/TemplateReader.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

void DataAsset::Describe(TypeBuilder& type) { type.Class<DataAsset>().Base<Object>(); }
void TextAsset::Describe(TypeBuilder& type) {
  type.Class<TextAsset>().Base<DataAsset>().Field("text", &TextAsset::text);
}
void Template::Describe(TypeBuilder& type) { type.Class<Template>().Base<DataAsset>(); }
Template::~Template() { DestroyNow(_root); }

bool AssetReferenceType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (!from.IsText() && !from.IsNull()) {
    context.Problem(from, "A reference to an asset is a text.");
    return false;
  }
  std::string id = from.TextOr("");
  // A missing asset is told, but the text is kept and the reading still succeeds. Nothing is
  // loaded here.
  if (context.IsStrict() && !id.empty() && !Content::Current().Exists(id)) {
    context.Problem(from, "There is no asset " + id + ".");
  }
  *static_cast<AssetReference*>(value) = AssetReference(std::move(id));
  return true;
}

// An empty reference becomes an empty text, which Read turns back into an empty reference.
void AssetReferenceType::Write(const void* value, JsonWriter& to) const {
  to.Text(static_cast<const AssetReference*>(value)->AssetGuid());
}

namespace {

constexpr JsonLimits kAuthored{.comments = true};

std::string ReadWhole(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw FileError("The file can't be read: " + file.filename().string());
  return {std::istreambuf_iterator<char>(stream), {}};
}

// "ui/menu/Start" gives "Start". Without a slash rfind answers npos, which plus 1 wraps to 0, so
// the whole id is the word.
std::string_view LastWord(std::string_view id) { return id.substr(id.rfind('/') + 1); }

}  // namespace

// Reads a record: references name assets only.
class Content::Context : public ReadContext {
 public:
  Context(Content& content, std::string file) : _content(content), _file(std::move(file)) {}
  bool IsStrict() const override { return true; }
  void Problem(const JsonValue& at, const std::string& message) override { _content.Tell(_file, at.Line(), message); }
  Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo& wanted) override {
    return _content.FindReferred(reference, wanted, _file);
  }

 private:
  Content& _content;
  std::string _file;
};

Ptr<Shared> Content::FindReferred(const JsonValue& reference, const TypeInfo& wanted, const std::string& file) {
  if (reference.IsObject()) return ReadInPlace(reference, wanted, file);
  const auto id = reference.Text();
  if (!id) {
    Tell(file, reference.Line(), "A reference is a text, or an asset written in place.");
    return {};
  }
  const Ptr<DataAsset> asset = LoadAsset(*id);
  if (!asset) {
    Tell(file, reference.Line(), "There is no asset " + std::string(*id) + ".");
    return {};
  }
  if (wanted.From(asset.Get()) != nullptr) return asset;
  // A template that refers to itself has no root yet.
  if (const auto tree = As<Template>(asset); tree && tree->_root) {
    if (Shared* found = TemplateReader::FindIn(tree->Root(), wanted)) {
      // The result is a part of the tree and not the template, so the template is noted under the
      // asset that is being read. A template that refers to itself is left out.
      if (tree->Id() != _reading) _named[_reading].insert(asset);
      return found;
    }
  }
  Tell(file, reference.Line(), std::string(*id) + " is no " + wanted.FullName() + ".");
  return {};
}

Ptr<DataAsset> Content::ReadInPlace(const JsonValue& record, const TypeInfo& wanted, const std::string& file) {
  const auto kind = std::find_if(_kinds.begin(), _kinds.end(),
                                 [&](const Kind& k) { return k.type != nullptr && k.type->Is(wanted); });
  // A record without a type of its own gets that of the first kind that fits what is wanted, or
  // else the wanted type itself. The asset gets no id and isn't entered in _assets.
  const Ptr<DataAsset> asset = Create(record, kind != _kinds.end() ? kind->type : &wanted, file);
  if (!asset) return {};
  if (wanted.From(asset.Get()) == nullptr) {
    Tell(file, record.Line(), "This is no " + wanted.FullName() + ".");
    return {};
  }
  Context context(*this, file);
  try {
    ReadFields(asset->Type(), asset->Type().From(asset.Get()), record, context);
    asset->OnLoad();
  } catch (const std::exception& error) {
    // The asset is still returned, with the fields that were read before the error.
    Tell(file, record.Line(), error.what());
  }
  return asset;
}

Ptr<DataAsset> Content::Create(const JsonValue& record, const TypeInfo* type, const std::string& file) {
  const JsonValue name = record["type"];
  // A type named in the record goes before the one that the caller suggests, even when the name is
  // unknown.
  if (name.Exists()) type = TypeRegistry::Current().Find(name.TextOr(""));
  if (type == nullptr || !type->Is(TypeInfoOf<DataAsset>()) || !type->CanCreate()) {
    const std::string wanted = name.Exists() || type == nullptr ? name.TextOr("") : type->FullName();
    Tell(file, (name.Exists() ? name : record).Line(), "There is no asset type " + wanted + ".");
    return {};
  }
  return As<DataAsset>(type->Create());
}

Content& Content::Current() { return App::Current().Static<Content>(); }

Content::Content() {
  SceneWorld::Current();  // it has to outlive the templates
  TypeRegistry::Current().Add<TextAsset, Template, Transform, RectTransform, Scatter>();
  _problemHandler = [](const ContentProblem& problem) { LogError(problem.Text()); };
  AddKind(".txt", [](const std::filesystem::path& file) -> Ptr<DataAsset> {
    auto asset = New<TextAsset>();
    asset->text = ReadWhole(file);
    return asset;
  });
  // These have an empty reader. They are listed so that Mount gives such files an id; ReadFile and
  // LoadScene know them by their ending.
  for (const char* ending : {".asset.json", ".template.json", ".scene.json"}) AddKind(ending, Reader());
}

namespace {

// Assets may refer to each other in rings, which nobody would free.
void DropReferences(DataAsset& asset) {
  const TypeInfo& type = asset.Type();
  type.ForEachField(type.From(&asset), [](const FieldInfo& field, void* owner) {
    // Single references are set to none and lists of references are emptied. Other fields stay as
    // they are.
    if (const auto* reference = dynamic_cast<const ReferenceType*>(field.type))
      reference->Set(field.In(owner), nullptr);
    const auto* list = dynamic_cast<const ListType*>(field.type);
    if (list != nullptr && list->Element()->Reference() != nullptr) list->Resize(field.In(owner), 0);
  });
}

// An exception from one asset must not keep the others from being told, nor leave the destructor
// of Content, which would end the program.
void TellUnload(DataAsset& asset) {
  try {
    asset.OnUnload();
  } catch (...) {
    LogException(std::current_exception(), asset.InstanceId());
  }
}

}  // namespace

// Two passes, so that every asset hears of its unloading while the references between them are
// still whole.
Content::~Content() {
  for (const auto& [id, asset] : _assets) TellUnload(*asset);
  for (const auto& [id, asset] : _assets) DropReferences(*asset);
}

// Keeps longer endings first, because Mount takes the first that fits: ".asset.json" has to come
// before a plain ".json". Of two endings with the same length the newer one comes first.
void Content::AddKind(Kind kind) {
  const auto place = std::find_if(_kinds.begin(), _kinds.end(),
                                  [&](const Kind& other) { return other.ending.size() <= kind.ending.size(); });
  _kinds.insert(place, std::move(kind));
}

void Content::AddKind(std::string ending, Reader reader) { AddKind({std::move(ending), std::move(reader), nullptr}); }
void Content::AddKind(std::string ending, const TypeInfo& type) { AddKind({std::move(ending), {}, &type}); }

void Content::Tell(const std::string& file, int line, std::string message) {
  _problemHandler({file, line, std::move(message)});
}
void Content::Tell(const DataAsset& asset, std::string message) {
  const auto file = _files.find(asset.Id());
  Tell(file != _files.end() ? file->second.name : asset.Id(), 0, std::move(message));
}
void Content::SetProblemHandler(std::function<void(const ContentProblem&)> handler) {
  _problemHandler = std::move(handler);
}

void Content::Mount(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  // The order of a directory listing isn't fixed. Sorting makes the result the same on each run.
  std::sort(files.begin(), files.end());
  std::string last;
  for (const std::filesystem::path& path : files) {
    const std::string name = path.lexically_relative(folder).generic_string();
    if (name == "project.json") continue;
    const auto kind =
        std::find_if(_kinds.begin(), _kinds.end(), [&](const Kind& k) { return name.ends_with(k.ending); });
    if (kind == _kinds.end()) continue;
    // "ui/Start.template.json" becomes "ui/Start".
    const std::string id = name.substr(0, name.size() - kind->ending.size());
    if (id == last) Tell(name, 0, "Another file has the same id " + id + ".");
    last = id;
    // The later file wins. One from a later Mount also replaces an earlier one, without a word,
    // but an asset that is loaded already stays.
    _files[id] = {path, name, kind->ending};
  }
  // After the files, because ReadProject checks scenes and addresses against them.
  if (std::filesystem::exists(folder / "project.json")) ReadProject(folder / "project.json");
}

void Content::ReadProject(const std::filesystem::path& file) {
  const JsonDocument document(ReadWhole(file), kAuthored);
  for (const JsonValue scene : document.Root()["scenes"]) {
    _scenes.push_back(scene.TextOr(""));
    if (!_files.contains(_scenes.back()))
      Tell("project.json", scene.Line(), "There is no scene " + _scenes.back() + ".");
  }
  for (const JsonValue address : document.Root()["addresses"]) {
    SetAddress(std::string(address.Key()), address.TextOr(""));
    if (!_files.contains(address.TextOr(""))) {
      Tell("project.json", address.Line(), "There is no asset " + address.TextOr("") + ".");
    }
  }
  for (const JsonValue layer : document.Root()["layers"]) {
    const int number = LayerOf(layer);
    if (number < 0) Tell("project.json", layer.Line(), "A layer is a number from 0 to 31.");
    // A layer with a bad value is told and still entered, as layer 0.
    _layers[std::string(layer.Key())] = std::max(0, number);
  }
}

int Content::LayerByName(std::string_view name) const {
  const auto found = _layers.find(name);
  return found != _layers.end() ? found->second : -1;
}

// A text is looked up among the layers known so far, and a number has to be in range: 31 passes,
// 32 gives -1.
int Content::LayerOf(const JsonValue& value) const {
  if (const auto name = value.Text()) return LayerByName(*name);
  const int64_t number = value.Int().value_or(-1);
  return number >= 0 && number < 32 ? static_cast<int>(number) : -1;
}

// Addresses go before ids, and what an address leads to isn't checked: it can name an asset that
// doesn't exist, for which LoadAsset then answers none. Unknown names give an empty text.
std::string Content::Resolve(std::string_view address) const {
  if (const auto named = _addresses.find(address); named != _addresses.end()) return named->second;
  return _files.contains(address) || _assets.contains(address) ? std::string(address) : std::string();
}

std::vector<std::string> Content::Ids(std::string_view folder) const {
  const std::string prefix = std::string(folder) + (folder.empty() ? "" : "/");
  std::vector<std::string> ids;
  // Ids are in order, so those with the prefix stand together. The slash keeps "uikit/Button" out
  // of the folder "ui".
  for (auto at = _files.lower_bound(prefix); at != _files.end() && at->first.starts_with(prefix); ++at) {
    ids.push_back(at->first);
  }
  return ids;
}

// Loads nest, so the asset being read before is remembered and comes back when the subscription
// ends. The caller has to keep the result for as long as it reads.
Subscription Content::BeginReading(const std::string& id) {
  return Subscription([this, outer = std::exchange(_reading, id)] { _reading = outer; });
}

Ptr<DataAsset> Content::LoadAsset(std::string_view address) {
  const std::string id = Resolve(address);
  // This can also be an asset whose fields are still being read, which is what ends a ring of
  // references.
  if (const auto loaded = _assets.find(id); loaded != _assets.end()) return loaded->second;
  const auto file = _files.find(id);
  if (file == _files.end()) return {};
  Ptr<DataAsset> asset;
  const Subscription reading = BeginReading(id);
  try {
    asset = ReadFile(id, file->second);
  } catch (const std::exception& error) {
    Tell(file->second.name, 0, error.what());
  }
  if (!asset) {
    // Reading may have entered the asset before it failed. Left there, the next load would find it
    // half read.
    _assets.erase(id);
    return {};
  }
  asset->_id = id;
  if (asset->Name().empty()) asset->SetName(std::string(LastWord(id)));
  // Kinds with a reader of their own are entered only here; for records and templates this repeats
  // the entry.
  _assets[id] = asset;
  try {
    asset->OnLoad();
  } catch (const std::exception& error) {
    // An asset whose OnLoad fails is told but stays loaded.
    Tell(*asset, error.what());
  }
  return asset;
}

Ptr<DataAsset> Content::ReadFile(const std::string& id, const File& file) {
  // Without a type to fall back on, so the record has to name its own.
  if (file.ending == ".asset.json") return ReadRecord(id, file, nullptr);
  if (file.ending == ".template.json") {
    const JsonDocument document(ReadWhole(file.path), kAuthored);
    auto asset = New<Template>();
    asset->_id = id;
    _assets[id] = asset;  // the tree may refer to its own template
    asset->_root = Ref<SceneObject>(TemplateReader(file.name).Read(document.Root()));
    return asset;
  }
  const auto kind = std::find_if(_kinds.begin(), _kinds.end(), [&](const Kind& k) { return k.ending == file.ending; });
  if (kind->type != nullptr) return ReadRecord(id, file, kind->type);
  // A scene has no reader and gives no asset here; LoadScene reads it.
  return kind->read ? kind->read(file.path) : nullptr;
}

Ptr<DataAsset> Content::ReadRecord(const std::string& id, const File& file, const TypeInfo* type) {
  const JsonDocument document(ReadWhole(file.path), kAuthored);
  const Ptr<DataAsset> asset = Create(document.Root(), type, file.name);
  if (!asset) return {};
  asset->_id = id;
  _assets[id] = asset;  // assets may refer to each other
  Context context(*this, file.name);
  ReadFields(asset->Type(), asset->Type().From(asset.Get()), document.Root(), context);
  return asset;
}

bool Content::Unload(std::string_view address) {
  const auto loaded = _assets.find(Resolve(address));
  // One owner is _assets itself, so any above that means the asset is still in use.
  if (loaded == _assets.end() || loaded->second->OwnerCount() > 1) return false;
  // Holds the asset past its removal, so that OnUnload runs when it can't be found by its id any
  // more.
  const Ptr<DataAsset> asset = std::move(loaded->second);
  _assets.erase(loaded);
  _named.erase(asset->Id());
  TellUnload(*asset);
  return true;
}

std::vector<Ref<SceneObject>> Content::LoadScene(std::string_view nameOrId) {
  // Takes an id or its last word: "Start" finds "scenes/Start". When several fit, the first in the
  // order of ids is taken.
  const auto file = std::find_if(_files.begin(), _files.end(), [&](const auto& entry) {
    return entry.second.ending == ".scene.json" && (entry.first == nameOrId || LastWord(entry.first) == nameOrId);
  });
  if (file == _files.end()) throw ArgumentError("There is no scene '" + std::string(nameOrId) + "'.");
  const JsonDocument document(ReadWhole(file->second.path), kAuthored);
  // Templates that the scene's objects refer to are noted under the scene's id.
  const Subscription reading = BeginReading(file->first);
  std::vector<Ref<SceneObject>> roots;
  for (SceneObject* root : TemplateReader(file->second.name).ReadAll(document.Root()["objects"])) {
    roots.emplace_back(root);
  }
  return roots;
}

std::vector<ContentProblem> Content::Validate() {
  std::vector<ContentProblem> problems;
  // Problems are collected in a local list, so the old handler has to be back before this returns.
  const auto handler =
      std::exchange(_problemHandler, [&](const ContentProblem& problem) { problems.push_back(problem); });
  const ContentChecks& checks = ContentChecks::Current();
  for (const auto& [id, file] : _files) {
    const auto tell = [&, name = file.name](std::string message) { Tell(name, 0, std::move(message)); };
    try {
      if (file.ending != ".scene.json") {
        // What is loaded already isn't read again, so problems in its file don't show up here,
        // only those from the checks. Newly loaded assets stay loaded.
        if (const Ptr<DataAsset> asset = LoadAsset(id)) checks.Run(*asset, tell);
        continue;
      }
      for (const Ref<SceneObject>& root : LoadScene(id)) {
        checks.Run(*root, tell);
        // The scene was built for the checks only, and its objects must not stay in the world.
        DestroyNow(root);
      }
    } catch (const std::exception& error) {
      // A file that can't be read is told as a problem, and the next one has its turn.
      Tell(file.name, 0, error.what());
    }
  }
  _problemHandler = handler;
  return problems;
}

}  // namespace engine

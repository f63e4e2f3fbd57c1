/*
 * Draws content addresses into one PNG sheet: solid things from three sides, interface and sprites
 * flat, at one moment or at nine when they move. main hands each address to Look::Add, which turns
 * the loaded asset into a Subject whose function builds the scene object. A solid subject is run
 * twice, first to measure it and then to take pictures through the cameras of Stage3D; a flat one
 * is run once under a canvas. Each address leaves a Strip of cells, and Save lays out all strips
 * at the end. The order of addresses matters, since a clip moves the last template before it.
 */
#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cstring>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Image.h"
#include "engine/launcher/Launcher.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/particles/Line.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/LodGroup.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/RenderSettings.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/scene/Transform.h"
#include "engine/system/Device.h"

using namespace engine;

namespace {

// Also the number of moments taken of something that moves, so such a strip fills exactly one line
// of the sheet and can't be wider than it.
constexpr int kColumns = 9;         // of the whole sheet
constexpr double kStep = 1.0 / 60;  // of a frame
constexpr Color kPaper{0.62f, 0.70f, 0.78f, 1};

struct LookOptions {
  std::string output = "look.png";
  int size = 220;      // of a cell, in pixels
  double seconds = 0;  // 0 takes the length of the clip
  std::vector<std::string> addresses;
};

// From ahead, from the side, and from behind and above as the game shows it.
constexpr Vector3 kSides[] = {{20, 215, 0}, {8, 270, 0}, {48, 20, 0}};

// Cells of one address: a row for each side, a column for each moment.
struct Strip {
  std::vector<std::vector<Bitmap>> rows;

  // Sides stand next to each other when nothing moves.
  void Settle() {
    // Each cell is compared with the first of its own row, and a single difference keeps the whole
    // grid. Three rows of nine equal cells shrink to one row of three.
    for (const auto& row : rows) {
      for (const Bitmap& cell : row) {
        if (cell.pixels != row.front().pixels) return;
      }
    }
    std::vector<Bitmap> still;
    for (auto& row : rows) still.push_back(std::move(row.front()));
    rows = {std::move(still)};
  }
  // Needs at least one row that isn't empty; RunThrough sees to that by asking for one moment or
  // more.
  int Width() const { return static_cast<int>(rows.front().size()); }
  int Height() const { return static_cast<int>(rows.size()); }
};

// The light, ground and cameras that all solid subjects share. Frame aims the cameras and switches
// them on together with the ground, Leave switches both off. The constructor leaves the cameras
// on, so its user calls Leave before the first subject.
class Stage3D {
 public:
  explicit Stage3D(int size) {
    const auto sun = SceneObject::Create("Sun");
    sun->Transform().SetLocalEulerAngles({48, 150, 0});
    auto& light = sun->Add<Light>();
    light.SetColor({1, 0.93f, 0.8f, 1});
    light.SetIntensity(1.4f);
    RenderSettings::Current().fogStartDistance = 1e5f;
    RenderSettings::Current().fogEndDistance = 2e5f;
    for (size_t i = 0; i < std::size(kSides); ++i) {
      // A texture for each side lets one app frame draw all three views of the same moment.
      _textures[i] = New<RenderTexture>(size, size, RenderTexture::Needs{.depth = true, .samples = 4});
      const auto eye = SceneObject::Create("Camera");
      _cameras[i] = Ref(&eye->Add<Camera>());
      _cameras[i]->SetTargetTexture(_textures[i]);
      _cameras[i]->SetFieldOfView(24);
      _cameras[i]->SetClearFlags(CameraClear::Color);
      _cameras[i]->SetBackgroundColor(kPaper);
    }
    MeshPart floor;
    // A thin plate of one by one, which Frame stretches to suit the subject.
    floor.size = {1, 0.001f, 1};
    MeshBuilder builder;
    builder.Add(floor);
    const auto mesh = New<Mesh>();
    builder.Fill(*mesh);
    const auto material = New<Material>("Lit");
    material->SetColor("_BaseColor", {0.55f, 0.62f, 0.66f, 1});
    _ground = SceneObject::Create("Ground");
    auto& renderer = _ground->Add<MeshRenderer>();
    renderer.SetMesh(mesh);
    renderer.SetMaterial(material);
    _ground->SetActive(false);
  }

  void Frame(const Bounds& bounds) {
    // The lower limit keeps the ground and the far plane from shrinking to nothing when the bounds
    // are a point.
    const float size = std::max(bounds.extents.Length(), 0.05f);
    const float bottom = bounds.Min().y;
    // The ground stays at height 0 for small dips such as -0.01, but goes down to the lowest point
    // of a subject that reaches deeper, so that it doesn't hide it.
    _ground->Transform().SetLocalPosition({bounds.center.x, bottom < -0.02f ? bottom : 0, bounds.center.z});
    _ground->Transform().SetLocalScale({size * 20, 1, size * 20});
    for (size_t i = 0; i < std::size(kSides); ++i) {
      Camera& camera = *_cameras[i];
      const Quaternion rotation = Quaternion::FromEuler(kSides[i]);
      // How far from the axis a point may lie for each unit of depth, less 6 percent as a margin.
      // For 24 degrees that is about 0.2, so a corner 1 off the axis needs a depth of about 5.
      const float reach = std::tan(camera.FieldOfView() / 2 * kRadians) * 0.94f;
      float distance = 0;
      for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the number pick the signs: corner 5 is right, below and ahead of the
        // centre.
        const Vector3 side{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
        const Vector3 offset = bounds.extents * side;
        const float across = std::max(std::abs(Dot(offset, rotation * kRight)), std::abs(Dot(offset, rotation * kUp)));
        // A corner's depth is the camera's distance plus its offset along the view, and across
        // must not exceed depth times reach. With across 1, a corner 1 nearer than the centre asks
        // for a distance of about 6, one 1 farther for about 4; the largest demand wins. One reach
        // serves both axes because the textures are square.
        distance = std::max(distance, across / reach - Dot(offset, rotation * kForward));
      }
      camera.SetNearClipPlane(distance * 0.02f);
      camera.SetFarClipPlane(distance + size * 30);
      camera.Transform().SetLocalRotation(rotation);
      camera.Transform().SetPosition(bounds.center - rotation * kForward * distance);
      camera.Owner().SetActive(true);
    }
    _ground->SetActive(true);
  }

  void Leave() {
    _ground->SetActive(false);
    for (const auto& camera : _cameras) camera->Owner().SetActive(false);
  }

  Bitmap Read(size_t side) const { return _textures[side]->Read(); }

 private:
  Ptr<RenderTexture> _textures[std::size(kSides)];
  Ref<Camera> _cameras[std::size(kSides)];
  Ref<SceneObject> _ground;
};

// What is looked at: a way to put it into the scene.
struct Subject {
  std::function<Ref<SceneObject>()> make;
  enum { Solid, Interface, Picture } kind = Solid;
  double seconds = 0;  // that tell all of its movement; 0 when it stands still
};

auto KindOf(const Template& tree) { return tree.Root().RectTransform() ? Subject::Interface : Subject::Solid; }

// Still means that each component is of one of the four kinds below; a single other one counts as
// movement. Then the longest clip decides, up to 10 seconds, so clips of 3 and 14 seconds give 10.
// Without clips, as for particles alone, it is 2 seconds.
double MovementOf(SceneObject& root) {
  const auto components = root.GetAllInChildren<Component>(true);
  const bool still = std::all_of(components.begin(), components.end(), [](const Ref<Component>& component) {
    return As<Transform>(component) || As<MeshRenderer>(component) || As<LodGroup>(component) || As<Graphic>(component);
  });
  if (still) return 0;
  double seconds = 0;
  for (const auto& player : root.GetAllInChildren<ClipPlayer>(true)) {
    if (player->Clip()) seconds = std::max<double>(seconds, player->Clip()->Length());
  }
  return seconds > 0 ? std::min(seconds, 10.0) : 2;
}

class Look {
 public:
  Look(App& app, const LookOptions& options) : _app(app), _options(options), _stage(options.size) { _stage.Leave(); }

  // False when the address names nothing that can be drawn.
  bool Add(const std::string& address) {
    const Ptr<DataAsset> asset = Content::Current().LoadAsset(address);
    if (!asset) return false;
    Subject subject;
    if (const auto tree = As<Template>(asset)) {
      // Stays until the next template, so a mesh or sprite in between doesn't change what a later
      // clip moves.
      _last = tree;
      subject = {[tree] { return tree->Instantiate(); }, KindOf(*tree), MovementOf(tree->Root())};
    } else if (const auto clip = As<AnimationClip>(asset)) {
      if (!_last) throw ArgumentError("A clip needs a template before it, which it moves: " + address);
      subject = {[clip, tree = _last] { return Play(*tree, clip); }, KindOf(*_last), clip->Length()};
    } else if (const auto mesh = As<Mesh>(asset)) {
      subject.make = [mesh] { return Show(mesh, New<Material>("Lit")); };
    } else if (const auto material = As<Material>(asset)) {
      subject.make = [material] { return Show(Ball(), material); };
    } else if (const auto sprite = As<Sprite>(asset)) {
      subject = {[sprite] { return Show(sprite); }, Subject::Picture};
    } else {
      return false;
    }
    // Applies to still subjects too: they are then run through nine moments, which Settle folds up
    // again if all look alike.
    if (_options.seconds > 0) subject.seconds = _options.seconds;
    _strips.push_back(subject.kind == Subject::Solid ? DrawSolid(subject) : DrawFlat(subject));
    _strips.back().Settle();
    return true;
  }

  void Save() const {
    // Strips stand next to each other as long as there is room.
    struct Place {
      int column, row;
    };
    std::vector<Place> places;
    int column = 0, row = 0, height = 0, width = 0;
    for (const Strip& strip : _strips) {
      // Strips of 3, 3 and 3 columns share a line, and a fourth starts a new one below the tallest
      // of them.
      if (column + strip.Width() > kColumns) {
        row += height;
        column = height = 0;
      }
      places.push_back({column, row});
      column += strip.Width();
      width = std::max(width, column);
      height = std::max(height, strip.Height());
    }
    const int size = _options.size;
    Bitmap sheet(width * size, (row + height) * size);
    for (size_t i = 0; i < _strips.size(); ++i) {
      for (int y = 0; y < _strips[i].Height(); ++y) {
        for (int x = 0; x < _strips[i].Width(); ++x) {
          const Bitmap& cell = _strips[i].rows[y][x];
          // Cells narrower than the square are centred: an interface at size 220 is 123 pixels
          // wide and gets 48 to its left.
          const int left = (places[i].column + x) * size + (size - cell.width) / 2;
          const int bottom = sheet.height - (places[i].row + y + 1) * size;
          for (int line = 0; line < cell.height; ++line) {
            std::memcpy(sheet.At(left, bottom + line), cell.At(0, line), static_cast<size_t>(cell.width) * 4);
          }
        }
      }
    }
    // Alpha is each fourth byte. Full alpha makes the whole sheet opaque, gaps between strips
    // included.
    for (size_t i = 3; i < sheet.pixels.size(); i += 4) sheet.pixels[i] = 255;
    SavePng(_options.output, sheet);
  }

 private:
  static Ref<SceneObject> Show(Ptr<Mesh> mesh, Ptr<Material> material) {
    const auto object = SceneObject::Create("Mesh");
    auto& renderer = object->Add<MeshRenderer>();
    renderer.SetMesh(std::move(mesh));
    renderer.SetMaterial(std::move(material));
    return object;
  }
  static Ref<SceneObject> Show(const Ptr<Sprite>& sprite) {
    const auto object = SceneObject::CreateRect("Picture");
    object->RectTransform()->SetAnchors({0, 0}, {1, 1});
    // With anchors at the corners of the parent this is relative to its size: 60 units less each
    // way.
    object->RectTransform()->SetSizeDelta({-60, -60});
    auto& image = object->Add<Image>();
    image.SetSprite(sprite);
    image.SetPreservesAspect(true);
    return object;
  }
  static Ptr<Mesh> Ball() {
    MeshPart ball;
    ball.shape = MeshShape::Sphere;
    ball.position = {0, 0.5f, 0};
    ball.segments = 32;
    MeshBuilder builder;
    builder.Add(ball);
    const auto mesh = New<Mesh>();
    builder.Fill(*mesh);
    return mesh;
  }
  static Ref<SceneObject> Play(const Template& tree, const Ptr<AnimationClip>& clip) {
    const auto object = tree.Instantiate();
    // Otherwise the template's own animators could move the same parts as the clip.
    for (const auto& animator : object->GetAllInChildren<Animator>()) animator->SetEnabled(false);
    auto player = object->Get<ClipPlayer>();
    // A player at the root is reused, so that there aren't two of them there.
    if (!player) player = Ref(&object->Add<ClipPlayer>());
    player->AddClip(clip, "look");
    player->Play("look");
    return object;
  }

  // Calls a function at evenly spread moments.
  template <class F>
  void RunThrough(double seconds, const F& at) {
    // 2 seconds make 120 frames, of which 0, 13, 26, 40 and so on up to 106 are wanted; the loop
    // ends right after the ninth. A call takes one moment at most, so a movement of 3 frames still
    // runs for nine frames to fill the row.
    const int frames = static_cast<int>(std::lround(seconds / kStep)), moments = frames > 0 ? kColumns : 1;
    for (int frame = 0, moment = 0; moment < moments; ++frame) {
      const bool wanted = frame >= moment * frames / moments;
      at(wanted);
      if (wanted) ++moment;
    }
  }

  // The first run gathers the bounds of the whole movement, the second takes the pictures. The
  // cameras thus stand still in all cells, and nothing leaves the view halfway through.
  Strip DrawSolid(const Subject& subject) {
    Device::Current().screen.SetSize(16, 16);  // nobody looks at it
    std::optional<Bounds> bounds;
    const auto show = [&bounds](const Bounds& more) {
      if (!bounds) bounds = more;
      bounds->Encapsulate(more);
    };
    auto object = subject.make();
    RunThrough(subject.seconds, [&](bool) {
      _app.RunFrame();
      if (!object) return;  // some effects end themselves
      for (const auto& renderer : object->GetAllInChildren<MeshRenderer>()) {
        // Empty meshes, like particle systems without particles below, show nothing, and their
        // boxes would only widen the view.
        if (renderer->GetMesh() && !renderer->GetMesh()->Vertices().empty()) show(renderer->WorldBounds());
      }
      for (const auto& particles : object->GetAllInChildren<ParticleSystem>()) {
        if (particles->Count() > 0) show(particles->WorldBounds());
      }
      for (const auto& line : object->GetAllInChildren<Line>()) {
        // Each point counts as a cube as wide as the line, since bounds hold half sizes.
        for (const Vector3 point : line->Points()) show({point, kOne * (line->width / 2)});
      }
    });
    // Gone before the second run, or both copies would be in the pictures.
    DestroyNow(object);
    // If nothing was seen, the cameras look at a box of 2 units standing on the ground.
    const Bounds seen = bounds.value_or(Bounds{{0, 1, 0}, {1, 1, 1}});
    _stage.Frame(seen);
    Strip strip;
    strip.rows.resize(std::size(kSides));
    object = subject.make();
    RunThrough(subject.seconds, [&](bool wanted) {
      if (!wanted) return _app.RunFrame();
      // The screen's picture is dropped. The call is there to have the frame drawn, which fills
      // the textures read below.
      Draw();
      for (size_t side = 0; side < std::size(kSides); ++side) strip.rows[side].push_back(_stage.Read(side));
    });
    DestroyNow(object);
    // Switched off again so that the cameras and the ground don't take part in the next subject.
    _stage.Leave();
    const Vector3 size = seen.Size();
    fmt::print("  {:.2f} wide, {:.2f} high, {:.2f} long, from {:.2f} up\n", size.x, size.y, size.z, seen.Min().y);
    return strip;
  }

  Strip DrawFlat(const Subject& subject) {
    const bool picture = subject.kind == Subject::Picture;
    // A sprite gets a square screen, an interface an upright one of 9 to 16; the canvas has the
    // same proportions, so its layout isn't distorted.
    Device::Current().screen.SetSize(picture ? _options.size : _options.size * 9 / 16, _options.size);
    const auto canvas = SceneObject::CreateRect("Canvas");
    canvas->Add<Canvas>().SetReferenceSize(picture ? Vector2{1080, 1080} : Vector2{1080, 1920});
    const auto paper = SceneObject::CreateRect("Paper", &canvas->Transform());
    paper->RectTransform()->SetAnchors({0, 0}, {1, 1});
    paper->RectTransform()->SetSizeDelta({});
    paper->Add<Image>().SetColor(kPaper);
    // As a child of the canvas it is destroyed along with it below.
    subject.make()->Transform().SetParent(&canvas->Transform(), false);
    Strip strip;
    strip.rows.resize(1);
    RunThrough(subject.seconds, [&](bool wanted) {
      if (wanted) {
        strip.rows[0].push_back(Draw());
      } else {
        _app.RunFrame();
      }
    });
    DestroyNow(canvas);
    return strip;
  }

  // Runs one frame, like RunFrame alone does for unwanted moments. The picture has to be requested
  // before that frame, and its result is there only after it.
  Bitmap Draw() {
    const Task<Bitmap> picture = Rendering::Current().TakePicture();
    _app.RunFrame();
    return picture.Result();
  }

  App& _app;
  // Held by reference like the app, so both must outlive this object; main declares them first.
  const LookOptions& _options;
  Stage3D _stage;
  Ptr<Template> _last;
  std::vector<Strip> _strips;
};

// An address, or the path of a file in content/.
std::string AddressOf(std::string text) {
  // The 8 is the length of the folder's name with its slash. The last match counts, so a path
  // through two such folders is cut after the inner one.
  if (const size_t content = text.rfind("content/"); content != std::string::npos) text = text.substr(content + 8);
  if (Content::Current().Exists(text)) return text;
  // Cuts at the first dot of the file's name: units/Tree.a.json becomes units/Tree. Searching from
  // the last slash spares dots in folder names, and a name without a dot stays whole.
  return text.substr(0, text.find('.', text.rfind('/') == std::string::npos ? 0 : text.rfind('/')));
}

// Gives 0 for text that isn't a number or doesn't fit an int, which main's clamp then raises to
// the smallest size.
int ReadInt(const char* text) {
  int number = 0;
  std::from_chars(text, text + std::strlen(text), number);
  return number;
}

}  // namespace

int main(int argc, char** argv) {
  LookOptions options;
  for (int i = 1; i < argc; ++i) {
    const std::string_view word = argv[i];
    if (word == "--output" && i + 1 < argc) {
      options.output = argv[++i];
    } else if (word == "--size" && i + 1 < argc) {
      options.size = std::clamp(ReadInt(argv[++i]), 16, 2048);
    } else if (word == "--seconds" && i + 1 < argc) {
      options.seconds = std::atof(argv[++i]);
    } else {
      options.addresses.emplace_back(word);
    }
  }
  if (options.addresses.empty()) {
    fmt::print(stderr, "tools/look [--output FILE.png] [--size PIXELS] [--seconds S] ADDRESS...\n");
    return 2;
  }
  App app(AppOptions{std::make_unique<SteppedClock>(), kStep, 1});
  RegisterEngineTypes();
  Content& content = Content::Current();
  // Set before mounting, so that problems found while mounting go through it as well.
  content.SetProblemHandler([](const ContentProblem& problem) {
    // This program knows the engine's components alone.
    if (problem.message.starts_with("There is no component ") && problem.message.find("engine.") == std::string::npos)
      return;
    fmt::print(stderr, "content/{}\n", problem.Text());
  });
  content.Mount(Content::ProjectFolder());
  int failures = 0;
  Look look(app, options);
  for (const std::string& word : options.addresses) {
    const std::string address = AddressOf(word);
    fmt::print("{}\n", address);
    if (look.Add(address)) continue;
    fmt::print(stderr, "{} is nothing that can be drawn.\n", word);
    ++failures;
  }
  // One drawable address is enough for a sheet. If two of three can be drawn, the file is written
  // and the program still returns 1.
  if (failures < static_cast<int>(options.addresses.size())) look.Save();
  return failures > 0 ? 1 : 0;
}

// Takes the pictures for an impostor; see tools/impostor.
#include <fmt/format.h>

#include <cmath>
#include <cstring>
#include <fstream>
#include <numbers>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/launcher/Launcher.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/RenderSettings.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/system/Device.h"

using namespace engine;

namespace {

// Both defaults and the command line meet here; main clamps frames to 1 to 256 and size to 16 to
// 512, and the code below divides by frames without checking it.
struct ImpostorOptions {
  std::string object, output;
  int frames = 30, size = 128;
};

// Evenly spread, from straight above down to the ground.
Vector3 Direction(int frame, int frames) {
  // The half step keeps up strictly between 0 and 1: of 30 frames the first gets 0.983 and the
  // last 0.017. Equal steps of height cut a sphere into bands of equal area, which is what spreads
  // the directions evenly.
  const float up = 1 - (static_cast<float>(frame) + 0.5f) / static_cast<float>(frames);
  // The golden angle, about 137.5 degrees, so that successive directions don't line up above each
  // other.
  const float around = static_cast<float>(frame) * std::numbers::pi_v<float> * (3 - std::sqrt(5.0f));
  // Makes the length of the result 1, which TakePictures relies on for the camera's distance.
  const float across = std::sqrt(1 - up * up);
  return {across * std::cos(around), up, across * std::sin(around)};
}

Bounds BoundsOf(const SceneObject& object) {
  Bounds bounds;
  bool isFirst = true;
  for (const auto& renderer : object.GetAllInChildren<MeshRenderer>()) {
    // The first box replaces the default one, which would otherwise count as part of the object.
    // Without any renderer the default is returned.
    isFirst ? void(bounds = renderer->WorldBounds()) : bounds.Encapsulate(renderer->WorldBounds());
    isFirst = false;
  }
  return bounds;
}

// PNG files keep colours that aren't multiplied with their alpha.
void Divide(Bitmap& picture) {
  // Four bytes to a pixel, alpha last. A channel of 64 at alpha 128 becomes 127; one above its
  // alpha, say 200 at 100, would give 510 and is held at 255. Alpha 0 is skipped, as there is
  // nothing to divide by.
  for (size_t i = 0; i < picture.pixels.size(); i += 4) {
    const int alpha = picture.pixels[i + 3];
    for (size_t channel = 0; channel < 3 && alpha > 0; ++channel) {
      picture.pixels[i + channel] = static_cast<uint8_t>(std::min(picture.pixels[i + channel] * 255 / alpha, 255));
    }
  }
}

// Entry n of the directions belongs to cell n of the pictures, counted along the rows.
struct Sheet {
  Bitmap pictures;
  std::string directions;
};

Sheet TakePictures(App& app, const Bounds& bounds, const ImpostorOptions& options) {
  // Half the diagonal of the box: a sphere of this radius holds the object from whichever side it
  // is seen, so one scale fits all frames.
  const float radius = bounds.extents.Length();
  const auto texture =
      New<RenderTexture>(options.size, options.size, RenderTexture::Needs{.depth = true, .samples = 4});
  const auto eye = SceneObject::Create("Camera");
  Camera& camera = eye->Add<Camera>();
  camera.SetTargetTexture(texture);
  camera.SetOrthographic(true);
  camera.SetOrthographicSize(radius);
  // The camera stands two radii from the centre, so the object lies between one and three radii
  // away from it.
  camera.SetFarClipPlane(radius * 4);
  camera.SetClearFlags(CameraClear::Color);
  camera.SetBackgroundColor({0, 0, 0, 0});

  // 30 frames give 6 columns and 5 rows; the last row may stay partly empty.
  const int columns = static_cast<int>(std::ceil(std::sqrt(options.frames)));
  const int rows = (options.frames + columns - 1) / columns;
  Sheet sheet{Bitmap(columns * options.size, rows * options.size), {}};
  for (int frame = 0; frame < options.frames; ++frame) {
    const Vector3 direction = Direction(frame, options.frames);
    eye->Transform().SetPosition(bounds.center + direction * (radius * 2));
    eye->Transform().SetRotation(Quaternion::Look(direction * -1));
    // Asking for a picture makes the next frame be drawn. The task's own result goes unused: the
    // view is read from the texture, as the screen has just 16 by 16 pixels.
    const Task<Bitmap> drawn = Rendering::Current().TakePicture();  // frames that nobody looks at aren't drawn
    app.RunFrame();
    const Bitmap view = texture->Read();
    for (int line = 0; line < options.size; ++line) {
      std::memcpy(sheet.pictures.At(frame % columns * options.size, frame / columns * options.size + line),
                  view.At(0, line), static_cast<size_t>(options.size) * 4);
    }
    const char* const gap = frame == 0 ? "" : frame % 4 == 0 ? ",\n    " : ", ";
    sheet.directions += fmt::format("{}[{:.4f}, {:.4f}, {:.4f}]", gap, direction.x, direction.y, direction.z);
  }
  Divide(sheet.pictures);
  return sheet;
}

// Writes two files that share the output as prefix, the sheet and the asset that names it. The
// size is the same on each axis, twice the radius the pictures were taken with, and not the
// object's own box.
void Save(const Sheet& sheet, const Bounds& bounds, const ImpostorOptions& options) {
  const std::filesystem::path file = Content::ProjectFolder() / options.output;
  std::filesystem::create_directories(file.parent_path());
  SavePng(file.string() + "Sheet.tile.png", sheet.pictures);
  std::ofstream(file.string() + ".asset.json")
      << fmt::format(R"(// Taken by tools/impostor from {0}.
{{
  "type": "vantor.ZelkorImpostorSO", "_boundsOffset": [{1:.3f}, {2:.3f}, {3:.3f}], "_boundsSize": [{4:.3f}, {4:.3f}, {4:.3f}],
  "_sheet": "{5}Sheet", "_frameResolution": {6}, "_directions": [
    {7}]
}}
)",
                     options.object, bounds.center.x, bounds.center.y, bounds.center.z, bounds.extents.Length() * 2,
                     options.output, options.size, sheet.directions);
}

// The object goes through one frame before it is measured, and stays in the scene while its
// pictures are taken.
void MakeImpostor(App& app, const ImpostorOptions& options) {
  const auto tree = Content::Current().Load<Template>(options.object);
  if (!tree) throw ArgumentError("There is no template " + options.object, "ADDRESS");
  const auto object = tree->Instantiate();
  app.RunFrame();
  const Bounds bounds = BoundsOf(*object);
  Save(TakePictures(app, bounds, options), bounds, options);
}

}  // namespace

int main(int argc, char** argv) {
  ImpostorOptions options;
  std::vector<std::string> words;
  for (int i = 1; i < argc; ++i) {
    const std::string_view word = argv[i];
    if (word == "--frames" && i + 1 < argc) {
      // Text that isn't a number reads as 0 and is raised to 1, which keeps the divisions by the
      // number of frames valid.
      options.frames = std::clamp(std::atoi(argv[++i]), 1, 256);
    } else if (word == "--size" && i + 1 < argc) {
      options.size = std::clamp(std::atoi(argv[++i]), 16, 512);
    } else {
      words.emplace_back(word);
    }
  }
  if (words.size() != 2) {
    fmt::print(stderr, "tools/impostor [--frames N] [--size PIXELS] ADDRESS OUTPUT\n");
    return 2;
  }
  options.object = words[0];
  options.output = words[1];
  App app(AppOptions{std::make_unique<SteppedClock>(), 1.0 / 60, 1});
  RegisterEngineTypes();
  Device::Current().screen.SetSize(16, 16);
  Content::Current().Mount(Content::ProjectFolder());
  const auto sun = SceneObject::Create("Sun");
  sun->Transform().SetLocalEulerAngles({48, 150, 0});
  auto& light = sun->Add<Light>();
  light.SetColor({1, 0.85f, 0.63f, 1});
  light.SetIntensity(1.45f);
  // Far beyond the camera's reach, so that fog doesn't tint the pictures.
  RenderSettings::Current().fogStartDistance = 1e5f;
  RenderSettings::Current().fogEndDistance = 2e5f;
  try {
    MakeImpostor(app, options);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
  return 0;
}

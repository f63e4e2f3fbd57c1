#pragma once

#include <filesystem>
#include <fstream>
#include <map>

#include "core/services/ServicesManagerEvents.h"
#include "engine/content/AssetLoader.h"
#include "engine/input/Input.h"
#include "engine/interface/Image.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/Scene.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "session/tracker/Testing.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"

namespace vantor {

// An application with the UI service, for tests of screens. Their templates are those of content/ and files that the
// test adds, by name. Frames are drawn only for pictures: a test that takes one of a popup with a blurred background
// calls Rendering::SetDrawsForFeatures(true) before the popup comes.
class TestUi : public engine::TestApp {
 public:
  explicit TestUi(const std::map<std::string, std::string>& files = {}) {
    using namespace engine;
    Rendering::Current().SetDrawsForFeatures(false);
    for (const auto& [name, text] : files) std::ofstream(_folder / name) << text;
    Content::Current().Mount(_folder);
    Content::Current().Mount(Content::ProjectFolder());
    ServeSession(*this);
    analytics = Serve<AnalyticsService>(*this);
    analytics->OnEvent.Add([this](const Ptr<UserEvent>& event) { _events.push_back(event); });
    ui = Serve<UIService>(*this);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    root = SceneWorld::Current().FindFirst<UIRoot>();
    _events.clear();
  }

  // Touches an object in its middle, as a player does.
  void Tap(const engine::SceneObject& object) {
    const engine::Vector2 point = object.Transform().TransformPoint(object.RectTransform()->Rect().Center()).XY();
    engine::Input::Current().PressPointer(0, point);
    Frames();
    engine::Input::Current().ReleasePointer(0, point);
    Frames();
  }
  bool IsInputBlocked() const { return root->BlockingOverlay()->Owner().IsActive(); }

  // A parameter of the last analytics event; "-" when it has none of that name.
  std::string Parameter(std::string_view key) const {
    for (const auto& parameter : _events.back()->Parameters()) {
      if (parameter.key == key) return parameter.value;
    }
    return "-";
  }
  // The analytics events since the last call: "show_popup UpgradePopup".
  std::vector<std::string> TakeEvents() {
    std::vector<std::string> texts;
    while (!_events.empty()) {
      const std::string item = Parameter("item_id");
      texts.insert(texts.begin(), _events.back()->Key() + (item != "-" ? " " + item : ""));
      _events.pop_back();
    }
    return texts;
  }

  engine::Ref<AnalyticsService> analytics;
  engine::Ref<UIService> ui;
  engine::Ref<UIRoot> root;

 private:
  const engine::TestFolder _folder;
  std::vector<engine::Ptr<UserEvent>> _events;
};

}  // namespace vantor

#pragma once

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/content/Content.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/ScrollView.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

// The editor as it's authored, over nothing, for tests that touch it as developers do.
class EditorTest : public testing::Test {
 protected:
  // The editor looks once which classes there are: those of the test are made known before.
  explicit EditorTest(void (*prepare)() = [] {}) {
    prepare();
    engine::Device::Current().screen.SetSize(1080, 1920);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::Rendering::Current().SetDrawsForFeatures(false);
    Serve<DataCacheLocal>(test);
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    InGameEditor::Instance()->OnGameStart();
    test.Frames(2);
  }
  ~EditorTest() override {
    for (const engine::LogEntry& entry : test.log) EXPECT_EQ(entry.kind, engine::LogKind::Log) << entry.text;
  }

  // Scrolls through the values for what isn't seen.
  void Tap(const std::string& element) {
    auto point = engine::ScreenReader::Current().findElement(element);
    for (int step = 20; !point && step >= 0; --step) {
      Find<engine::ScrollView>("Editor").SetVerticalNormalizedPosition(static_cast<float>(step) / 20);
      test.Frames();
      point = engine::ScreenReader::Current().findElement(element);
    }
    ASSERT_TRUE(point) << element;
    engine::Input::Current().PressPointer(0, *point);
    test.Frames();
    engine::Input::Current().ReleasePointer(0, *point);
    test.Frames(2);
  }
  void Press(engine::Key key) {
    engine::Input::Current().PressKey(key);
    test.Frames();
    engine::Input::Current().ReleaseKey(key);
    test.Frames();
  }
  // In the place of what stands there.
  void Write(const std::string& element, const std::string& text) {
    Tap(element);
    for (int i = 0; i < 12; ++i) Press(engine::Key::Backspace), Press(engine::Key::Delete);
    engine::Input::Current().TypeText(text);
    test.Frames();
    Press(engine::Key::Enter);
  }
  // The first one below an object of the editor.
  template <class T>
  static T& Find(const std::string& name) {
    const InGameEditorUI& canvas = *InGameEditor::Instance()->EditorCanvas();
    for (const auto& found : canvas.Owner().GetAllInChildren<T>(true)) {
      for (engine::Transform* at = &found->Transform(); at != nullptr; at = at->Parent()) {
        if (at->Owner().Name() == name) return *found;
      }
    }
    throw engine::ArgumentError("There is no " + name);
  }
  static bool Sees(const std::string& element) {
    return engine::ScreenReader::Current().findElement(element).has_value();
  }
  static bool Shows(const std::string& text) { return engine::ScreenReader::Current().showsText(text); }
  // The expected mistake has been told, and doesn't count.
  bool TookNotice(std::string_view text) {
    return std::erase_if(test.log,
                         [&](const engine::LogEntry& entry) { return entry.text.find(text) != std::string::npos; });
  }

  engine::TestApp test;
};

}  // namespace vantor

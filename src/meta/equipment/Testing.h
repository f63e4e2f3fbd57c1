/*
 * Gives tests a running equipment page that they can look at and touch as a player would. The
 * constructor sets up the screen, a session and the UI service, and Open then brings up the page,
 * which CardOf needs. Taps of either kind end in Touch, which sends real pointer input, so a test
 * goes through the same path as a finger. What is on screen is read through the screen reader or
 * saved as a picture.
 */
#pragma once

#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/ScrollView.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "loadout/equipment/Testing.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentList.h"
#include "meta/equipment/EquipmentPageView.h"
#include "meta/equipment/EquipmentSlotPlate.h"
#include "session/tracker/Testing.h"
#include "ui/views/UIService.h"

namespace vantor {

// The workshop of a player, with a screen and his fingers.
struct Workshop : EquipmentGame {
  explicit Workshop(const std::filesystem::path& folder, std::string document = "{}")
      : EquipmentGame(folder, std::move(document)) {
    engine::Device::Current().screen.SetSize(1080, 1920);
    engine::Rendering::Current().SetDrawsForFeatures(false);
    ServeSession(test);
    ui = Serve<UIService>(test);
    // Drops what the setup logged, so Complaints reports only what comes after it.
    test.log.clear();
  }
  // What came to the log besides plain words.
  std::string Complaints() const {
    // Each entry ends with a line break, and an empty result means that nothing but plain log
    // words was written.
    std::string texts;
    for (const engine::LogEntry& entry : test.log) {
      if (entry.kind != engine::LogKind::Log) texts += entry.text + "\n";
    }
    return texts;
  }

  void Open() {
    page = test.Await(ui->SetPageAsync(engine::New<EquipmentPageConfig>()));
    // Gives the page half a second of test time to settle before the first look or tap.
    test.Seconds(0.5);
  }
  static bool Shows(std::string_view text) { return engine::ScreenReader::Current().showsText(text); }
  void Tap(const engine::SceneObject& object) {
    // Aims at the middle of the rectangle, not at the pivot, which may lie on an edge. The object
    // must have a rect transform.
    Touch(object.Transform().TransformPoint(object.RectTransform()->Rect().Center()).XY());
  }
  void Tap(std::string_view element) {
    const std::optional<engine::Vector2> point = engine::ScreenReader::Current().findElement(element);
    // Throws at once, so a missing element fails here by name and not later as a tap without
    // effect.
    if (!point) throw engine::ArgumentError("Nobody can tap " + std::string(element));
    Touch(*point);
  }
  void Touch(engine::Vector2 point) {
    engine::Input::Current().PressPointer(0, point);
    // Frames pass between press and release so that the game sees them as two separate steps, and
    // again afterwards so that the reaction has run when the call returns.
    test.Frames();
    engine::Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
  // The card of an item in the list.
  const engine::SceneObject& CardOf(std::string_view itemId) {
    for (const auto& card : page->Owner().GetAllInChildren<EquipmentItemCard>()) {
      // Skips empty cards and inactive ones, which may still hold an item but can't be tapped.
      // Items are matched by id.
      if (card->Item() && card->Item()->Id() == itemId && card->Owner().IsActive()) return card->Owner();
    }
    throw engine::ArgumentError("There is no card of " + std::string(itemId));
  }
  void TakePicture(const std::string& name) {
    engine::SavePng(std::filesystem::temp_directory_path() / ("workshop_" + name + ".png"),
                    test.Await(engine::Rendering::Current().TakePicture()));
  }

  engine::Ref<UIService> ui;
  engine::Ref<AUIView> page;
};

}  // namespace vantor

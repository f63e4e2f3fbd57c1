#pragma once

#include <string>
#include <vector>

#include "engine/types/Type.h"

// The rows of the settings document's section "tutorial_steps": what each step of a tutorial shows. Each type of steps
// has a list of its own there; a step names its row by the id.
namespace vantor {

struct TutorialData {
  static void Describe(engine::TypeBuilder& type);
  virtual ~TutorialData() = default;

  int id = 0;
  std::string tag;  // of the target, for steps that have one
};

struct TutorialDialogData : TutorialData {
  static void Describe(engine::TypeBuilder& type);
  virtual std::string GetText() const = 0;
};

struct TutorialCharacterDialogData : TutorialDialogData {
  static void Describe(engine::TypeBuilder& type);
  std::string GetText() const override { return text; }

  std::string speaker;        // an id of CharactersTutorialSettings
  float dialogYPosition = 0;  // from the lower edge to the bubble's middle, on a screen of 1920
  std::string text;
};

struct DialogStepData : TutorialDialogData {
  static void Describe(engine::TypeBuilder& type);
  std::string GetText() const override { return dialog; }
  std::string dialog;
};

using DialogWithCharacterStepData = TutorialCharacterDialogData;

struct DialogWithHighlightStepData : TutorialCharacterDialogData {
  static void Describe(engine::TypeBuilder& type);
  float offsetX = 0, offsetY = 0, angle = 0;
};

// How an arrow points at a target.
struct PointerPlacement {
  static void Describe(engine::TypeBuilder& type);
  float distance = 0;  // from the target's middle to the arrow's
  float angle = 0;     // 0 is above the target, 90 at its left
  float offsetX = 0, offsetY = 0;
  float size = 0;  // half the width of the hole that lets touches through to a target in the world
  bool waitForAvailability = false;
};

struct DialogWithPointerStepData : TutorialCharacterDialogData, PointerPlacement {
  static void Describe(engine::TypeBuilder& type);
};

struct PointerStepData : TutorialData, PointerPlacement {
  static constexpr const char* CIRCLE_SHAPE = "circle";
  static constexpr const char* NO_MASK = "no_mask";
  static void Describe(engine::TypeBuilder& type);

  std::string MaskShape() const { return maskShape.empty() ? CIRCLE_SHAPE : maskShape; }
  std::string maskShape;
  float sequenceDelay = 0;  // seconds until the arrow comes, and time stops
  bool stopTime = false;
};

struct SlidesGroupStepData : TutorialData {
  static void Describe(engine::TypeBuilder& type);
  std::vector<int> slidesId;
};

struct SlidesPopupStepData {
  static void Describe(engine::TypeBuilder& type);
  int id = 0;
  std::string imageId, iconId;  // addresses of sprites; may be empty
  std::string title, subtitle, description;
};

struct WaitForSecondsStepData : TutorialData {
  static void Describe(engine::TypeBuilder& type);
  float secondsToWait = 0;
};

struct CameraStepData : TutorialDialogData {
  static void Describe(engine::TypeBuilder& type);
  std::string GetText() const override { return dialog; }
  std::string dialog;
};

// One step of a tutorial, in the list "steps".
struct TutorialStepData {
  static void Describe(engine::TypeBuilder& type);
  int stepId = 0;  // for analytics
  std::string tutorialId;
  std::string stepType;      // a StepName
  int referencedStepId = 0;  // a row of that type
  bool checkpoint = false;   // what was reached is stored when it is done
};

}  // namespace vantor

#pragma once

#include <map>

#include "devtools/inspector/CellTree.h"
#include "devtools/inspector/ExposedMembers.h"
#include "devtools/inspector/FavoriteView.h"
#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

namespace vantor {

struct OpenEditorButtonVariables;

struct OpenButtonRefs {
  static void Describe(engine::TypeBuilder& type);
  engine::Ref<engine::RectTransform> openButtonRectTransform;
  engine::Ref<engine::CanvasGroup> openButtonCanvasGroup;
  engine::Ref<engine::SceneObject> squareSprite, rectSprite;
};

// The value that a command's parameter had last, until the program ends.
struct ExposedParameterRepresentation {
  std::string methodName, parameterName;
  engine::Value parameterValue;
};

// For routines that show something for some seconds of real time, since commands may stop the game's.
engine::Task<> ShowForAMoment(engine::Ref<engine::SceneObject> object, double seconds);

// The editor's canvas. Its parameters view lists every exposed member of every living object; the log console fills the
// other one.
class InGameEditorUI : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The editor came up, was put away, and shows the log after the values.
  engine::Event<void()> OnShown, OnHidden, OnLogShown;
  // All rows are new.
  engine::Event<void()> OnCreated;

  void SetShown(bool shown);
  bool IsShown() const;
  void ShowView(bool log);
  void SetInvocationPopup(bool active);
  void ConfirmInvocation();
  void SetupButton(const OpenEditorButtonVariables& variables);

  // Classes and their members are looked for once.
  const std::vector<const engine::TypeInfo*>& GetExposedTypes();
  const ExposedMembers& GetExposedMembers(const engine::TypeInfo& type);  // fields, properties, commands

  // Makes all rows anew, from the objects that live now.
  void CreateUI();
  const CellTree& Tree() const noexcept { return tree; }
  FavoriteView& Favorites() const { return *_favorites; }

  // Of what is below each group, and each object.
  void SetAllGroupsVisibility(bool visible);
  void SetAllInstancesVisibility(bool visible);
  void ToggleAllGroupsVisibility();
  void ToggleAllInstancesVisibility();

  // What parameters of commands had last; empty when there was nothing.
  static engine::Value GetPreviousValue(const std::string& method, const engine::ParameterInfo& parameter);
  static void SaveMethodParameters(ExposedParameterRepresentation parameter);

  void OnWake() override;

 private:
  void CreateClassesCells();

  engine::Ref<engine::SceneObject> mainView, background, invokeMethodPopup;
  engine::Ref<engine::RectTransform> cellsHolder;
  engine::Ref<engine::SceneObject> editor, editorFooter, logContainer, consoleElements, consoleFooter;
  engine::Ref<engine::Button> openTab, closeButton, parametersButton, logsButton;
  engine::Ref<engine::SceneObject> parametersImage, logsImage;
  OpenButtonRefs openButtonRefs;
  engine::Ref<FavoriteView> _favorites;

  std::vector<const engine::TypeInfo*> classes;
  std::map<const engine::TypeInfo*, ExposedMembers> _members;
  CellTree tree;
  engine::Task<> _invocation;
};

}  // namespace vantor

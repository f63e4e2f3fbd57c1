/*
 * Adds the inspector's components to the current type registry, then runs the editor's static game
 * start, in that order so that the start finds the types already registered.
 */
#include "devtools/inspector/FavoriteView.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/inspector/NumericsSerialization.h"

namespace vantor {

void RegisterDevtoolsInspectorTypes() {
  engine::TypeRegistry::Current()
      .Add<InGameEditor, InGameEditorUI, InGameEditorCell, FavoriteView, BoolSerialization, EnumSerialization,
           StringSerialization, UnknownSerialization, Vector2Serialization, Vector3Serialization,
           NumericsSerialization>();
  InGameEditor::OnGameStartStatic();
}

}  // namespace vantor

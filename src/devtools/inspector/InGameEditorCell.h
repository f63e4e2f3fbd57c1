#pragma once

#include "devtools/inspector/ExposedRepresentation.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
class Graphic;
class Label;
}  // namespace engine

namespace vantor {

class DataCacheLocal;
class TypeSerialization;

struct InGameEditorCellRefs {
  static void Describe(engine::TypeBuilder& type);

  engine::Color groupColor, instanceColor, evenColor, oddColor;
  float indentSize = 25;
  engine::Ref<engine::RectTransform> cellSubContentHolder, indentedContent, arrowImage;
  engine::Ref<engine::Label> text;
  engine::Ref<engine::Graphic> bgRawImage;
  engine::Ref<engine::Button> button, favButton, methodInvokeButton;
  engine::Ref<engine::SceneObject> favSelectedImg, favNotSelectedImg;
  engine::Ref<engine::RectTransform> serializationHolder, parameters;
};

// A row of the inspector: a group, an object, a member of it, or an argument of a command.
class InGameEditorCell : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // What the row is; one of these comes first.
  void SetupGroup(const std::string& groupName);
  void SetupInstance(const std::string& groupName, engine::Object* object);
  void SetupMember(engine::Ptr<ParentExposedRepresentation> member, engine::Ref<engine::Object> object, bool favorite);
  void SetupParameter(const std::string& name, std::string method, engine::Value value);
  void AddWidget(const TypeSerialization& original);

  // The argument, or the member's value; empty when its object is gone or can't tell it.
  engine::Value Value() const;
  const engine::ValueType& ValueType() const;
  void SetValue(engine::Value value);
  // What tells how the value is edited. Arguments have the defaults.
  const ParentEditableExposeAttribute& Attribute() const;
  void UpdateVisualValue();

  void SetChildrenVisibility(bool visible);
  void ToggleChildrenVisibility();
  void HideArrow();
  engine::RectTransform& SubContentHolder() const { return *refs.cellSubContentHolder; }
  engine::RectTransform& ParametersHolder() const { return *refs.parameters; }

  // Favourites are remembered once the services are there.
  bool IsFavorite() const;
  void SetFavorite();
  void UnsetFavorite();
  void ToggleFavorite();
  void UpdateFavoriteUI();
  std::string GetFavoriteCacheKey() const;

  // With the arguments of the rows below.
  void InvokeMethod();

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

  engine::Ptr<ParentExposedRepresentation> representation;  // none for groups, objects and arguments
  engine::Ref<engine::Object> instance;                     // none for static members
  std::vector<engine::Ref<InGameEditorCell>> childrenCells;
  bool isInFavoriteView = false;

 private:
  void Entitle(const std::string& name, const std::string& label);
  void SetupIndent(int indentLevel);
  engine::Color RowColor() const;
  bool HasTarget() const { return representation && (representation->isStatic || instance); }
  static engine::Ref<DataCacheLocal> StoreOfFavorites(const char* purpose);

  InGameEditorCellRefs refs;
  engine::Ref<TypeSerialization> typeSerialization;
  engine::Value parameterValue;  // of an argument
  std::string parentMethodName;
  bool _isGroup = false;
};

}  // namespace vantor

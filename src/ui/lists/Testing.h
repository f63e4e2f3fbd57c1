#pragma once

#include "engine/content/TemplateReader.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Testing.h"
#include "engine/types/Json.h"
#include "engine/types/Records.h"

namespace vantor {

// A screen with a view of 400 x 400 units on a content that scrolls, for tests of lists.
class TestList : public engine::TestScreen {
 public:
  // A list on the view, with fields from JSON.
  template <class T>
  T& AddList(const std::string& json = "{}") {
    using namespace engine;
    const Ref<SceneObject> object = SceneObject::CreateAsleep("View", true);
    view = Ref(&object->Add<ScrollView>());
    const Ref<SceneObject> inner = SceneObject::CreateAsleep("Content", true);
    inner->Transform().SetParent(&object->Transform(), false);
    content = inner->RectTransform();
    content->SetAnchors({0, 1}, {0, 1});
    content->SetPivot({0, 1});
    content->SetSizeDelta({400, 400});
    content->SetAnchoredPosition({});
    view->SetContent(content);
    T& list = object->Add<T>();
    FromJsonOver(json, list);
    object->RectTransform()->SetSizeDelta({400, 400});
    object->Transform().SetParent(&canvas->Transform(), false);
    return list;
  }
  // A tree on the screen, from the text of a template.
  engine::Ref<engine::SceneObject> AddTree(const std::string& text) {
    const engine::JsonDocument json(text);
    const engine::Ref<engine::SceneObject> object(engine::TemplateReader("test").Read(json.Root()));
    object->Transform().SetParent(&canvas->Transform(), false);
    return object;
  }
  // A template for entries.
  engine::Ref<engine::SceneObject> MakeCard(engine::Vector2 size) {
    const auto card = engine::SceneObject::CreateAsleep("Card", true);
    card->RectTransform()->SetSizeDelta(size);
    return card;
  }

  engine::Ref<engine::ScrollView> view;
  engine::Ref<engine::RectTransform> content;
};

}  // namespace vantor

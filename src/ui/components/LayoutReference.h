#pragma once

#include "engine/interface/Layout.h"

namespace engine {
class Label;
}

namespace vantor {

// Wants the room that another element wants, for a place where that one will go or be shown.
class LayoutReference : public engine::Component, public engine::ILayoutElement {
 public:
  static void Describe(engine::TypeBuilder& type);

  void CalculateLayout(engine::Axis axis) override;
  engine::LayoutSize GetLayoutSize(engine::Axis axis) const override;
  int LayoutPriority() const override;
  bool IgnoresLayout() const override;

 private:
  engine::ILayoutElement* TopElement() const;
  engine::Ref<engine::RectTransform> _source;
};

// Keeps another element in its own place and size, and shows it only while it is on itself.
class RectTransformDriver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnFrame() override { Copy(); }
  void OnDisable() override;

 private:
  void Copy();
  engine::Ref<engine::RectTransform> _target;
};

// Gives several labels one font size, with which each text fits.
class UnifiedTextScaler : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  std::vector<engine::Ref<engine::Label>> _texts;
};

}  // namespace vantor

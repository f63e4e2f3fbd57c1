/*
 * Pairs a page that adds nothing of its own to its animated base with a configuration that names
 * the prefab and declines reuse.
 */
#pragma once

#include "ui/views/Views.h"

namespace vantor {

class GenericPageConfig : public AAssetConfig {
 public:
  std::string PrefabAddress() const override { return "GenericPageView"; }
  bool IsReusable() const override { return false; }
};

// An empty page.
class GenericPageView : public ZelTweenAnimatedPageView<GenericPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor

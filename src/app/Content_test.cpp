#include "engine/content/Content.h"

#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/base/Testing.h"
#include "engine/launcher/Launcher.h"

namespace vantor {

namespace {

using namespace engine;

TEST(ContentTest, HasNoMistakes) {
  TestApp test;
  RegisterEngineTypes();
  RegisterTypes();
  Content& content = Content::Current();
  content.Mount(Content::ProjectFolder());
  for (const ContentProblem& problem : content.Validate()) ADD_FAILURE() << "content/" << problem.Text();
}

}  // namespace
}  // namespace vantor

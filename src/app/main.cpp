/*
 * Hands control to the engine's launcher, with the content folder, the icon and the hooks for
 * types, start and scenes, and returns its result as the exit code.
 */
#include "app/Start.h"
#include "app/Types.h"
#include "engine/content/Content.h"
#include "engine/launcher/Launcher.h"

int main(int argc, char** argv) {
  return engine::Launch(argc, argv,
                        {.content = engine::Content::ProjectFolder(),
                         .icon = "icons/Locomotive",
                         .registerTypes = vantor::RegisterTypes,
                         .start = vantor::Start,
                         .prepareScene = vantor::PrepareScene});
}

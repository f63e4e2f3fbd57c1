#include "engine/launcher/Launcher.h"

int main(int argc, char** argv) {
  return engine::Launch(argc, argv, {.start = [] {}});
}

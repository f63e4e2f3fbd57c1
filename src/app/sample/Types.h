#pragma once

namespace Game::Sample {

// Lists the classes of this room that data names.
void RegisterSampleTypes();

}  // namespace Game::Sample

#pragma once

namespace vantor {

// What the settings document says of tutorials has to lead somewhere: types of steps, rows, slides and speakers; and
// the configuration starts tutorials that are there.
void AddTutorialChecks();

}  // namespace vantor

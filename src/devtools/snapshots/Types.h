#pragma once

namespace vantor {

void RegisterDevtoolsSnapshotsTypes();

}  // namespace vantor

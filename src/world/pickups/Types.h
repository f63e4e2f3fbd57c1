#pragma once

namespace vantor {

void RegisterWorldPickupsTypes();

}  // namespace vantor

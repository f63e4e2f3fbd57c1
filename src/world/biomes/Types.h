#pragma once

namespace vantor {

void RegisterWorldBiomesTypes();

}  // namespace vantor

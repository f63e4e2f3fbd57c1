#pragma once

namespace vantor {

void RegisterRunTrainTypes();

}  // namespace vantor

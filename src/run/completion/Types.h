#pragma once

namespace vantor {

void RegisterRunCompletionTypes();

}  // namespace vantor

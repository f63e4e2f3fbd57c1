#pragma once

namespace vantor {

void RegisterMetaPromptsTypes();

}  // namespace vantor

#pragma once

namespace vantor {

void RegisterUiImagesTypes();

}  // namespace vantor

#pragma once

namespace vantor {

void RegisterProgressChaptersTypes();

}  // namespace vantor

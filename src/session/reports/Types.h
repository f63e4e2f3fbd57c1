#pragma once

namespace vantor {

void RegisterSessionReportsTypes();

}  // namespace vantor

#pragma once

namespace core::async {

void RegisterTypes();

}  // namespace core::async

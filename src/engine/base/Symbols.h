#pragma once

#include <string>

namespace engine {

// The name of the function in which an address of this process lies, such as "engine::Light::Blink(float) [.resume]";
// where there is none, its module and place, such as "libc.so.6+0x2a1c3", for tools that have the names.
std::string FunctionAt(const void* address);

}  // namespace engine

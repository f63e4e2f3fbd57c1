#pragma once

namespace engine {

// What the calling thread has worked so far, in milliseconds, whatever else the machine does.
double WorkedMilliseconds();

}  // namespace engine

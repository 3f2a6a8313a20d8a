#pragma once

namespace Ostrel::Vantic {

// What stored data survives from the moment on at which it is stored. Waiting for the disk takes
// time, so only what can't be had again asks for more than the end of the process.
enum class Safety { EndOfProcess, PowerCut };

}  // namespace Ostrel::Vantic

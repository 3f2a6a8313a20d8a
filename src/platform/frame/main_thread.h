#pragma once

namespace Platform {

// Whether this is the thread on which the program began.
bool IsMainThread();

}  // namespace Platform

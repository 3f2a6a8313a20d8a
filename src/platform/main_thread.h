#pragma once

namespace Platform {

// The thread on which the program began is the main thread until another one says it is.
void BecomeMainThread();
bool IsMainThread();

}  // namespace Platform

#pragma once

#include <memory>

namespace Base {

// Whoever subscribes keeps it for as long as it wants to be called.
using Subscription = std::shared_ptr<void>;

}  // namespace Base

#pragma once

#include <memory>

namespace Base {

// Keeps a handler subscribed until it is destroyed.
using Subscription = std::shared_ptr<void>;

}  // namespace Base

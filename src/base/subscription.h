#pragma once

#include <memory>

namespace Base {

// The handler stays subscribed until the last copy of its Subscription is destroyed.
using Subscription = std::shared_ptr<void>;

}  // namespace Base

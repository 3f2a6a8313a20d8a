#pragma once

#include "base/subscription.h"

namespace Platform {

using Base::Subscription;

}  // namespace Platform

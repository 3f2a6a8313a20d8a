#pragma once

#include <string>

namespace Platform {

// The first IPv4 address by which others can reach this device; empty without a network. Throws a
// std::system_error when the device doesn't tell.
std::string FindLocalAddress();

}  // namespace Platform

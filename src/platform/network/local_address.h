#pragma once

#include <string>

namespace Platform {

// Returns the first IPv4 address by which others can reach this device, or "" without a network.
// Throws std::system_error if the device's addresses can't be read.
std::string FindLocalAddress();

}  // namespace Platform

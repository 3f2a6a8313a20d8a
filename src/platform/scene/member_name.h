#pragma once

#include <string>

namespace Platform {

// Names the member at an address for error messages, such as "HeroCard._powerLabel of
// Canvas/Shop/Card". Searches all components. Returns "" if no component contains the address, or
// on other threads than the main thread.
std::string NameOfMember(const void* address);

}  // namespace Platform

#pragma once

#include <string>

namespace Platform {

// What lies at an address, for the text of an error: "HeroCard._powerLabel of Canvas/Shop/Card".
// Looks through all components; empty when it is in none of them.
std::string NameOfMember(const void* address);

}  // namespace Platform

#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Brannick {
class ServiceLocator;
}

namespace Robot {

// Compares the client's data of the player with what the server has saved. Returns a line for each
// record that differs. No request may be running, since the data differ until its answer arrives.
std::vector<std::string> CompareBooks(const Brannick::ServiceLocator& services,
                                      const std::filesystem::path& playersOfServer);

// Returns whether the server knows the player's current language. It learns a new one with the next
// request, and then translates letters and names again.
bool DoesServerKnowLanguage(const Brannick::ServiceLocator& services,
                            const std::filesystem::path& playersOfServer);

}  // namespace Robot

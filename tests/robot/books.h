#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Brannick {
class ServiceLocator;
}

namespace Robot {

// How what the client knows of the player differs from what the server has written down, a line for
// each record. Only at rest: what an answer still has to tell would differ.
std::vector<std::string> CompareBooks(const Brannick::ServiceLocator& services,
                                      const std::filesystem::path& playersOfServer);

// It hears of another one with the next request, and words letters and names anew then.
bool DoesServerKnowLanguage(const Brannick::ServiceLocator& services,
                            const std::filesystem::path& playersOfServer);

}  // namespace Robot

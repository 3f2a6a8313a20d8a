#pragma once

#include <string_view>

namespace Ostrel::Vantic {
class FileStorage;
}

namespace Brannick::Data {

class DataRoot;

// Saves all tables, the player, the heroes and the items in one file, for developers. A battle can
// then be set up again exactly as it was. The file never contains a player's token.
void Serialize(const DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files, std::string_view name);
// Loads a snapshot into a new data root, without raising events. Throws if there is no such file or
// it can't be read.
void Deserialize(DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files, std::string_view name);

}  // namespace Brannick::Data

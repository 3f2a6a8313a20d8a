#pragma once

#include <string_view>

namespace Ostrel::Vantic {
class FileStorage;
}

namespace Brannick::Data {

class DataRoot;

// All tables, the player, the heroes and the items in one file, from which a battle can be set up
// again exactly as it was. For developers. No player's token is in it.
void Serialize(const DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files, std::string_view name);
// Into a new data root; nobody is told of the change. Throws when there is no such file or it can't
// be read.
void Deserialize(DataRoot& dataRoot, Ostrel::Vantic::FileStorage& files, std::string_view name);

}  // namespace Brannick::Data

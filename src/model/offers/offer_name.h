#pragma once

#include <string>

namespace Brannick::Data {
class DataRoot;
}
namespace Brannick::Tables {
class StaticOfferEntity;
}

namespace Brannick::Model {

// The offer's name for players.
std::string OfferName(const Data::DataRoot& dataRoot, const Tables::StaticOfferEntity& offer);

}  // namespace Brannick::Model

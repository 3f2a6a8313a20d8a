#include "model/levels/level_types.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<LevelTypesCache> registered;

}  // namespace
}  // namespace Brannick::Model

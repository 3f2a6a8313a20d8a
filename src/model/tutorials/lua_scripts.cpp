#include "model/tutorials/lua_scripts.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<LuaScriptsCache> registered;

}  // namespace
}  // namespace Brannick::Model

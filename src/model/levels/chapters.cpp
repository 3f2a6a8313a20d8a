/*
 * Registers the cache that finds story chapters by stage number.
 */
#include "model/levels/chapters.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ChaptersCache> registered;

}  // namespace
}  // namespace Brannick::Model

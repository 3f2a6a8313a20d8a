/*
 * Builds the log folder's path once, at construction, so that GetPath only returns a stored
 * string.
 */
#include "framework/core/log/vantic_log_path_provider.h"

#include "platform/device/host.h"

namespace Ostrel::Vantic {

VanticLogPathProvider::VanticLogPathProvider()
    : _path((Platform::Host::Current().Device().PersistentDataFolder / PATH).string()) {}

}  // namespace Ostrel::Vantic

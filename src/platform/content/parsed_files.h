#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/content/content_syntax.h"

namespace Platform {

// Returns the objects of a packed file, or null if there is no such file. They are kept for the
// whole process, so a restart of the game inside it doesn't parse the file again, unless the file
// has changed.
std::shared_ptr<const std::vector<ContentObject>> ParsePackedFile(std::string_view name);

}  // namespace Platform

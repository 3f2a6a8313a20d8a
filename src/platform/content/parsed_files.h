#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/content/content_syntax.h"

namespace Platform {

// The objects of a packed file, null when there is none. Packed files come with the game: like its
// typefaces they stay the same for the whole process, so a restart inside it doesn't parse them again.
std::shared_ptr<const std::vector<ContentObject>> ParsePackedFile(std::string_view name);

}  // namespace Platform

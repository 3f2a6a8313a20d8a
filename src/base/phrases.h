#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace Base {

// Returns the indexes of the letters that begin a phrase, in order. Japanese is written without
// spaces. A phrase is a word with the endings and particles that follow it, and readers expect it
// to stay on one line.
std::vector<std::size_t> PhraseStarts(std::u32string_view japanese);

}  // namespace Base

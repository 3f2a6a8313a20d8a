#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace Base {

// Japanese is written without blanks. Its phrases, the words with what belongs to them, are what a
// reader expects whole on a line. Gives the places of the letters that begin one, in order.
std::vector<std::size_t> PhraseStarts(std::u32string_view japanese);

}  // namespace Base

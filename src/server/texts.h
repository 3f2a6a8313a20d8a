#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>

#include "base/format.h"
#include "server/static_data.h"

namespace Brannick::Server {

// The game's texts in one language. They come from the table that clients get, too.
class Texts {
 public:
  Texts(const StaticData& data, std::string language)
      : _data(data), _language(std::move(language)) {}

  // Returns the text of a tag with `values` in its placeholders. If there is none, returns the tag.
  std::string Get(const std::string& tag, std::span<const Base::FormatArgument> values = {}) const;
  // Returns the text with an id from a table, or an empty string if there is none.
  std::string Get(std::uint32_t id) const;

 private:
  const StaticData& _data;
  std::string _language;
};

}  // namespace Brannick::Server

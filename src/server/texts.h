#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>

#include "base/format.h"
#include "server/static_data.h"

namespace Brannick::Server {

// What players read, in the language of one of them. The texts are those that clients get.
class Texts {
 public:
  Texts(const StaticData& data, std::string language)
      : _data(data), _language(std::move(language)) {}

  // By its tag, with values in its places. What has no text is returned as it is.
  std::string Get(const std::string& tag, std::span<const Base::FormatArgument> values = {}) const;
  // By the number that a row of a table names; empty when there is none.
  std::string Get(std::uint32_t id) const;

 private:
  const StaticData& _data;
  std::string _language;
};

}  // namespace Brannick::Server

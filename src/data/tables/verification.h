#pragma once

#include <flatbuffers/flatbuffers.h>

#include <cstdint>
#include <span>

namespace Brannick::Tables::Schema {
struct StaticSkills;
}

namespace Brannick::Tables {

flatbuffers::Verifier MakeVerifier(std::span<const std::uint8_t> bytes);

// Whether the bytes hold a whole table of this type, so that reading it stays within them.
template <class Schema>
bool Verify(std::span<const std::uint8_t> bytes) {
  return MakeVerifier(bytes).VerifyBuffer<Schema>();
}

template <>
bool Verify<Schema::StaticSkills>(std::span<const std::uint8_t> bytes);

}  // namespace Brannick::Tables

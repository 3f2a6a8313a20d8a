#pragma once

#include <flatbuffers/flatbuffers.h>

#include "data/tables/buffer.h"

namespace Brannick::Tables::Schema {
struct StaticSkills;
}

namespace Brannick::Tables {

flatbuffers::Verifier MakeVerifier(const Buffer& buffer);

// Whether the buffer holds a whole table of this type, so that reading it stays within the buffer.
template <class Schema>
bool Verify(const Buffer& buffer) {
  return MakeVerifier(buffer).VerifyBuffer<Schema>();
}

template <>
bool Verify<Schema::StaticSkills>(const Buffer& buffer);

}  // namespace Brannick::Tables

#include "data/tables/verification.h"

#include "data/tables/static/skills_generated.h"

namespace Brannick::Tables {
namespace {

using Offsets = flatbuffers::Vector<flatbuffers::uoffset_t>;

const flatbuffers::Table* TableAt(const void* place) {
  return static_cast<const flatbuffers::Table*>(place);
}

// Finds the vector in a table's field. Returns false if the vector or the table reaches beyond the
// buffer.
bool FindVector(flatbuffers::Verifier& verifier, const flatbuffers::Table* table,
                flatbuffers::voffset_t slot, const Offsets*& vector) {
  if (!table->VerifyTableStart(verifier) || !table->VerifyOffset(verifier, slot)) return false;
  vector = table->GetPointer<const Offsets*>(slot);
  return verifier.VerifyVector(vector) && verifier.EndTable();
}

// Limits the total length of all skills' text lists to what fits into the buffer, at 4 bytes for
// each text. Only lists that several skills share can exceed this limit. Without it, a long shared
// list would be verified again for each skill.
bool TextListsFit(std::span<const std::uint8_t> bytes) {
  auto verifier = MakeVerifier(bytes);
  const auto root = verifier.VerifyOffset(0);
  const Offsets* skills = nullptr;
  if (root == 0 || !FindVector(verifier, TableAt(bytes.data() + root),
                               Schema::StaticSkills::VT_COLLECTION, skills)) {
    return false;
  }
  std::size_t texts = 0;
  for (flatbuffers::uoffset_t i = 0; skills != nullptr && i < skills->size(); ++i) {
    const auto* skill =
        TableAt(skills->Data() + i * sizeof(flatbuffers::uoffset_t) + skills->Get(i));
    const Offsets* list = nullptr;
    if (!FindVector(verifier, skill, Schema::StaticSkillEntity::VT_PARAMETERSSTRING, list)) {
      return false;
    }
    if (list != nullptr) texts += list->size();
    if (texts > bytes.size() / 4) return false;
  }
  return true;
}

}  // namespace

flatbuffers::Verifier MakeVerifier(std::span<const std::uint8_t> bytes) {
  flatbuffers::Verifier::Options limits;
  // Allows as many tables as fit into the buffer, since level grids have one table for each cell. A
  // table takes at least 4 bytes.
  limits.max_tables = static_cast<flatbuffers::uoffset_t>(bytes.size() / 4 + 1);
  return flatbuffers::Verifier(bytes.data(), bytes.size(), limits);
}

template <>
bool Verify<Schema::StaticSkills>(std::span<const std::uint8_t> bytes) {
  return TextListsFit(bytes) && MakeVerifier(bytes).VerifyBuffer<Schema::StaticSkills>();
}

}  // namespace Brannick::Tables

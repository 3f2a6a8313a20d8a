#pragma once

#include <flatbuffers/flatbuffers.h>

#include <cstddef>
#include <cstdint>
#include <span>

namespace Brannick::Tables::Schema {
struct StaticSkills;
}

namespace Brannick::Tables {

using Texts = flatbuffers::Vector<flatbuffers::Offset<flatbuffers::String>>;

flatbuffers::Verifier MakeVerifier(std::span<const std::uint8_t> bytes);

// Whether the bytes hold a whole table of this type, so that reading it stays within them.
template <class Schema>
bool Verify(std::span<const std::uint8_t> bytes) {
  return MakeVerifier(bytes).VerifyBuffer<Schema>();
}

template <>
bool Verify<Schema::StaticSkills>(std::span<const std::uint8_t> bytes);

// This function and the next ones add up the length of texts. A text that several rows share counts
// for each of them.
template <class Element, class Size>
std::size_t SumOf(const flatbuffers::Vector<flatbuffers::Offset<Element>>* elements,
                  const Size& size) {
  std::size_t sum = 0;
  for (flatbuffers::uoffset_t i = 0; elements && i < elements->size(); ++i)
    sum += size(*elements->Get(i));
  return sum;
}
inline std::size_t TextSize(const flatbuffers::String* text) {
  return text ? text->size() : 0;
}
inline std::size_t TextSize(const Texts* texts) {
  return SumOf(texts, [](const flatbuffers::String& text) { return text.size(); });
}
template <class Row, class Schema>
std::size_t TextSizeIn(const Schema* row) {
  return row ? Row::TextSize(*row) : 0;
}
template <class Row, class Schema>
std::size_t TextSizeIn(const flatbuffers::Vector<flatbuffers::Offset<Schema>>* rows) {
  return SumOf(rows, &Row::TextSize);
}

// Returns false if the texts are too long in total. Rows may share a text, but reading it makes a
// copy for each row, so even a small buffer could expand to a lot of text.
template <class Row, class Schema>
bool TextsFit(std::span<const std::uint8_t> verified) {
  constexpr std::size_t always = 16 << 20, copiesOfEachByte = 16;
  return Row::TextSize(*flatbuffers::GetRoot<Schema>(verified.data())) <=
         always + copiesOfEachByte * verified.size();
}

}  // namespace Brannick::Tables

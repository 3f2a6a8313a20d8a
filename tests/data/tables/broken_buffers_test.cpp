// Tests that binding a damaged buffer either fails or gives tables that can be read to the end.
// BROKEN_BUFFERS=1000000 tries that many buffers of each type; best with PRESET=asan.
#include <flatbuffers/idl.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "data/tables/binding.h"
#include "data/tables/catalogue.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Tables {
namespace {

// Text that isn't a number gives 0. Then no buffer is tried, and the checks of the outcome fail.
int BuffersOfEachType() {
  const char* wanted = std::getenv("BROKEN_BUFFERS");
  return wanted != nullptr ? std::atoi(wanted) : 1000;
}

// Declared early because the two overloads call each other: a field can hold a table, and a table
// has fields.
std::string Sample(const flatbuffers::StructDef& table);

// The values differ from zero and from empty, so that Reader can count them. A table must not
// contain itself, directly or through others, because the recursion has no other end.
std::string Sample(const flatbuffers::Type& type) {
  switch (type.base_type) {
    case flatbuffers::BASE_TYPE_STRING:
      return "\"text\"";
    case flatbuffers::BASE_TYPE_STRUCT:
      return Sample(*type.struct_def);
    case flatbuffers::BASE_TYPE_VECTOR: {
      const auto element = Sample(type.VectorType());
      return "[" + element + ", " + element + "]";
    }
    case flatbuffers::BASE_TYPE_BOOL:
      return "true";
    default:
      return "2";
  }
}

// Returns the text of a table with a value in each field.
std::string Sample(const flatbuffers::StructDef& table) {
  std::string text = "{";
  for (const auto* field : table.fields.vec) {
    if (!field->deprecated) text += field->name + ": " + Sample(field->value.type) + ", ";
  }
  return text + "}";
}

template <class Table>
std::vector<std::uint8_t> FullBytes() {
  return WrittenBytes<Table>(Sample(*SchemaOf(Table::TypeName).root_struct_def_));
}

// Damages copies of a valid buffer. The seed is fixed, so a failure occurs again with the same
// number of buffers.
class Breaker {
 public:
  std::vector<std::uint8_t> Broken(std::vector<std::uint8_t> bytes) {
    // Makes one to four changes, each on top of the last.
    for (int changes = Below(4) + 1; changes > 0; --changes)
      Change(bytes);
    return bytes;
  }

 private:
  // Returns a number from 0 to limit - 1. The limit must not be 0.
  std::uint32_t Below(std::uint32_t limit) { return _random() % limit; }

  // Damages the buffer at random, mostly where it matters: offsets and lengths are at multiples of
  // 4, and the positions of fields at multiples of 2.
  void Change(std::vector<std::uint8_t>& bytes) {
    const auto size = static_cast<std::uint32_t>(bytes.size());
    // An earlier change may have cut the buffer short, even to nothing. Below 4 bytes, size / 4
    // would be 0 and Below() would divide by it.
    if (size < 8) return;
    const std::uint32_t word = Below(size / 4) * 4;
    // These are values at which bounds checks tend to fail. An offset counts from its own
    // position, so size - word points exactly to the end of the buffer, and 0U - Below(size) wraps
    // around to point backwards.
    const std::uint32_t telling[] = {0,        1,   4,        Below(size), size - word,
                                     size / 4, ~0U, 1U << 31, Below(~0U),  0U - Below(size)};
    const std::uint32_t value = telling[Below(std::size(telling))];
    // Of eight equally likely numbers, two lead to a 16-bit change and three to a 32-bit one.
    switch (Below(8)) {
      case 0:
        bytes[Below(size)] ^= 1U << Below(8);
        break;
      case 1:
        bytes.erase(bytes.begin() + Below(size), bytes.end());
        break;
      case 2:
        // Both positions can be the same word, which memcpy() doesn't allow.
        std::memmove(&bytes[word], &bytes[Below(size / 4) * 4], 4);
        break;
      case 3:
      case 4:
        std::memcpy(&bytes[word + Below(2) * 2], &value, 2);
        break;
      default:
        std::memcpy(&bytes[word], &value, 4);
    }
  }

  std::mt19937 _random{1};
};

// Reads everything that a table holds.
class Reader {
 public:
  // VisitFields() calls this for a field, and Read() calls VisitFields() again for nested rows, so
  // the whole tree is walked.
  template <class Value>
  void operator()(std::string_view, const Value& value) {
    Read(value);
  }

  std::size_t Values() const { return _values; }

 private:
  template <class Value>
  void Read(const Value& value) {
    if constexpr (std::is_base_of_v<Row, Value>) {
      value.VisitFields(*this);
    } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value>) {
      // The comparison forces the value to be read. A sum of what was found also shows that a
      // table wasn't empty.
      _values += static_cast<std::size_t>(value != Value{});
    } else {
      _values += value.size();
    }
  }
  template <class Value>
  void Read(const std::optional<Value>& value) {
    if (value) Read(*value);
  }
  template <class Value>
  void Read(const Vector<Value>& values) {
    for (const auto& value : values)
      Read(value);
    // Reads one element past the last, too. An index out of range must give a value that can be
    // read, even if the vector is empty.
    Read(values[values.size()]);
  }

  std::size_t _values = 0;
};

struct Outcome {
  int Bound = 0;
  int Refused = 0;
};

template <class Table>
void BindAndRead(const std::vector<std::uint8_t>& bytes, Outcome& outcome) {
  // Only DataParsingException counts as a refusal. Any other exception isn't caught here.
  try {
    const auto table = Bind<Table>(bytes);
    ++outcome.Bound;
    Reader reader;
    table.VisitFields(reader);
  } catch (const DataParsingException&) {
    ++outcome.Refused;
  }
}

template <class Table>
void TryBrokenBuffersOf() {
  const auto whole = FullBytes<Table>();
  // Reads the undamaged buffer first, since damaging a sample without values would prove little.
  Reader reader;
  Bind<Table>(whole).VisitFields(reader);
  EXPECT_GT(reader.Values(), 0u) << Table::TypeName;

  Breaker breaker;
  Outcome outcome;
  for (int i = BuffersOfEachType(); i > 0; --i)
    BindAndRead<Table>(breaker.Broken(whole), outcome);
  // Both outcomes must occur, or the changes would be too weak or too strong to test anything.
  EXPECT_GT(outcome.Bound, 0) << Table::TypeName;
  EXPECT_GT(outcome.Refused, 0) << Table::TypeName;
}

// The type_identity passes the list of types without creating a tuple of tables.
template <class... Types>
void TryAll(std::type_identity<std::tuple<Types...>>) {
  (TryBrokenBuffersOf<Types>(), ...);
}

TEST(BrokenBuffers, AreRefusedOrReadToTheEnd) {
  TryAll(std::type_identity<RootTables>());
  TryAll(std::type_identity<RecordTables>());
  TryBrokenBuffersOf<StaticGenerics>();
}

}  // namespace
}  // namespace Brannick::Tables

#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <iterator>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "data/tables/place.h"

namespace Brannick::Tables {

static_assert(std::endian::native == std::endian::little, "Tables are read in place.");

// Reads a number that may be misaligned. For a bool, any byte except 0 means true.
template <class T>
T Load(const std::uint8_t* data) {
  if constexpr (std::is_same_v<T, bool>) {
    return *data != 0;
  } else {
    T value;
    std::memcpy(&value, data, sizeof(T));
    return value;
  }
}

// Returns the distance from `from` to a text, vector or row. The field or element at `distance`
// only contains an offset to it. Numbers are stored in the field itself.
inline std::uint32_t Target(const Place& from, std::uint32_t distance) {
  return distance + Load<std::uint32_t>(from.Data() + distance);
}

std::string TextAt(const std::uint8_t* data);

// The elements of a table's field: numbers, enumerators, texts or rows. The vector shares the
// table's buffer.
template <class T>
class Vector {
 public:
  class Iterator;
  using value_type = T;

  // An absent vector has no elements.
  Vector() = default;
  explicit Vector(const Place& place)
      : _elements(place.After(sizeof(std::uint32_t))), _size(Load<std::uint32_t>(place.Data())) {}

  std::size_t size() const { return _size; }
  bool empty() const { return _size == 0; }
  // Temporary vectors can't be iterated. Each call of a field's function returns a new vector, and
  // a loop with iterators of two vectors would never end.
  Iterator begin() const& { return {this, 0}; }
  Iterator end() const& { return {this, _size}; }
  Iterator begin() const&& = delete;
  Iterator end() const&& = delete;

  // Beyond the end, returns 0 for numbers and enumerators, and nullopt for texts and rows.
  auto operator[](std::size_t index) const {
    if constexpr (kIsNumber) {
      return index < _size ? Element(index) : T{};
    } else {
      return index < _size ? std::optional<T>(Element(index)) : std::nullopt;
    }
  }

 private:
  static constexpr bool kIsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

  T Element(std::size_t index) const {
    if constexpr (kIsNumber) {
      return Load<T>(_elements.Data() + index * sizeof(T));
    } else {
      const auto distance = static_cast<std::uint32_t>(index * sizeof(std::uint32_t));
      const std::uint32_t target = Target(_elements, distance);
      if constexpr (std::is_same_v<T, std::string>) {
        return TextAt(_elements.Data() + target);
      } else {
        return T(_elements.After(target));
      }
    }
  }

  Place _elements;
  std::uint32_t _size = 0;
};

template <class T>
class Vector<T>::Iterator {
 public:
  using value_type = T;
  using difference_type = std::ptrdiff_t;
  using reference = T;
  using pointer = void;
  using iterator_category = std::input_iterator_tag;
  using iterator_concept = std::forward_iterator_tag;

  Iterator() = default;
  Iterator(const Vector* vector, std::size_t index) : _vector(vector), _index(index) {}

  T operator*() const { return _vector->Element(_index); }
  Iterator& operator++() {
    ++_index;
    return *this;
  }
  Iterator operator++(int) { return {_vector, _index++}; }
  bool operator==(const Iterator&) const = default;

 private:
  const Vector* _vector = nullptr;
  std::size_t _index = 0;
};

// The base class of the generated classes through which tables are read. Each derived class has a
// function for each field of its table. Buffers are checked when they are bound, so a field is
// either absent or lies within the buffer. A default-constructed row has no fields.
class Row {
 public:
  Row() = default;
  explicit Row(Place table) : _table(std::move(table)) {}

  // The bytes of the whole file or answer that holds the table.
  std::span<const std::uint8_t> ByteBuffer() const { return _table.Buffer(); }
  // Whether both are the same table, not just equal ones.
  bool IsSameAs(const Row& other) const { return _table.Data() == other._table.Data(); }

 protected:
  template <class T>
  T ReadNumber(std::uint16_t slot, T absent = T{}) const {
    const std::uint16_t field = Field(slot);
    return field == 0 ? absent : Load<T>(_table.Data() + field);
  }

  // Returns nullopt if the text is absent, but not if it is empty.
  std::optional<std::string> ReadText(std::uint16_t slot) const;

  template <class T>
  std::optional<T> ReadRow(std::uint16_t slot) const {
    const std::uint16_t field = Field(slot);
    if (field == 0) return std::nullopt;
    return T(_table.After(Target(_table, field)));
  }

  template <class T>
  Vector<T> ReadVector(std::uint16_t slot) const {
    const std::uint16_t field = Field(slot);
    if (field == 0) return {};
    return Vector<T>(_table.After(Target(_table, field)));
  }

 private:
  // The distance from the table to a field; 0 for one that is absent or newer than the table.
  std::uint16_t Field(std::uint16_t slot) const {
    const std::uint8_t* table = _table.Data();
    const std::uint8_t* fields = table - Load<std::int32_t>(table);
    return slot < Load<std::uint16_t>(fields) ? Load<std::uint16_t>(fields + slot) : 0;
  }

  Place _table;
};

}  // namespace Brannick::Tables

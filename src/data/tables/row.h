#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "data/tables/buffer.h"

namespace Brannick::Tables {

static_assert(std::endian::native == std::endian::little, "Tables are read in place.");

// Numbers may lie misaligned, and a bool may be stored as any number.
template <class T>
T Load(const std::uint8_t* place) {
  if constexpr (std::is_same_v<T, bool>) {
    return *place != 0;
  } else {
    T value;
    std::memcpy(&value, place, sizeof(T));
    return value;
  }
}

// The elements of a table's field: numbers, choices, texts or rows. It shares the table's buffer.
template <class T>
class Vector {
 public:
  class Iterator;
  using value_type = T;

  // An absent vector has no elements.
  Vector() = default;
  Vector(Buffer buffer, std::uint32_t position)
      : _buffer(std::move(buffer)),
        _size(Load<std::uint32_t>(_buffer.At(position))),
        _elements(position + sizeof(std::uint32_t)) {}

  std::size_t size() const { return _size; }
  bool empty() const { return _size == 0; }
  Iterator begin() const { return {this, 0}; }
  Iterator end() const { return {this, _size}; }

  // Beyond the end a number or a choice is 0, and a text or a row is none.
  auto operator[](std::size_t index) const {
    if constexpr (IsNumber) {
      return index < _size ? Element(index) : T{};
    } else {
      return index < _size ? std::optional<T>(Element(index)) : std::nullopt;
    }
  }

 private:
  static constexpr bool IsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

  T Element(std::size_t index) const;

  Buffer _buffer;
  std::uint32_t _size = 0;
  std::uint32_t _elements = 0;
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

// One table: its position and a share in its buffer. The views of the tables derive from it and
// have one reader a field. Only buffers that were verified when they were bound are read, so a
// field is either absent or lies within the buffer. A row made without a buffer is empty.
class Row {
 public:
  Row() = default;
  Row(Buffer buffer, std::uint32_t position) : _buffer(std::move(buffer)), _position(position) {}

  const Buffer& ByteBuffer() const { return _buffer; }
  std::uint32_t Position() const { return _position; }

 protected:
  template <class T>
  T ReadNumber(std::uint16_t slot, T absent = T{}) const {
    const std::uint16_t offset = FieldOffset(slot);
    return offset == 0 ? absent : Load<T>(_buffer.At(_position) + offset);
  }

  // An absent text isn't the same as an empty one.
  std::optional<std::string> ReadText(std::uint16_t slot) const;

  template <class T>
  std::optional<T> ReadRow(std::uint16_t slot) const {
    const std::uint32_t target = Target(slot);
    return target == 0 ? std::nullopt : std::optional<T>(std::in_place, _buffer, target);
  }

  template <class T>
  Vector<T> ReadVector(std::uint16_t slot) const {
    const std::uint32_t target = Target(slot);
    return target == 0 ? Vector<T>() : Vector<T>(_buffer, target);
  }

 private:
  // From the table to the field; 0 for a field that is absent or newer than the table.
  std::uint16_t FieldOffset(std::uint16_t slot) const {
    const std::uint8_t* table = _buffer.At(_position);
    const std::uint8_t* slots = table - Load<std::int32_t>(table);
    return slot < Load<std::uint16_t>(slots) ? Load<std::uint16_t>(slots + slot) : 0;
  }

  // The position of what a field refers to; 0 when the field is absent.
  std::uint32_t Target(std::uint16_t slot) const {
    const std::uint16_t offset = FieldOffset(slot);
    if (offset == 0) return 0;
    const std::uint32_t field = _position + offset;
    return field + Load<std::uint32_t>(_buffer.At(field));
  }

  Buffer _buffer;
  std::uint32_t _position = 0;
};

std::string TextAt(const Buffer& buffer, std::uint32_t position);

template <class T>
T Vector<T>::Element(std::size_t index) const {
  if constexpr (IsNumber) {
    return Load<T>(_buffer.At(_elements) + index * sizeof(T));
  } else {
    const auto place = static_cast<std::uint32_t>(_elements + index * sizeof(std::uint32_t));
    const std::uint32_t target = place + Load<std::uint32_t>(_buffer.At(place));
    if constexpr (std::is_same_v<T, std::string>) {
      return TextAt(_buffer, target);
    } else {
      return T(_buffer, target);
    }
  }
}

}  // namespace Brannick::Tables

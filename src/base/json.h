#pragma once

#include <string>
#include <string_view>

#include "base/json_value.h"
#include "base/json_writer.h"

// Converts values and records to JSON and back. json_types.h describes how each type is
// represented.
namespace Base {

template <typename T>
std::string ToJson(const T& value, const JsonFormat& format = {}) {
  JsonWriter writer(format);
  writer.Write(value);
  return writer.Take();
}

// Throws a JsonError if the text isn't valid JSON or doesn't fit the type.
template <typename T>
T FromJson(std::string_view text) {
  return JsonDocument(text).Root().As<T>();
}

}  // namespace Base

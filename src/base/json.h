#pragma once

#include <string>
#include <string_view>

#include "base/json_value.h"
#include "base/json_writer.h"

// Values and records as JSON; json_types.h says how each type looks.
namespace Base {

template <typename T>
std::string ToJson(const T& value, const JsonFormat& format = {}) {
  JsonWriter writer(format);
  writer.Write(value);
  return writer.Take();
}

// Throws a JsonError when the text is no JSON or doesn't fit the type.
template <typename T>
T FromJson(std::string_view text) {
  return JsonDocument(text).Root().As<T>();
}

}  // namespace Base

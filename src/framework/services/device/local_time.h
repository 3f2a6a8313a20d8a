#pragma once

#include <chrono>
#include <compare>
#include <string>

#include "platform/device/clock.h"

namespace Base {
class JsonValue;
class JsonWriter;
}  // namespace Base

namespace Ostrel::Vantic {

// A point in time, with the offset of the local time. Stored as "2026-01-31T18:05:09.25+01:00".
struct LocalTime {
  Platform::Clock::Moment Moment;
  std::chrono::seconds Offset{0};  // ahead of UTC

  static LocalTime In(std::chrono::seconds time, const Platform::Clock& clock);

  std::string ToText() const;

  friend auto operator<=>(const LocalTime& a, const LocalTime& b) { return a.Moment <=> b.Moment; }
  friend bool operator==(const LocalTime& a, const LocalTime& b) { return a.Moment == b.Moment; }
};

void WriteJson(Base::JsonWriter& writer, const LocalTime& time);
void ReadJson(const Base::JsonValue& value, LocalTime& time);

}  // namespace Ostrel::Vantic

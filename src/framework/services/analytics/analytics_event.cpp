/*
 * Turns events into one-line texts and fills their values and parameters. Parts joins labelled
 * pieces, and both ToString methods chain its calls on a temporary object. Values pass through
 * ToText, which flattens a nested collection with a second Parts. For example, the name "start"
 * with a parameter "level" of 3 gives "Name: start, level: 3".
 */
#include "framework/services/analytics/analytics_event.h"

#include <stdexcept>

#include "base/text.h"

namespace Ostrel::Analytics {
namespace {

// Builds texts such as "Name: a, Value: b".
class Parts {
 public:
  Parts& Add(std::string_view label, std::string_view value) {
    _text.append(_text.empty() ? "" : ", ").append(label).append(": ").append(value);
    return *this;
  }
  Parts& AddUnlessEmpty(std::string_view label, std::string_view value) {
    return value.empty() ? *this : Add(label, value);
  }
  Parts& Add(const AnalyticsParameters& parameters) {
    for (const auto& [key, value] : parameters)
      Add(key, ToText(value));
    return *this;
  }
  static std::string ToText(const AnalyticsValue& value) {
    if (const auto* const number = std::get_if<int64_t>(&value)) return std::to_string(*number);
    if (const auto* const text = std::get_if<std::string>(&value)) return *text;
    // An unset value matches none of the types and ends as the empty text, which AddUnlessEmpty
    // then drops together with its label.
    Parts parts;
    if (const auto* const texts = std::get_if<AnalyticsTexts>(&value)) {
      for (const auto& [key, text] : *texts)
        parts.Add(key, text);
    }
    return parts.Text();
  }
  const std::string& Text() const { return _text; }

 private:
  std::string _text;
};

}  // namespace

AnalyticsEvent& AnalyticsEvent::SetValue(AnalyticsValue value) {
  Value = std::move(value);
  return *this;
}

AnalyticsEvent& AnalyticsEvent::AddParameter(std::string_view key, AnalyticsValue value) {
  if (!Parameters.Add(key, std::move(value))) {
    throw std::invalid_argument("The event already has the parameter: " + std::string(key));
  }
  return *this;
}

std::string AnalyticsEvent::ToString() const {
  // Text returns a reference into the temporary Parts, which is copied into the result before the
  // temporary is destroyed.
  return Parts()
      .Add("Name", Name)
      .AddUnlessEmpty("Value", Parts::ToText(Value))
      .AddUnlessEmpty("Segments", Base::Join(Segments, ":"))
      .Add(Parameters)
      .Text();
}

std::string AnalyticsPurchaseEvent::ToString() const {
  return Parts()
      .Add("Amount", Amount.ToText())
      .Add("Currency", Currency)
      .Add("ItemId", ItemId)
      .AddUnlessEmpty("ItemType", ItemType)
      .AddUnlessEmpty("CartType", CartType)
      .Add(Parameters)
      .Text();
}

}  // namespace Ostrel::Analytics

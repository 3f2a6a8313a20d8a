#include "framework/core/utils/string_extensions.h"

#include <vector>

#include "base/text.h"
#include "platform/device/stack_text.h"

namespace Ostrel::Core::Utils::StringExtensions {

std::string SafeFormat(std::string_view format, std::span<const Base::FormatArgument> args) {
  if (args.empty()) return std::string(format);
  const Base::FormatResult result = Base::TryFormat(format, args);
  if (result) return result.text;
  std::vector<std::string> texts;
  for (const Base::FormatArgument& arg : args)
    texts.push_back(arg.Text().value_or(""));
  return Base::Format("{0} => {1}\n\nstacktrace:{2}\n\n msg:{3} args:{4}", "FormatException",
                      result.error, Platform::StackText(1), format, Base::Join(texts, ","));
}

std::string ToUnderscore(std::string_view camelCase) {
  std::string words;
  for (const char character : camelCase) {
    if (character >= 'A' && character <= 'Z' && !words.empty()) words += '_';
    words += character;
  }
  return Base::ToLower(words);
}

}  // namespace Ostrel::Core::Utils::StringExtensions

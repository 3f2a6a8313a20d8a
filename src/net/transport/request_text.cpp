/*
 * Turns names and values into text for the log. Shown replaces the values of the names in
 * kSecretNames by a placeholder.
 */
#include "net/transport/request_text.h"

#include <algorithm>
#include <array>

#include "base/text.h"

namespace Brannick::Net {
namespace {

constexpr std::string_view kTokenHeader = "qz-token";
constexpr auto kSecretNames = std::to_array<std::string_view>(
    {"token", "android_id", "ios_id", "transaction_data", "email", "logs"});

// The comparison heeds case, so list a name exactly as the requests spell it.
bool IsSecret(std::string_view name) {
  return std::ranges::find(kSecretNames, name) != kSecretNames.end();
}

// The result may refer to `value`, so it must not outlive it.
std::string_view Shown(const std::string& name, const std::string& value) {
  return IsSecret(name) ? "<neglected>" : std::string_view(value);
}

}  // namespace

std::string GetParametersString(const NameValueCollection& collection) {
  if (collection.IsEmpty()) return "None";
  std::string text = " { ";
  for (const auto& [name, value] : collection.Entries()) {
    // This header is dropped together with its name. A collection with nothing else gives empty
    // braces, not "None".
    if (Base::EqualIgnoringCase(name, kTokenHeader)) continue;
    text.append(" { \"").append(name).append("\", \"").append(Shown(name, value)).append("\" }, ");
  }
  return text + " } ";
}

std::string GetContentAsText(const PostBody& body) {
  if (body.Form.empty()) return body.Text.empty() ? "<unknown content type>\n" : body.Text + "\n";
  std::string text;
  for (const PostBody::Part& part : body.Form) {
    // A form that consists of files alone thus gives an empty string.
    if (!part.FileName.empty()) continue;
    text.append(part.Name).append(" : ").append(Shown(part.Name, part.Value)).append("\n");
  }
  return text;
}

}  // namespace Brannick::Net

#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/number_text.h"
#include "base/text.h"

namespace Brannick::Server {

struct Request {
  // The part after the host, and the form's values. It is the same if a request is sent again.
  std::string Address;
  std::string Path;                               // without slashes at its ends
  std::map<std::string, std::string> Parameters;  // from the address or the form
  std::string Body;                            // text of the request, whether it is a form or not
  std::map<std::string, std::string> Headers;  // only those that the server uses

  // The player's token. It is empty until the player is created.
  std::string Token() const { return Find(Headers, "qz-token"); }
  std::string Version() const { return Find(Headers, "version"); }
  std::string DeviceId() const { return Find(Headers, "device_id"); }

  std::string Text(const std::string& name) const { return Find(Parameters, name); }
  // Returns the code of the language that the player has chosen, or else of the device's language.
  // The support page opens in a browser, so its address contains the language.
  std::string Language() const {
    for (const std::string& code :
         {Find(Headers, "game_language"), Text("game_language"), Find(Headers, "language")}) {
      if (!code.empty()) return code;
    }
    return "";
  }
  // Returns 0 if the parameter is missing or isn't a number.
  template <Base::WholeNumber Number>
  Number Get(const std::string& name) const {
    return Base::ParseWhole<Number>(Text(name)).value_or(0);
  }
  // Reads a list of numbers that are separated by commas.
  template <Base::WholeNumber Number>
  std::vector<Number> GetList(const std::string& name) const {
    std::vector<Number> numbers;
    const std::string text = Text(name);
    if (text.empty()) return numbers;
    for (const std::string_view part : Base::Split(text, ","))
      numbers.push_back(Base::ParseWhole<Number>(part).value_or(0));
    return numbers;
  }

 private:
  static std::string Find(const std::map<std::string, std::string>& values,
                          const std::string& name) {
    const auto found = values.find(name);
    return found == values.end() ? "" : found->second;
  }
};

}  // namespace Brannick::Server

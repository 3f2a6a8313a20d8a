#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/number_text.h"
#include "base/text.h"

namespace Brannick::Server {

struct Request {
  std::string Address;  // behind the host, and the form; the same when a request is sent again
  std::string Path;     // without slashes at its ends
  std::map<std::string, std::string> Parameters;  // of the address or the form
  std::string Body;                               // also when it is no form
  std::map<std::string, std::string> Headers;     // those that the game knows

  // The player's; empty before there is one.
  std::string Token() const { return Find(Headers, "qz-token"); }
  std::string Version() const { return Find(Headers, "version"); }
  std::string DeviceId() const { return Find(Headers, "device_id"); }

  std::string Text(const std::string& name) const { return Find(Parameters, name); }
  // The code of the one that the player has chosen, or else that of the device. The support page,
  // which a browser opens, has it in its address.
  std::string Language() const {
    for (const std::string& code :
         {Find(Headers, "game_language"), Text("game_language"), Find(Headers, "language")}) {
      if (!code.empty()) return code;
    }
    return "";
  }
  // 0 for what is missing or no number.
  template <Base::WholeNumber Number>
  Number Get(const std::string& name) const {
    return Base::ParseWhole<Number>(Text(name)).value_or(0);
  }
  // A list with commas.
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

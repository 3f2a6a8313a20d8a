#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/contract/tutorials.h"
#include "base/enum_names.h"
#include "net/contract/network_request.h"

namespace Brannick::Net {

// What every request says about the player and the device.
struct GenericData {
  std::string Token;  // empty before the player has logged in
  std::string DeviceId;
  std::string Platform;  // "android"
  std::string TimeZoneId;
  std::string TimeZoneName;
  std::string LanguageCode;      // of the device
  std::string GameLanguageCode;  // chosen by the player
  std::string CountryCode;
  NameValueCollection DeepLinks;    // the links that the player followed to the game
  std::vector<std::string> Drafts;  // names of static data versions that only developers can get
};

// Provides the data about the player that every request is built with.
class ILogin {
 public:
  virtual ~ILogin() = default;
  virtual GenericData GetGenericData() const = 0;
};

// A value in the server's notation: numbers in decimal, booleans as 1 and 0, enumerators by name,
// lists with commas. Parameters whose value is an empty optional aren't sent.
class ParameterValue {
 public:
  ParameterValue(std::string text) : _text(std::move(text)) {}
  ParameterValue(std::string_view text) : _text(text) {}
  ParameterValue(const char* text) : _text(text) {}
  template <std::same_as<bool> Flag>
  ParameterValue(Flag flag) : _text(flag ? "1" : "0") {}
  template <std::integral Number>
  requires(!std::same_as<Number, bool>) ParameterValue(Number number)
      : _text(std::to_string(number)) {}
  template <Base::NamedEnum Enum>
  ParameterValue(Enum value) : _text(Base::EnumText(value)) {}
  template <class T>
  ParameterValue(const std::optional<T>& value)
      : _text(value ? ParameterValue(*value)._text : std::nullopt) {}
  template <class T>
  ParameterValue(const std::vector<T>& values) : _text("") {
    for (const T& value : values)
      _text->append(_text->empty() ? "" : ",").append(*ParameterValue(value)._text);
  }

  const std::optional<std::string>& Text() const { return _text; }

 private:
  std::optional<std::string> _text;
};

struct Parameter {
  std::string Name;
  ParameterValue Value;
};
using ParameterList = std::vector<Parameter>;

// "slot1", "slot2" and so on.
ParameterList SlotParameters(const std::vector<uint64_t>& ids);

enum class Blocking : bool { No, Yes };
constexpr Blocking BlockingIf(bool isBlocking) {
  return isBlocking ? Blocking::Yes : Blocking::No;
}

// The base class of the game's requests. They all have the same headers, and each adds its own
// parameters.
class NetworkRequest : public INetworkRequest {
 public:
  std::string Endpoint() const override { return _endpoint; }
  const NameValueCollection& Parameters() const override { return _parameters; }
  const NameValueCollection& Headers() const override { return _headers; }
  bool IsBlocking() const override { return _blocking == Blocking::Yes; }

 protected:
  NetworkRequest(const ILogin& login, std::string endpoint, Blocking blocking);

  void Add(const ParameterList& parameters);
  void AddTutorialData(std::string_view endpoint);

  NameValueCollection _parameters;

 private:
  void AddGenericData(const GenericData& data);

  const std::string _endpoint;
  const Blocking _blocking;
  NameValueCollection _headers;
};

// The base class of nearly all requests. They are numbered in the order in which they are built,
// starting from 1 at each login.
class ApiGetRequest : public NetworkRequest {
 protected:
  ApiGetRequest(const ILogin& login, std::string endpoint, const ParameterList& parameters = {},
                Blocking blocking = Blocking::No);

  static void ResetRequestId();
};

// A request whose answer should contain a certain table. If the answer contains an alert instead of
// this table, the server has refused the request.
template <class Table>
class ApiGetRequestFor : public ApiGetRequest {
 public:
  std::string_view AnswerTable() const override { return Table::TypeName; }

 protected:
  using ApiGetRequest::ApiGetRequest;
};

// Sends a form. The request's Parameters() appear in the log, but aren't sent.
class ApiPostRequest : public NetworkRequest {
 public:
  const PostBody* PostData() const override { return &_postContent; }

 protected:
  ApiPostRequest(const ILogin& login, std::string endpoint, const ParameterList& form);

 private:
  PostBody _postContent;
};

}  // namespace Brannick::Net

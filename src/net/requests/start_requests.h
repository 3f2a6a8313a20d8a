#pragma once

#include <cctype>

#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "net/requests/api_request.h"

// Requests for the start-up, the login, static data and plain refreshes.
namespace Brannick::Net {

struct GetUrlsRequest : ApiGetRequest {
  explicit GetUrlsRequest(const ILogin& login) : ApiGetRequest(login, "unlogged/geturls") {}
};

struct CreatePlayerRequest : ApiGetRequestFor<Tables::PlayerLogin> {
  CreatePlayerRequest(const ILogin& login, std::string_view nickname, bool hasTutorial)
      : ApiGetRequestFor(login, "unlogged/createplayer/",
                         {{"name", nickname}, {"tutorial", hasTutorial}}) {}
};

// Announces the client to the server, and restarts the numbering of requests.
struct ClientInitRequest : ApiGetRequestFor<Tables::Player> {
  struct LaunchInfo {
    bool IsAfterCrash = false;
    std::string Notification;  // the notification that opened the game
  };
  ClientInitRequest(const ILogin& login, const LaunchInfo& launch)
      : ApiGetRequestFor((ResetRequestId(), login), "/api/player/init/") {
    if (launch.IsAfterCrash) Add({{"after_crash", true}});
    if (!launch.Notification.empty()) Add({{"notification", launch.Notification}});
  }
};

// Sends the id of an account on a platform, with a tag for the platform: "android_id" or "ios_id".
struct GetTokenForPlatformIdRequest : ApiGetRequestFor<Tables::PlayerPreview> {
  GetTokenForPlatformIdRequest(const ILogin& login, const std::string& tag, std::string_view id)
      : ApiGetRequestFor(login, "unlogged/gettokenforplatformid/", {{tag, id}}) {}
};

struct PlayerSetPlatformIdRequest : ApiGetRequestFor<Tables::Player> {
  PlayerSetPlatformIdRequest(const ILogin& login, const std::string& tag, std::string_view id)
      : ApiGetRequestFor(login, "api/player/setplatformid/", {{tag, id}}) {}
};

struct GetStaticDataCrcRequest : ApiGetRequest {
  explicit GetStaticDataCrcRequest(const ILogin& login)
      : ApiGetRequest(login, "/unlogged/getstaticdatacrcs/") {}
};

// Downloads a table of static data from a separate address. The table's name and hash are parts of
// this address.
class GetStaticDataRequest : public ApiGetRequest {
 public:
  GetStaticDataRequest(const ILogin& login, std::string name, std::string hash)
      : ApiGetRequest(login, ""), _name(std::move(name)), _hash(std::move(hash)) {}

  const std::string& StaticDataName() const { return _name; }
  const std::string& Hash() const { return _hash; }

  std::string Endpoint() const override { return _name; }
  Replacements UrlPartReplacements() const override { return {{":name", _name}, {":crc", _hash}}; }

 private:
  const std::string _name;
  const std::string _hash;
};

struct GetFilesRequest : ApiGetRequest {
  GetFilesRequest(const ILogin& login, const std::string& version, int32_t quality)
      : ApiGetRequest(login, "/unlogged/files/" + version + "/" +
                                 Capitalized(login.GetGenericData().Platform) + "/" +
                                 std::to_string(quality) + "/") {}

 private:
  static std::string Capitalized(std::string name) {
    if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] += 'A' - 'a';
    return name;
  }
};

struct GetDraftsRequest : ApiGetRequest {
  explicit GetDraftsRequest(const ILogin& login) : ApiGetRequest(login, "/unlogged/getdrafts") {}
};

// Has no parameters of its own. It is sent for its answer, or for the data that every request
// carries.
struct EmptyRequest : ApiGetRequest {
  EmptyRequest(const ILogin& login, bool isBlocking)
      : ApiGetRequest(login, "api/player/void/", {}, BlockingIf(isBlocking)) {}
};

struct DailyRefreshRequest : ApiGetRequest {
  explicit DailyRefreshRequest(const ILogin& login)
      : ApiGetRequest(login, "/api/player/dailyrefresh/") {}
};

struct GetEnergy : ApiGetRequest {
  explicit GetEnergy(const ILogin& login) : ApiGetRequest(login, "/api/player/getenergy/") {}
};

}  // namespace Brannick::Net

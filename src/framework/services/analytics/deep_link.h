#pragma once

#include <memory>
#include <string>
#include <vector>

#include "net/contract/name_value_collection.h"

namespace Ostrel::Analytics {

class IDeepLinkProvider {
 public:
  virtual ~IDeepLinkProvider() = default;
  virtual const std::string& DeepLinkData() = 0;
  virtual const std::string& NetworkTag() const = 0;
};

// A link that brought the player into the game. Empty until the link's service has found it.
class DeepLink final : public IDeepLinkProvider {
 public:
  explicit DeepLink(std::string networkTag) : _networkTag(std::move(networkTag)) {}

  // After this call, HasChanged returns false until new data is set.
  const std::string& DeepLinkData() override {
    _hasChanged = false;
    return _data;
  }
  void SetDeepLinkData(std::string data) {
    _data = std::move(data);
    _hasChanged = true;
  }
  const std::string& NetworkTag() const override { return _networkTag; }
  bool HasChanged() const { return _hasChanged; }

 private:
  const std::string _networkTag;
  std::string _data;
  bool _hasChanged = false;
};

// Provides the data of deep links as headers for all requests of the game.
class DeepLinkProvider {
 public:
  using NameValueCollection = Brannick::Net::NameValueCollection;

  explicit DeepLinkProvider(std::vector<std::shared_ptr<DeepLink>> links)
      : _links(std::move(links)) {}

  // Returns the data of each link under its tag. Omits links without data or tag.
  const NameValueCollection& GetData();
  bool HasDataChanged() const;

 private:
  const std::vector<std::shared_ptr<DeepLink>> _links;
  NameValueCollection _cachedData;
};

}  // namespace Ostrel::Analytics

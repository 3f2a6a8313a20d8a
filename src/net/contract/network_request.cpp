#include "net/contract/network_request.h"

#include <algorithm>

namespace Brannick::Net {

bool INetworkRequest::IsSameAs(const INetworkRequest& other) const {
  if (Endpoint() != other.Endpoint()) return false;
  const PostBody* const body = PostData();
  const PostBody* const otherBody = other.PostData();
  if (!body != !otherBody || (body && *body != *otherBody)) return false;
  const auto isSame = [](const NameValueCollection::Entry& a, const NameValueCollection::Entry& b) {
    return a == b || (a.Name == kRequestNumber && b.Name == kRequestNumber);
  };
  return std::ranges::equal(Parameters().Entries(), other.Parameters().Entries(), isSame);
}

}  // namespace Brannick::Net

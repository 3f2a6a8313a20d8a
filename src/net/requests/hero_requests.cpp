#include "net/requests/hero_requests.h"

namespace Brannick::Net {

std::optional<std::vector<RequestPointer>> HeroesGroupAscendRequest::GenerateAutoAscendRequests(
    const ILogin& login, const Lists& heroes, std::string_view ascendId) {
  const size_t count = heroes.HeroIds.size();
  if (heroes.ComponentHero1Ids.size() != count || heroes.ComponentHero2Ids.size() != count) {
    return std::nullopt;
  }
  std::vector<RequestPointer> requests;
  Lists batch;
  size_t length = 0;
  const auto append = [&](std::vector<uint64_t>& ids, uint64_t id) {
    length += std::to_string(id).size() + (ids.empty() ? 0 : 1);
    ids.push_back(id);
  };
  for (size_t i = 0; i < count; ++i) {
    append(batch.HeroIds, heroes.HeroIds[i]);
    append(batch.ComponentHero1Ids, heroes.ComponentHero1Ids[i]);
    append(batch.ComponentHero2Ids, heroes.ComponentHero2Ids[i]);
    if (length < IDS_LENGHT_LIMIT && i + 1 < count) continue;
    requests.push_back(std::make_shared<HeroesGroupAscendRequest>(login, batch, ascendId, true));
    batch = {};
    length = 0;
  }
  return requests;
}

}  // namespace Brannick::Net

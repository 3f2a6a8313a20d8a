/*
 * Stores the server's latest answer for each prize wheel and hands it out by the wheel's id.
 */
#include "model/events/spins.h"

#include "data/root/follow_tables.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<SpinsCache> registeredSpins;
const Data::RegisteredObject<SpinsResultCache> registeredResults;

}  // namespace

SpinsResultCache::SpinsResultCache(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  Data::FollowTables<Tables::SpinResult>(dataRoot, *this, &SpinsResultCache::OnDataUpdated);
}

void SpinsResultCache::OnDataUpdated() {
  const Tables::SpinResult& received = _dataRoot.SpinResult();
  // A known result is changed in place, so its LastSeenJackpotWon survives a new answer.
  std::shared_ptr<SpinResultData>& result = _results[received.Id()];
  if (!result) result = std::make_shared<SpinResultData>();
  result->Update(received);
}

std::shared_ptr<SpinResultData> SpinsResultCache::GetSpinResult(uint32_t id) const {
  const auto* const found = _results.Find(id);
  // The empty result isn't stored, so later answers don't reach whoever holds it.
  return found ? *found : std::make_shared<SpinResultData>();
}

}  // namespace Brannick::Model

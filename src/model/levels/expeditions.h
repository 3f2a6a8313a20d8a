#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/root/data_cache.h"
#include "data/tables/player/rankings.h"
#include "model/levels/levels.h"

namespace Brannick::Model {

// One kind of expedition on the portal screen.
struct ExpeditionCardSlot {
  std::shared_ptr<Model::Levels> Levels;
  Tables::LevelType Type = Tables::LevelType::None;
  uint64_t Id = 0;
  std::string Title;
  uint32_t TitleTranslated = 0;  // the id of a text
  uint64_t IconId = 0;
  uint64_t BackgroundId = 0;
  bool IsActive = false;
};

// Today's expeditions, and then the future ones.
class ExpeditionsCache final : public Data::DataCache {
 public:
  explicit ExpeditionsCache(Data::DataRoot& dataRoot);

  const std::vector<ExpeditionCardSlot>& GetExpeditions();
  bool IsExpeditionActive(Tables::LevelType levelType);

 private:
  void RefreshCache() override;
  void AddExpedition(Tables::LevelType type, bool isActive);

  std::vector<ExpeditionCardSlot> _expeditions;
};

}  // namespace Brannick::Model

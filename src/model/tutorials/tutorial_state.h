#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "data/root/data_cache.h"
#include "data/tables/player/progress.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class TutorialState final : public RowWrapper<TutorialState, Tables::PlayerTutorialRef> {};

// The player's progress in the tutorials of each type.
class TutorialsStateCache final
    : public Data::DictionaryDataCache<Tables::PlayerTutorialRef, TutorialState> {
 public:
  explicit TutorialsStateCache(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  bool IsTutorialCompleted(std::string_view tutorialType);
  // 1 if the player has never started the tutorial.
  uint16_t GetSavedStep(std::string_view tutorialType);
  std::optional<std::string> GetSavedClientVersion(std::string_view tutorialType);

 private:
  void RefreshCache() override;
  // The last record of this type, or null.
  const Tables::PlayerTutorialRef* FindRecord(std::string_view tutorialType);

  Base::OrderedMap<std::string, std::shared_ptr<TutorialState>> _cache;  // by type
};

}  // namespace Brannick::Model

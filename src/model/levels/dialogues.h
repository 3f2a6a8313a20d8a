/*
 * Declares a cache of dialogues that can be searched by id and also by stage. The second index
 * shares its objects with the first.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "data/root/data_cache.h"
#include "data/tables/static/dialogues.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class Dialogue final : public RowWrapper<Dialogue, Tables::StaticDialogueEntity> {};

class DialoguesCache final : public Data::ArrayDataCache<Tables::StaticDialogues, Dialogue,
                                                         &Tables::StaticDialogueEntity::Id> {
 public:
  explicit DialoguesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // The dialogue for reaching this stage of the campaign, or null.
  std::shared_ptr<Dialogue> GetDialogueAtStage(uint16_t stage);

 private:
  // Refills both the objects and the index by stage.
  void RefreshCache() override;

  // Holds at most one dialogue per stage. Read it only after UpdateCacheIfNecessary.
  Base::OrderedMap<uint16_t, std::shared_ptr<Dialogue>> _dialoguesStages;
};

}  // namespace Brannick::Model

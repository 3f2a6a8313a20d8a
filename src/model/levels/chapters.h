#pragma once

#include "data/root/data_cache.h"
#include "data/tables/static/levels.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// The text of the story at a stage of the campaign.
class Chapter final : public RowWrapper<Chapter, Tables::StaticChapterEntity> {};

struct ChaptersCache final
    : Data::ArrayDataCache<Tables::StaticChapters, Chapter, &Tables::StaticChapterEntity::StageNo> {
  explicit ChaptersCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Model

#include "ui/cards/offers/idle_resources_converter.h"

#include <algorithm>
#include <limits>

#include "data/root/data_root.h"
#include "data/tables/formulas.h"
#include "data/tables/static/game_settings.h"
#include "model/items/item_template.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"

namespace Brannick::Ui {

Model::RewardEntrySlot IdleResourcesConverter::ConvertUsableItem(const Item& item,
                                                                 uint32_t levelNo) const {
  const Model::RewardEntrySlot asItIs{.ItemTemplateId = item.Template->Data().Id(),
                                      .Amount = item.Amount,
                                      .AmountAdditionalFormatTags = item.Label};
  const Tables::ItemType type = item.Template->Data().Type();
  const bool isElixir = type == Tables::ItemType::IdleElixir;
  if (!isElixir && type != Tables::ItemType::IdleGold) return asItIs;
  const auto level = levelNo > std::numeric_limits<uint16_t>::max()
                         ? nullptr
                         : _dataRoot.Levels().TryGetLevel(Tables::LevelType::Campaign,
                                                          static_cast<uint16_t>(levelNo));
  if (!level) return asItIs;
  const int64_t minutes = int64_t{item.Amount} * item.Template->Data().Param1();
  const int64_t value = Tables::IdleTokensValue(level->GetIdleRewardPerMin(type), minutes, 1);
  constexpr int64_t most = std::numeric_limits<uint32_t>::max();
  const auto& settings = _dataRoot.GameSettings();
  return {.ItemTemplateId = isElixir ? settings.ItemElixirId() : settings.ItemGoldId(),
          .Amount = TrimConvertedAmount(static_cast<uint32_t>(std::clamp<int64_t>(value, 0, most))),
          .AmountAdditionalFormatTags = item.Label};
}

uint32_t IdleResourcesConverter::TrimConvertedAmount(uint32_t amount) {
  const uint32_t unit = amount >= 1'000'000'000 ? 1'000'000'000
                        : amount >= 1'000'000   ? 1'000'000
                        : amount >= 10'000      ? 1'000
                                                : 1;
  return amount / unit * unit;
}

}  // namespace Brannick::Ui

#include "battle/scene/heroes/statuses.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/battle_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattleStatusIcon, RefreshStatusesBehaviour> registered;

}  // namespace

void VanticStatusData::ShowIcon(Ostrel::Vantic::OstrelImage& image) const {
  if (IconId != 0) {
    image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), IconId);
  } else {
    image.SetSprite(DefaultIcon);
  }
}

VanticStatusesManager::VanticStatusesManager(Battle::StatusesManager& statusesManager,
                                             const Setup::VanticBattleGameConfig& config)
    : _statusesManager(statusesManager), _battleStatusesCache(config.BattleStatusesCache) {
  if (const auto& defaults = config.DefaultStatusIconAndDescriptionConfig) {
    _defaultIcon = defaults->DefaultStatusIcon();
    _defaultDescription = defaults->DefaultStatusDescription();
    _undispellableStatusDescription = defaults->DefaultUndispellableStatusDescription();
  }
  const auto translated =
      SceneObject::Services().Localization()->TryTranslate("T_BATTLE_UNDISPELLABLE_STATUS");
  if (translated && !translated->empty()) _undispellableStatusDescription = *translated;
}

std::vector<VanticStatusData> VanticStatusesManager::GetStatuses() const {
  std::vector<VanticStatusData> shown;
  if (!_battleStatusesCache) return shown;
  for (const auto& status : _statusesManager.GetAllStatuses())
    shown.push_back(GetStatusData(*status));
  return shown;
}

VanticStatusData VanticStatusesManager::GetStatusData(const Battle::IStatus& status) const {
  VanticStatusData data{.DefaultIcon = _defaultIcon,
                        .DefaultDescription = status.FormatDescription(_defaultDescription)};
  const std::string more = status.CantBeDispelled() ? ' ' + _undispellableStatusDescription : "";
  // The enums of the rules engine and those of the tables have the same numeric values.
  const std::pair key(static_cast<Tables::BattleStatusChangeHeroPropertyType>(
                          status.StatusChangeHeroPropertyType()),
                      static_cast<Tables::BattleStatusType>(status.StatusType()));
  const auto row = _battleStatusesCache ? _battleStatusesCache->Find(key) : nullptr;
  if (!row) {
    GLog::Warning(Base::Format("Can't find {0} for key: ({1},{2})", "BattleStatus",
                               static_cast<int32_t>(key.first), static_cast<int32_t>(key.second)));
    data.DefaultDescription += more;
    return data;
  }
  data.IconId = row->Data().ImageFileId();
  if (data.IconId == 0) {
    GLog::Warning(Base::Format("Cant find image for id: {0}. Loading default", data.IconId));
  }
  data.Description = status.FormatDescription(row->Description());
  if (data.Description.empty() || data.Description == row->Description()) {
    const std::string kind =
        Base::Format("{0}: {1} and {2}: {3} for class {4}", "BattleStatusChangeHeroPropertyType",
                     static_cast<int32_t>(key.first), "BattleStatusType",
                     static_cast<int32_t>(key.second), status.Class().name);
    GLog::Warning(data.Description.empty() ? "Description " + kind + " is empty or null"
                                           : "Can't parse description for config " + kind);
  }
  data.Description += more;
  return data;
}

void VanticBattleStatusIcon::Init(Kind kind, const VanticStatusData& data) {
  _kind = kind;
  data.ShowIcon(*_icon);
}

void VanticBattleStatusIcon::Clear() {
  _icon->SetSprite(nullptr);
}

void VanticBattleStatusIcon::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_icon));
}

void RefreshStatusesBehaviour::SetPool(VanticBattleHero::Pool pool) {
  _icons.SetPool(std::move(pool));
  _newest.Reset();
}

void RefreshStatusesBehaviour::UnSubscribeToCommandsManager() {
  VanticHeroBehaviourBase::UnSubscribeToCommandsManager();
  ClearIcons();
}

void RefreshStatusesBehaviour::ClearIcons() {
  _icons.ReturnAll();
}

void RefreshStatusesBehaviour::Show(const Battle::CommandRefreshStatuses& command) {
  if (!_newest.Take(command)) return;
  _icons.ReturnIf([&](const VanticBattleStatusIcon& icon) {
    return std::ranges::none_of(command.Statuses, [&](const auto& status) {
      return VanticBattleStatusIcon::KindOf(*status) == icon.ShownKind();
    });
  });
  for (const auto& status : command.Statuses)
    Add(*status);
}

void RefreshStatusesBehaviour::Add(const Battle::IStatus& status) {
  const auto kind = VanticBattleStatusIcon::KindOf(status);
  const auto isOfKind = [&](const auto& icon) { return icon->ShownKind() == kind; };
  if (std::ranges::any_of(_icons.All(), isOfKind)) return;
  auto* const icon = _icons.Add(*_statusesContainer);
  if (!icon) return;
  icon->Init(kind, View().StatusesManager().GetStatusData(status));
  PlaySound(status.StatusType() == Battle::StatusType::Buff ? Sounds::Buff : Sounds::Debuff);
}

void RefreshStatusesBehaviour::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields(FIELDS(_statusesContainer));
}

}  // namespace Brannick::BattleScene

#include "battle/scene/screen/battle_replay.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/consumables/consumable_items.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/hud/marked_target.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/start/last_battle.h"
#include "framework/core/kernel/code_statics.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<BattleReplay, VanticBattleLogDebug> registered;

// Returns null if the index is out of range.
template <class List>
auto At(const List& list, int32_t index) -> std::remove_cvref_t<decltype(list[0])> {
  return index >= 0 && static_cast<size_t>(index) < list.size() ? list[static_cast<size_t>(index)]
                                                                : nullptr;
}

}  // namespace

void BattleReplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_blocker));
  fields(FIELDS(_delayBetweenMoves, _delayBeforeRevive, _delayOfTargets));
  fields.Call("PlayReplayIfCan", &BattleReplay::PlayReplayIfCan);
}

void BattleReplay::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  PlayReplayIfCan();
}

void BattleReplay::ReturnToPool() {
  StopRoutines();
  if (_blocker) _blocker->SetActive(false);
}

void BattleReplay::PlayReplayIfCan() {
  Platform::SettingsStore& settings = *Platform::Host::Current().Settings();
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools() ||
      !settings.Has(Setup::REPLAY_MOVES_KEY)) {
    return;
  }
  const std::string file = settings.GetText(Setup::REPLAY_MOVES_KEY);
  settings.Delete(Setup::REPLAY_MOVES_KEY);
  Play(Setup::LoadMoves({.MovesFile = file}, *Services().FileStorage()));
}

void BattleReplay::Play(Battle::BattleMovesDTO moves) {
  GLog::Info(Base::Format("Loaded battle with {0} moves.", moves.Moves.size()));
  if (_blocker) _blocker->SetActive(true);
  StartRoutine(PlayMoves(std::move(moves)));
}

Platform::Routine BattleReplay::PlayMoves(Battle::BattleMovesDTO moves) {
  GLog::Info("Play moves started");
  co_await Platform::WaitUntil([this] { return _controller->BattleLoaded(); });
  for (size_t i = 0; i < moves.Moves.size(); ++i) {
    co_await Platform::WaitSeconds(_delayBetweenMoves);
    GLog::Info(Base::Format("Play replay move: {0} / {1}", i + 1, moves.Moves.size()));
    Platform::Routine move =
        std::visit([this](const auto& each) { return Play(each); }, moves.Moves[i]);
    co_await move;
    Platform::Routine animations = WaitForAnimations();
    co_await animations;
  }
  GLog::Info("Played all moves");
  if (_blocker) _blocker->SetActive(false);
}

Platform::Routine BattleReplay::WaitForAnimations() {
  co_await Platform::WaitWhile([this] {
    return _controller->GridProjectiles().AreAnyFlying() ||
           _controller->VanticCommandsManager().IsPlayingCommands();
  });
}

Platform::Routine BattleReplay::Play(Battle::GridClick move) {
  _controller->OnGridSlotClick(move.Position);
  co_return;
}

Platform::Routine BattleReplay::Play(Battle::SkillUse move) {
  const Battle::IGameConfig& config = _controller->GameConfig();
  if (auto* const enemy = At(config.EnemiesWaves().CurrentWave().Heroes(), move.EnemyIndex)) {
    auto* const marked = _controller->FindPart<VanticMarkedTarget>();
    auto* const view = _controller->GetVanticBattleHero(enemy);
    if (marked && view && !marked->IsCurrentTarget(*view)) marked->SetTarget(*view);
  }
  auto* const hero = At(config.BattlePlayerHeroes().Heroes(), move.PlayerIndex);
  if (auto* const view = _controller->GetVanticBattleHero(hero)) _controller->OnUseSkill(*view);
  co_return;
}

Platform::Routine BattleReplay::Play(Battle::ConsumableUse move) {
  const Battle::IGameConfig& config = _controller->GameConfig();
  const auto* const info = At(config.BattleConsumablesInfo().Items(), move.ConsumableIndex);
  if (!info) co_return;
  const auto resolve = [&](const Battle::ConsumableUse::Target& target) -> Battle::ISkillTarget* {
    using enum Battle::ConsumableUse::TargetType;
    switch (target.Type) {
      case PlayerHero:
        return At(config.BattlePlayerHeroes().Heroes(), target.Index);
      case EnemyHero:
        return At(config.EnemiesWaves().CurrentWave().Heroes(), target.Index);
      case Slot:
        return At(_controller->VanticGrid().Grid().GetAllSlots(), target.Index);
    }
    return nullptr;
  };
  // Selects the item for a moment, so that the developer sees which one is used.
  auto* const bar = _controller->FindPart<VanticBattleConsumableItems>();
  auto* const item = bar ? bar->GetVanticBattleConsumableItem(&info->Item()) : nullptr;
  if (item) item->OnClick();
  co_await Platform::WaitSeconds(_delayOfTargets);
  if (item) bar->OnClickCancel();
  Battle::SkillTargetsList targets;
  for (const auto& group : move.TargetsList) {
    auto& chosen = targets.emplace_back();
    for (const auto& listed : group) {
      auto& effect = chosen.emplace_back();
      effect.MaxTargets = listed.MaxTargets;
      for (const auto& target : listed.TargetsList) {
        if (auto* const found = resolve(target)) effect.Targets.push_back(found);
      }
    }
  }
  _controller->OnUseBattleConsumableItem(info->Item(), std::move(targets));
}

Platform::Routine BattleReplay::Play(Battle::ReviveAll move) {
  Platform::Routine animations = WaitForAnimations();
  co_await animations;
  co_await Platform::WaitUntil(
      [] { return Services().PanelsManager()->IsVisible(PanelType::BattleDefeat); });
  co_await Platform::WaitSeconds(_delayBeforeRevive);
  if (Services().PanelsManager()->IsVisible(PanelType::BattleDefeat)) {
    Services().PanelsManager()->HidePanel(PanelType::BattleDefeat);
  }
  _controller->ReviveAll(move.PercentOfHealth);
}

void VanticBattleLogDebug::Init(BattleScene::VanticGameController& controller) {
  controller.VanticCommandsManager().Listen(this, &VanticBattleLogDebug::OnCommandLog);
}

bool VanticBattleLogDebug::OnCommandLog(const Battle::CommandLog& command) {
  using enum Battle::CommandLog::Level;
  switch (command.ImportanceLevel) {
    case Info:
      GLog::Info(command.Log);
      break;
    case Warning:
      GLog::Warning(command.Log);
      break;
    case Error:
      GLog::Error(command.Log);
      break;
  }
  return false;
}

}  // namespace Brannick::BattleScene

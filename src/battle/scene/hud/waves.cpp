#include <algorithm>
#include <limits>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/data_root.h"
#include "data/tables/static/levels.h"
#include "model/heroes/enemies_templates.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/pools/pooled_views.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

// The names of the sounds that announce waves in levels of one type. No sound is played for an
// empty name.
struct WaveAudioConfig {
  // The entry with `None` is used for all types that have no entry of their own.
  Tables::LevelType LevelType = Tables::LevelType::None;
  std::string FirstWave;
  std::string NextWave;
  std::string LastWave;
  void Describe(Platform::Fields& fields);
};

class WavesAudioManager : public ExtendedBehaviour {
 public:
  // Returns the sounds for a level. In boss levels of the campaign, the last wave sounds different.
  WaveAudioConfig GetWaveAudioConfig(Tables::LevelType levelType, uint16_t levelNo) const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<WaveAudioConfig> _config;
  std::string _campaignBossWave;
};

// Shows the number of the current wave, and announces each new wave.
class VanticWaveNumber : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void OnBattleStart() override;
  void Describe(Platform::Fields& fields) override;

 private:
  enum class Look : int32_t { Ordinary, Last, Boss };
  struct Wave {
    int64_t Current = 1;
    int64_t Maximum = 1;
    bool IsLast() const { return Current >= Maximum; }
  };
  void ShowNumber(Wave wave) const;
  bool ChangeWave(const Battle::CommandChangeWave& command);
  Platform::Routine Announce(Wave wave);
  void PlaySoundOf(Wave wave) const;

  Platform::Handle<Ui::TextSetter> _textWave;
  Platform::Handle<Ui::MultiSwitch> _endlessSwitch;  // on if the number of waves is unlimited
  Platform::Handle<Ui::TextSetter> _announcement;
  Platform::Handle<Platform::CanvasGroup> _announcementGroup;
  Platform::Handle<Ui::MultiSwitch> _waveTextBossSwitch;
  Platform::Handle<WavesAudioManager> _wavesAudioManager;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  // These routines keep running while the defeat screen hides the battle. Otherwise, the old wave
  // number would remain visible.
  BattleRoutines _routines;
};

// An enemy of the next wave, shown as an icon in its colour.
class VanticNextEnemiesWaveEnemyIcon : public ExtendedBehaviour {
 public:
  void Init(const Battle::IBattleEnemyHero& enemy, bool isBoss);
  float BlockWidth() const { return _blockWidth; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Image> _icon;
  float _bossIconScale = 1.25F;
  float _blockWidth = 10;  // width of a column of the board in this display
  float _spotHeight = 20;
};

// Shows the enemies of the next wave in their positions, or that the current wave is the last one.
class VanticNextEnemiesWaveDisplay : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void Describe(Platform::Fields& fields) override;

 private:
  bool ChangeWave(const Battle::CommandChangeWave& command);
  Platform::Routine ChangeWithNumber();
  void ReloadEnemies();
  // Scales the display so that all columns of the board fit.
  void FitGrid(float blockWidth) const;

  Platform::Handle<Platform::RectTransform> _grid;
  Platform::Handle<Ui::MultiSwitch> _lastWaveSwitch;
  Platform::Handle<Ui::MultiSwitch> _componentEnabledSwitch;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  BattleRoutines _routines;
  Ui::PooledViews<VanticNextEnemiesWaveEnemyIcon> _icons;
};

const Platform::Registered<WavesAudioManager, VanticWaveNumber, VanticNextEnemiesWaveEnemyIcon,
                           VanticNextEnemiesWaveDisplay>
    registered;

}  // namespace

void WaveAudioConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(LevelType, FirstWave, NextWave, LastWave));
}

WaveAudioConfig WavesAudioManager::GetWaveAudioConfig(Tables::LevelType levelType,
                                                      uint16_t levelNo) const {
  const auto rowOf = [&](Tables::LevelType type) {
    // If there are several entries for a type, the last one counts.
    const auto found =
        std::ranges::find_if(_config.rbegin(), _config.rend(),
                             [&](const WaveAudioConfig& row) { return row.LevelType == type; });
    return found == _config.rend() ? nullptr : &*found;
  };
  const WaveAudioConfig* row = rowOf(levelType);
  if (!row) row = rowOf(Tables::LevelType::None);
  WaveAudioConfig sounds = row ? *row : WaveAudioConfig();
  if (row && VanticGameController::IsBossLevel(levelType, levelNo)) {
    sounds.LastWave = _campaignBossWave;
  }
  return sounds;
}

void WavesAudioManager::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_config, _campaignBossWave));
}

void VanticWaveNumber::PreBattleInit(BattleScene::VanticGameController& controller) {
  _routines.Stop();
  _controller = &controller;
  const auto& waves = controller.GameConfig().EnemiesWaves();
  ShowNumber({waves.CurrentWaveNumber(), waves.MaxWaveNumber()});
  _announcementGroup->Object().SetActive(false);
}

void VanticWaveNumber::Init(BattleScene::VanticGameController& controller) {
  PreBattleInit(controller);
  controller.VanticCommandsManager().Listen(this, &VanticWaveNumber::ChangeWave);
}

void VanticWaveNumber::ReturnToPool() {
  _routines.Stop();
  Platform::Tween::KillAllOf(*_announcementGroup);
  _announcementGroup->Object().SetActive(false);
  _controller = nullptr;
}

void VanticWaveNumber::OnBattleStart() {
  const auto& waves = _controller->GameConfig().EnemiesWaves();
  _routines.Start(Announce({waves.CurrentWaveNumber(), waves.MaxWaveNumber()}));
}

void VanticWaveNumber::ShowNumber(Wave wave) const {
  _endlessSwitch->SetState(wave.Maximum >= std::numeric_limits<int32_t>::max());
  _textWave->SetText({wave.Current, wave.Maximum});
}

bool VanticWaveNumber::ChangeWave(const Battle::CommandChangeWave& command) {
  _routines.Start(Announce({command.CurrentWaveNumber, command.MaxWaves}));
  return false;
}

Platform::Routine VanticWaveNumber::Announce(Wave wave) {
  co_await Platform::WaitWhile(
      [this] { return _controller->VanticEnemiesHeroes().IsAnyHeroPlayingDeathAnimation(); });
  ShowNumber(wave);
  PlaySoundOf(wave);
  if (!_controller->VanticBattleGameConfig().HighlightWaves) co_return;
  Look look = Look::Ordinary;
  if (wave.IsLast()) look = _controller->IsBossLevel() ? Look::Boss : Look::Last;
  _waveTextBossSwitch->SetState(look);
  _announcement->SetText({wave.Current});
  Platform::Transform& place = _announcementGroup->Transform();
  Platform::Tween::KillAllOf(place);
  Platform::Tween::KillAllOf(*_announcementGroup);
  _announcementGroup->Object().SetActive(true);
  _announcementGroup->SetAlpha(1);
  place.SetLocalScale({0.3F, 0.3F, 1});
  Platform::Tweens::Scale(place, 1, 0.3F).SetEase(Platform::Ease::OutBack);
  co_await Platform::WaitSeconds(1);
  Platform::Tweens::Alpha(*_announcementGroup, 0, 0.3F);
  co_await Platform::WaitSeconds(0.3);
  _announcementGroup->Object().SetActive(false);
}

void VanticWaveNumber::PlaySoundOf(Wave wave) const {
  const auto& config = _controller->VanticBattleGameConfig();
  const WaveAudioConfig sounds =
      _wavesAudioManager->GetWaveAudioConfig(config.LevelType, config.LevelNo);
  const std::string& sound = wave.Current == 1                           ? sounds.FirstWave
                             : wave.IsLast() && !sounds.LastWave.empty() ? sounds.LastWave
                                                                         : sounds.NextWave;
  PlaySound(sound);
}

void VanticWaveNumber::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_textWave, _endlessSwitch, _announcement, _announcementGroup, _waveTextBossSwitch));
  fields.SameObject(FIELDS(_wavesAudioManager));
}

void VanticNextEnemiesWaveEnemyIcon::Init(const Battle::IBattleEnemyHero& enemy, bool isBoss) {
  _icon->SetSprite(ElementSprite(enemy.HeroColor()));
  const float scale = isBoss ? _bossIconScale : 1;
  _icon->Transform().SetLocalScale({scale, scale, 1});
  Platform::RectTransform& frame = *Transform().AsRectangle();
  const auto columns = enemy.HitSlotXPositions();
  frame.SetSizeDelta({static_cast<float>(columns.size()) * _blockWidth, 0});
  frame.SetAnchoredPosition({static_cast<float>(columns.front()) * _blockWidth,
                             static_cast<float>(enemy.HitPriority()) * _spotHeight});
}

void VanticNextEnemiesWaveEnemyIcon::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_icon, _bossIconScale, _blockWidth, _spotHeight));
}

void VanticNextEnemiesWaveDisplay::Init(BattleScene::VanticGameController& controller) {
  _routines.Stop();
  _controller = &controller;
  const bool isShown = controller.VanticBattleGameConfig().HighlightWaves;
  _componentEnabledSwitch->SetState(isShown);
  if (!isShown) return;
  ReloadEnemies();
  controller.VanticCommandsManager().Listen(this, &VanticNextEnemiesWaveDisplay::ChangeWave);
}

bool VanticNextEnemiesWaveDisplay::ChangeWave(const Battle::CommandChangeWave&) {
  _routines.Start(ChangeWithNumber());
  return false;
}

// Shows the enemies of the next wave when the last enemies of this wave have fallen. The wave
// number changes at the same moment.
Platform::Routine VanticNextEnemiesWaveDisplay::ChangeWithNumber() {
  co_await Platform::WaitWhile(
      [this] { return _controller->VanticEnemiesHeroes().IsAnyHeroPlayingDeathAnimation(); });
  ReloadEnemies();
}

void VanticNextEnemiesWaveDisplay::ReloadEnemies() {
  _icons.ReturnAll();
  const auto& waves = _controller->GameConfig().EnemiesWaves();
  const bool isLast = waves.CurrentWaveNumber() == waves.MaxWaveNumber();
  const auto* const next = waves.NextWave();
  _lastWaveSwitch->SetState(!isLast ? 0 : _controller->IsBossLevel() ? 2 : 1);
  if (isLast || !next) return;  // in endless battles, the next wave may be unknown
  _icons.SetPool(PoolOf(*_controller, "VanticNextEnemiesWaveEnemyIcon"));
  for (Battle::IBattleEnemyHero* const enemy : next->Heroes()) {
    auto* const icon = _icons.Add(*_grid);
    if (!icon) return;
    const auto* const data = _controller->VanticBattleGameConfig().BattleHeroesData.Find(enemy);
    const auto row = data ? Services().DataRoot()->EnemiesTemplates().Find(data->EnemyId) : nullptr;
    icon->Init(*enemy, row && row->Data().IsBoss());
    FitGrid(icon->BlockWidth());
  }
}

void VanticNextEnemiesWaveDisplay::FitGrid(float blockWidth) const {
  const int32_t columns = _controller->GameConfig().GridController().Grid().Size().X;
  const float width = blockWidth * static_cast<float>(columns);
  const float scale = std::min(1.0F, _grid->Parent()->AsRectangle()->Width() * 0.85F / width);
  _grid->SetSizeOn(Platform::Axis::Horizontal, width);
  _grid->SetLocalScale({scale, scale, 1});
}

void VanticNextEnemiesWaveDisplay::ReturnToPool() {
  _routines.Stop();
  _icons.SetPool(nullptr);
  _controller = nullptr;
}

void VanticNextEnemiesWaveDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid, _componentEnabledSwitch, _lastWaveSwitch));
}

}  // namespace Brannick::BattleScene

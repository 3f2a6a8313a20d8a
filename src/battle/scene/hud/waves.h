#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/element_color.h"
#include "battle/scene/screen/battle_part.h"
#include "data/tables/static/enumerations.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/pools/pooled_views.h"

namespace Platform {
class CanvasGroup;
class Image;
class RectTransform;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

// The sounds that announce waves in battles of one kind; empty ones are silent.
struct WaveAudioConfig {
  Tables::LevelType LevelType = Tables::LevelType::None;  // for all without a row
  std::string FirstWave;
  std::string NextWave;
  std::string LastWave;
  void Describe(Platform::Fields& fields);
};

class WavesAudioManager : public ExtendedBehaviour {
 public:
  // What holds for that level; on a boss level of the campaign the last wave sounds different.
  WaveAudioConfig GetWaveAudioConfig(Tables::LevelType levelType, uint16_t levelNo) const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<WaveAudioConfig> _config;
  std::string _campaignBossWave;
};

// The number of the wave, which is also announced when one begins.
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
  Platform::Handle<Ui::MultiSwitch> _endlessSwitch;  // on where nobody knows how many there are
  Platform::Handle<Ui::TextSetter> _announcement;
  Platform::Handle<Platform::CanvasGroup> _announcementGroup;
  Platform::Handle<Ui::MultiSwitch> _waveTextBossSwitch;
  Platform::Handle<WavesAudioManager> _wavesAudioManager;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

// One enemy of the next wave, as a sign in its colour.
class VanticNextEnemiesWaveEnemyIcon : public ExtendedBehaviour {
 public:
  struct Looks {
    Battle::ElementColor Color{};
    bool IsBoss = false;
  };
  void Init(const Battle::IBattleEnemyHero& enemy, const Looks& looks);
  float BlockWidth() const { return _blockWidth; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Image> _icon;
  float _bossIconScale = 1.25F;
  float _blockWidth = 10;  // of a column of the board
  float _spotHeight = 20;
};

// Who comes next, laid out as they will stand, or that nobody comes any more.
class VanticNextEnemiesWaveDisplay : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void Describe(Platform::Fields& fields) override;

 private:
  bool ChangeWave(const Battle::CommandChangeWave& command);
  void ReloadEnemies();
  // The whole board has room, however wide it is.
  void FitGrid(float blockWidth) const;

  Platform::Handle<Platform::RectTransform> _grid;
  Platform::Handle<Ui::MultiSwitch> _lastWaveSwitch;
  Platform::Handle<Ui::MultiSwitch> _componentEnabledSwitch;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Ui::PooledViews<VanticNextEnemiesWaveEnemyIcon> _icons;
};

}  // namespace Brannick::BattleScene

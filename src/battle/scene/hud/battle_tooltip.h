#pragma once

#include "app/contract/scene_object.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/hud/draw_order_changer.h"
#include "battle/scene/screen/battle_part.h"
#include "ui/toolkit/pools/pooled_views.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class TextSetter;
}

namespace Brannick::BattleScene {

struct VanticStatusData;

// A status in the tooltip: its icon and what it does.
class BattleTooltipStatus : public SceneObject {
 public:
  void Init(const VanticStatusData& status);
  void Clear();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<Platform::Label> _description;
};

// Shows details about a combatant. Meanwhile, his view is drawn above everything else.
class BattleTooltip : public SceneObject, public IBattlePart {
 public:
  // Whether the tooltip is fixed at the lower or the upper edge of its area.
  enum class Position : int32_t { Down = 0, Up = 1 };

  // A stat, and how much statuses change it.
  struct StatView {
    Platform::Handle<Platform::Label> Value;
    Platform::Handle<Ui::TextSetter> Modifier;
    Platform::Handle<Ui::MultiSwitch> ModifierColorSwitch;
    Platform::Handle<Ui::MultiSwitch> ModifierActiveSwitch;
    void Describe(Platform::Fields& fields);
  };

  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override { _controller = &controller; }
  void Setup(VanticBattleHero& hero, Position position);
  void Close();
  void ReturnToPool() override;
  void OnHide() override { Close(); }
  // Null while the tooltip is closed.
  VanticBattleHero* CurrentHero() const { return _currentHero.Get(); }

  void OnApplicationPause(bool isPaused) override;
  void OnApplicationFocus(bool hasFocus) override;
  void Describe(Platform::Fields& fields) override;

 private:
  static void SetupStat(const StatView& view, int64_t base, int64_t current);
  void StayInPicture(Position position) const;
  void ShowSkill(VanticBattleHero& hero);
  void ShowStatuses(VanticBattleHero& hero);

  Platform::Handle<Platform::RectTransform> _tooltip;
  Platform::Handle<Platform::Label> _nameLabel;
  StatView _attack;
  StatView _defence;
  Platform::Handle<Ui::TextSetter> _health;
  Platform::Handle<Ui::HeroStars> _heroStars;
  Platform::Handle<Ui::MultiSwitch> _heroColorSwitch;
  Platform::Handle<Platform::GameObject> _skillGameObject;
  Platform::Handle<Platform::Label> _skillNameText;
  Platform::Handle<Platform::Label> _skillDescriptionText;
  Platform::Handle<Ui::TextSetter> _skillLevelText;
  Platform::Handle<Ui::MultiSwitch> _skillSpeed;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _skillImage;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
  Platform::Handle<Platform::GameObject> _statusesRootObject;
  Platform::Handle<Platform::RectTransform> _statusesContainer;
  int _highlightedHeroSortingOrderInLayer = 13000;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::Handle<VanticBattleHero> _currentHero;
  Ui::PooledViews<BattleTooltipStatus> _statuses;
  DrawOrderChanger _drawOrderChanger;
};

}  // namespace Brannick::BattleScene

#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/scene_object.h"
#include "data/tables/formulas.h"
#include "model/heroes/hero_template.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_display_modes.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Button;
class Label;
}  // namespace Platform
namespace Brannick::Model {
struct HeroIsInUseStateChangedEventArgs;
class HeroSounds;
class IHeroInstance;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class ConditionProvider;
class GreyOutOnEnableBehaviour;
class HeroAdditionalSounds;
class HeroesTeamEditor;
class HeroSkeletonGraphicLoader;
class HeroSoundsLoader;
class HeroStars;
class MultiSwitch;
class TeamLevelUpBehaviour;
class TemplateSpawnerHelper;
class TextSetter;
class TutorialTag;

using HeroPointer = std::shared_ptr<Model::IHeroInstance>;
using HeroTemplatePointer = std::shared_ptr<Model::HeroTemplate>;

// The base class of components that add something to the hero card on their object.
class HeroCardExtension : public SceneObject {
 public:
  virtual void SetHero(const HeroPointer& hero) = 0;
  virtual void SetHero(const HeroTemplatePointer& hero, LevelDisplayModeForHeroTemplate level,
                       StarsDisplayModeForHeroTemplate stars) = 0;
  virtual void OnBeforeSetup() {}
};

// Shows a hero of the player, or a kind of hero, whether the player owns one or not. Layouts leave
// out the parts that they don't show. The marks for heroes in use and locked heroes stay up to date
// while the player edits his teams.
class HeroInstanceCardBehaviour : public SceneObject {
 public:
  using LevelMode = LevelDisplayModeForHeroTemplate;
  using StarsMode = StarsDisplayModeForHeroTemplate;
  enum class SelectionMark : int32_t { None, InUse, ChosenInEditedTeam };

  // `hero` must not be null. Cards of a team editor mark the heroes of the edited team.
  void Setup(const HeroPointer& hero,
             HeroLockedStateVisibility lockedState = HeroLockedStateVisibility::Disabled,
             bool isTeamEditorCard = false);
  void Setup(const HeroTemplatePointer& hero, LevelMode level = LevelMode::First,
             StarsMode stars = StarsMode::MinStars);

  // Shows other values than the hero's own, for example those after an upgrade. Without `maxLevel`,
  // the maximum that `Setup` has shown stays.
  void SetStats(uint16_t level, const Model::HeroStats& stats,
                std::optional<int32_t> maxLevel = std::nullopt);
  void SetupStars(uint8_t stars);
  void SetupLevelUpButton();
  void SetSelectionMarkState(bool isInUse);
  void UpdateDisplay();
  void RefreshIsLocked();

  // Sets the team editor that the card belongs to. Must be called before `Setup`.
  void SetTeamEditor(HeroesTeamEditor* editor);
  HeroesTeamEditor* TeamEditor() const;
  // Sets the team whose heroes count as in use. A number below 1 means any team. Must be called
  // before `Setup`.
  void SetTeamNumber(int32_t number) { _teamNumber = number; }

  const HeroPointer& Hero() const { return _hero; }
  const HeroTemplatePointer& CurrentHeroTemplate() const { return _heroTemplate; }
  bool IsInUse() const;
  bool IsPartOfAnyTeam() const;
  bool IsPartOfTeam(int32_t teamNumber) const;
  bool IsPartOfSpecificTeam() const { return IsPartOfTeam(_teamNumber); }
  bool IsInUseByTeam(int32_t teamNumber) const;
  // Returns null if the card doesn't load sounds.
  const Model::HeroSounds* Sounds() const;
  Ui::HeroAdditionalSounds* HeroAdditionalSounds() const;

  // Called by the card's hint button, which opens the hero's details. Cards have this button while
  // a tap on the card itself does something else.
  void OnHintClick();
  void ShowHeroCard();
  void ShowHeroCardTemplate() { ShowHeroCardTemplate(false); }
  void ShowHeroCardTemplate(bool playVo);
  void ShowAscendScreen();
  void ShowLevelUpScreen();
  void ToggleLock();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  std::vector<HeroCardExtension*> Extensions() const;
  void ShowFigure();
  void ShowNames();
  void ShowStats(const Model::HeroStats& stats);
  void ShowQuality(int stars);
  void ShowLevels(const std::string& level, int32_t maxLevel);
  void ShowStars(int stars) const;
  void TagForTutorials() const;
  void RefreshHint();
  void RefreshInUse();
  void OnInUseChanged(const Model::HeroIsInUseStateChangedEventArgs& args);
  void OnEditModeChanged();

  Platform::Handle<Platform::Label> _nameLabel;
  Platform::Handle<Platform::Label> _heroOriginLabel;
  Platform::Handle<TextSetter> _powerLabel;
  Platform::Handle<TextSetter> _heroLevelLabel;
  Platform::Handle<TextSetter> _attackLabel;
  Platform::Handle<TextSetter> _defenceLabel;
  Platform::Handle<TextSetter> _healthLabel;
  Platform::Handle<Platform::Button> _hintButton;
  Platform::Handle<MultiSwitch> _inUseMultiSwitch;
  Platform::Handle<MultiSwitch> _selectionMarkSwitch;
  Platform::Handle<Platform::Label> _level;
  Platform::Handle<MultiSwitch> _multiSwitchColor;
  // Used in place of `_multiSwitchColor` for heroes with many stars.
  Platform::Handle<MultiSwitch> _multiSwitchColorHigherQuality;
  Platform::Handle<MultiSwitch> _higherHeroQualitySwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroAvatar;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _heroFullBodyAvatar;
  Platform::Handle<MultiSwitch> _lockedSwitch;
  Platform::Handle<MultiSwitch> _maxLevelSwitch;
  Platform::Handle<MultiSwitch> _maxLevelAbleToAscendSwitch;
  Platform::Handle<MultiSwitch> _heroDarkBackgroundSwitch;
  Platform::Handle<HeroStars> _heroStars;
  Platform::Handle<TemplateSpawnerHelper> _starsSpawner;  // used if `_heroStars` is null
  Platform::Handle<HeroSkeletonGraphicLoader> _skeleton;
  Platform::Handle<HeroSoundsLoader> _soundsLoader;
  Platform::Handle<Ui::HeroAdditionalSounds> _heroAdditionalSounds;
  Platform::Handle<TextSetter> _levelWithMaxLevel;
  Platform::Handle<ConditionProvider> _shouldDisplayHintButton;
  // If empty, the card uses all extensions on its own object.
  std::vector<Platform::Handle<HeroCardExtension>> _extensions;
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOut;
  Platform::Handle<MultiSwitch> _levelUpSwitch;
  Platform::Handle<TutorialTag> _tutorialTag;

  // Set at run time, not by layouts.
  Platform::Handle<HeroesTeamEditor> _teamEditor;
  int32_t _teamNumber = 0;
  HeroPointer _hero;  // null if the card shows a kind of hero
  HeroTemplatePointer _heroTemplate;
  bool _isTeamEditorCard = false;
  HeroLockedStateVisibility _isLockedStateEnabled = HeroLockedStateVisibility::Disabled;
  int32_t _currentMaxLevel = 0;
};

// A large card with the hero's figure, values, class and skill. Each screen chooses which buttons
// the card has.
class LargeHeroCard : public HeroInstanceCardBehaviour {
 public:
  void ShowButtons(bool canBeLocked, bool canTrainSkill);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _lockButtonSwitch;
  Platform::Handle<MultiSwitch> _upgradeSkillSwitch;
};

}  // namespace Brannick::Ui

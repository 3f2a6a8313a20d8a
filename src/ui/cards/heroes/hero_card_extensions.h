#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Setup {
class Skill;
}

namespace Brannick::Ui {

class CollectBadge;
class MultiSwitchText;
class SmartTemplateSpawnerElement;
class TooltipWithMessageOpener;

// A mark on heroes who can be ascended.
class HeroCardAscendBadge : public HeroCardExtension {
 public:
  void SetHero(const HeroPointer& hero) override;
  void SetHero(const HeroTemplatePointer& hero, LevelDisplayModeForHeroTemplate,
               StarsDisplayModeForHeroTemplate) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<CollectBadge> _badge;
};

// Shows the hero's class, with a tooltip about its strengths.
class HeroCardClassExtension : public HeroCardExtension {
 public:
  void SetHero(const HeroPointer& hero) override;
  void SetHero(const HeroTemplatePointer& hero, LevelDisplayModeForHeroTemplate,
               StarsDisplayModeForHeroTemplate) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _extensionActiveSwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _classImage;
  Platform::Handle<TooltipWithMessageOpener> _classTooltipOpener;
};

// Greys out heroes whom the player can't give up. This happens while he chooses heroes to give up
// in exchange for a higher team level.
class HeroCardGreyScale : public HeroCardExtension {
 public:
  void SetHero(const HeroPointer& hero) override;
  void SetHero(const HeroTemplatePointer&, LevelDisplayModeForHeroTemplate,
               StarsDisplayModeForHeroTemplate) override {}
  void OnBeforeSetup() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  Platform::Handle<GreyOutOnEnableBehaviour> _greyOutController;
  Platform::Handle<TeamLevelUpBehaviour> _teamLevelUpBehaviour;
};

// The hero's skill: what it does now and, dimmed, what later levels add.
class HeroCardSkillExtension : public HeroCardExtension {
 public:
  void SetHero(const HeroPointer& hero) override;
  void SetHero(const HeroTemplatePointer& hero, LevelDisplayModeForHeroTemplate level,
               StarsDisplayModeForHeroTemplate stars) override;
  void OnBeforeSetup() override;
  void OnUpgradeSkillPressed();
  void Describe(Platform::Fields& fields) override;

 private:
  struct Shown {
    std::shared_ptr<Setup::Skill> Skill;
    std::shared_ptr<Setup::Skill> PassiveSkill;  // may be null
    uint16_t Level = 0;
    uint16_t MaxLevel = 0;
    uint32_t Attack = 0;
  };
  void Show(const Model::HeroTemplate& hero, const Shown& shown);
  std::string DescriptionOf(const Model::HeroTemplate& hero, const Shown& shown) const;

  Platform::Handle<Platform::Label> _skillName;
  Platform::Handle<MultiSwitchText> _skillSpeed;
  Platform::Handle<Platform::Label> _skillDescription;
  Platform::Handle<TextSetter> _skillLevel;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  std::string _formatSkillRequirementsAboveLevel = "\n<color=#FFFFFF66>{0}</color>";
  float _bulletPointIndention = 5;

  // Set at run time, not by layouts.
  HeroPointer _hero;
};

// What a skill does at one of its levels.
struct SkillDescriptionSlot {
  uint16_t Level = 0;
  std::string Description;
  uint16_t CurrentLevel = 0;
  uint32_t NextLevel = 0;
};
class SkillDescriptionSlotGridCollectionSlot
    : public BasicGridCollectionSlot<SkillDescriptionSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<Platform::Label> _description;
};
using SkillDescriptionSlotGridCollection =
    ShortCollectionOf<SkillDescriptionSlotGridCollectionSlot>;

// Shows a skill outside of a hero card, with a row for the skill and one for its passive skill.
class HeroSkillSetter : public SceneObject {
 public:
  using SkillPointer = std::shared_ptr<Setup::Skill>;
  struct Levels {
    uint16_t Current = 0;
    uint16_t Max = 0;
    uint32_t Next = 0;
    bool AllDescription = false;  // whether to show a row for each level
    uint32_t HeroAtk = 0;
  };

  // An id of 0 means no skill.
  void SetupSkill(uint32_t skillId, uint32_t passiveSkillId, const Levels& levels);
  void SetupSkill(const SkillPointer& skill, const SkillPointer& passiveSkill,
                  const Levels& levels);
  const SkillPointer& Skill() const { return _skill; }
  const SkillPointer& PassiveSkill() const { return _passiveSkill; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<Platform::Label> _level;
  Platform::Handle<SkillDescriptionSlotGridCollection> _grid;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;

  // Set at run time, not by layouts.
  SkillPointer _skill;
  SkillPointer _passiveSkill;
};

}  // namespace Brannick::Ui

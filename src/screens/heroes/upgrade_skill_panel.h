#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Platform {
class Label;
}
namespace Brannick::Setup {
class Skill;
}

namespace Brannick::Ui {

class HeroSkillSetter;
class HeroStars;
class MultiSwitch;
class MultiSwitchText;
class ScrollRectEx;
class TextSetter;

// One level of a skill.
struct SkillLevelSlot {
  enum class State : int32_t { Passed, Reachable, NotReachable };
  friend constexpr auto EnumNames(State) {
    using enum State;
    return std::to_array<Base::EnumEntry>(
        {{Passed, "Passed"}, {Reachable, "Reachable"}, {NotReachable, "NotReachable"}});
  }
  State LevelState = State::Passed;
  std::string Info;  // what it adds; empty when the numbers only grow
  int32_t Level = 0;
};

// What a level adds.
class SkillLevelInfoDisplay : public SceneObject {
 public:
  void DisplaySkillLevelInfo(const SkillLevelSlot& slot);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TextSetter> _levelHeader;
  Platform::Handle<Platform::Label> _info;
};

class SkillLevelSlotGridCollectionSlot : public BasicGridCollectionSlot<SkillLevelSlot> {
 public:
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<Platform::Label> _level;
  Platform::Handle<MultiSwitch> _stateSwitch;
  Platform::Handle<MultiSwitch> _infoSwitch;
};
using SkillLevelSlotGridCollection = ShortCollectionOf<SkillLevelSlotGridCollectionSlot>;

// What a hero's skill does now and on the next level, and what that costs.
class UpgradeSkillPanel : public PanelOf<UpgradeSkillPanelConfig> {
 public:
  enum class LevelState : int32_t { Reachable, MaxCanAscend, Max };
  friend constexpr auto EnumNames(LevelState) {
    using enum LevelState;
    return std::to_array<Base::EnumEntry>(
        {{Reachable, "Reachable"}, {MaxCanAscend, "MaxCanAscend"}, {Max, "Max"}});
  }

  UpgradeSkillPanel() : PanelOf({.IsFullScreen = false}) {}
  void OnClickUpdate();
  LevelState GetMaxLevelState() const;
  void ShowInfo(const SkillLevelSlot& slot) const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(UpgradeSkillPanelConfig& config) override;

 private:
  void SetupInternal();
  void SetupSkill() const;
  void SetupLabels() const;
  void SetupSkillLevels() const;
  std::string DescribeLevel(uint16_t level, std::string_view highlight) const;

  Platform::Handle<HeroSkillSetter> _skillSetter;
  Platform::Handle<Platform::Label> _heroName;
  Platform::Handle<HeroStars> _heroStars;
  Platform::Handle<MultiSwitchText> _skillSpeed;
  Platform::Handle<TextSetter> _currentLevelLabel;
  Platform::Handle<Platform::Label> _skillDescription;
  Platform::Handle<TextSetter> _nextLevelLabel;
  Platform::Handle<Platform::Label> _skillDescriptionNextLevel;
  Platform::Handle<TextSetter> _maxLevelLabel;
  Platform::Handle<TextSetter> _maxAscendText;
  Platform::Handle<MultiSwitch> _maxLevelSwitch;
  Platform::Handle<TextSetter> _costSetter;
  Platform::Handle<SkillLevelInfoDisplay> _skillLevelInfoDisplay;
  Platform::Handle<SkillLevelSlotGridCollection> _grid;
  float _indentation = 5;
  std::string _nextLevelHighlightFormat = "<color=#9BE27C>{0}</color>";

  // At run time.
  HeroPointer _hero;
  uint16_t _currentLevel = 0;
  uint16_t _maxSkillLevel = 0;
  bool _waitingForResponse = false;
};

}  // namespace Brannick::Ui

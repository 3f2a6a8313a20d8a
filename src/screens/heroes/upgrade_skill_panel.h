#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Platform {
class Image;
class Label;
class RectTransform;
}  // namespace Platform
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
  bool AutoOpenInfoDisplay = false;
};

// A bubble that says what a level adds, and points at it.
class SkillLevelInfoDisplay : public SceneObject {
 public:
  void DisplaySkillLevelInfo(const SkillLevelSlot& slot, Platform::Transform& level);
  void SetArrowPos(float x) const;  // in the world
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TextSetter> _levelHeader;
  Platform::Handle<Platform::Label> _info;
  Platform::Handle<Platform::RectTransform> _arrow;

  // At run time.
  int32_t _currentLevel = 0;
  Platform::Handle<Platform::Transform> _target;
};

class SkillLevelSlotDisplay : public SceneObject {
 public:
  void Setup(const SkillLevelSlot& item);
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _level;
  Platform::Handle<MultiSwitch> _stateSwitch;
  Platform::Handle<MultiSwitch> _infoSwitch;

  // At run time.
  SkillLevelSlot _item;
};

class SkillLevelSlotGridCollectionSlot : public BasicGridCollectionSlot<SkillLevelSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override { _display->Setup(*item); }

 private:
  Platform::Handle<SkillLevelSlotDisplay> _display;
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
  void PanelLoaded() override;
  LevelState GetMaxLevelState() const;
  SkillLevelInfoDisplay* InfoDisplay() const { return _skillLevelInfoDisplay.Get(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(UpgradeSkillPanelConfig& config) override;
  void CustomAwake() override;

 private:
  using Arrow = Platform::Handle<Platform::Image>;

  void OnScrollValueChangedCurrentLevel(Platform::Vector2) const;
  void OnScrollValueChangedNextLevel(Platform::Vector2) const;
  void OnScrollValueChangedLevelInfoDisplay(Platform::Vector2) const;
  void UpdateScroll(const ScrollRectEx& scroll, const Arrow& below, const Arrow& above) const;
  void SetupInternal();
  void SetupSkill() const;
  void SetupLabels() const;
  void SetupSkillLevels() const;
  std::string DescribeLevel(uint16_t level, std::string_view highlight) const;

  Platform::Handle<HeroSkillSetter> _skillSetter;
  Platform::Handle<MultiSwitch> _skillColor;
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
  // Long texts scroll. Of the arrows at their edges the one is lit until their end is seen, the
  // other until their beginning is.
  Platform::Handle<ScrollRectEx> _scrollCurrentLevel;
  Platform::Handle<ScrollRectEx> _scrollNextLevel;
  Platform::Handle<ScrollRectEx> _scrollLevelInfo;
  Arrow _arrowUp;
  Arrow _arrowDown;
  Arrow _arrowUpNextLevel;
  Arrow _arrowDownNextLevel;
  Arrow _arrowUpLevelInfo;
  Arrow _arrowDownLevelInfo;
  float _inactiveArrowAlpha = 0.6F;
  float _indentation = 5;
  std::string _nextLevelHighlightFormat = "<color=#9BE27C>{0}</color>";

  // At run time.
  HeroPointer _hero;
  std::shared_ptr<Setup::Skill> _currentSkill;
  std::shared_ptr<Setup::Skill> _currentPassiveSkill;  // may be null
  uint16_t _currentLevel = 0;
  uint16_t _maxSkillLevel = 0;
  bool _waitingForResponse = false;
};

}  // namespace Brannick::Ui

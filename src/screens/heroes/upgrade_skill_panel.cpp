#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/text.h"
#include "battle/setup/skills/skill_levels.h"
#include "battle/setup/skills/skill_utils.h"
#include "battle/setup/skills/skills.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/math/vector.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card_extensions.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch_text.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// One level of a skill.
struct SkillLevelSlot {
  enum class State : int32_t { Passed, Reachable, NotReachable };
  friend constexpr auto EnumNames(State) {
    using enum State;
    return std::to_array<Base::EnumEntry>(
        {{Passed, "Passed"}, {Reachable, "Reachable"}, {NotReachable, "NotReachable"}});
  }
  State LevelState = State::Passed;
  std::string Info;  // what the level adds; empty if only numbers grow
  int32_t Level = 0;
  bool AutoOpenInfoDisplay = false;
};

// A bubble that says what a level adds, and points at it.
class SkillLevelInfoDisplay : public SceneObject {
 public:
  void DisplaySkillLevelInfo(const SkillLevelSlot& slot, Platform::Transform& level);
  void SetArrowPos(float x) const;  // in world coordinates
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TextSetter> _levelHeader;
  Platform::Handle<Platform::Label> _info;
  Platform::Handle<Platform::RectTransform> _arrow;

  // Set at run time, not by layouts.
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

  // Set at run time, not by layouts.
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

// Shows what a hero's skill does now and on the next level, and the price of the upgrade.
class UpgradeSkillPanel : public PanelOf<UpgradeSkillPanelConfig> {
 public:
  enum class LevelState : int32_t { Reachable, MaxCanAscend, Max };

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
  Price NextLevelPrice() const;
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
  Platform::Handle<MultiSwitch> _isPayableSwitch;
  Platform::Handle<TextSetter> _costSetter;
  Platform::Handle<BumpBehaviour> _upgradedBump;
  Platform::Handle<SkillLevelInfoDisplay> _skillLevelInfoDisplay;
  Platform::Handle<SkillLevelSlotGridCollection> _grid;
  // Long texts scroll. Each text has two arrows: `_arrowUp` is bright while there is more text
  // below, `_arrowDown` while there is more text above.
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

  // Set at run time, not by layouts.
  HeroPointer _hero;
  std::shared_ptr<Setup::Skill> _currentSkill;
  std::shared_ptr<Setup::Skill> _currentPassiveSkill;  // may be null
  uint16_t _currentLevel = 0;
  uint16_t _maxSkillLevel = 0;
  bool _waitingForResponse = false;
};

const Platform::Registered<SkillLevelInfoDisplay, SkillLevelSlotDisplay,
                           SkillLevelSlotGridCollectionSlot, UpgradeSkillPanel>
    registered;
const Platform::Registered<SkillLevelSlotGridCollection> levels("SkillLevelSlotGridCollection");

// The descriptions of both levels assume this attack, whatever the hero's own attack is.
constexpr uint32_t kAttack = 100;

Setup::SkillLevelsCache& SkillLevels() {
  return SceneObject::Services().DataRoot()->SkillLevelsCache();
}

int StarsFor(uint16_t level) {
  const auto row = SkillLevels().GetThreshold(level);
  return row ? row->Data().MinHeroStars() : 0;
}

}  // namespace

// If this level is already shown, its text doesn't change.
void SkillLevelInfoDisplay::DisplaySkillLevelInfo(const SkillLevelSlot& slot,
                                                  Platform::Transform& level) {
  _target = &level;
  if (_currentLevel == slot.Level && Object().IsActive()) return;
  _currentLevel = slot.Level;
  Object().SetActive(true);
  _levelHeader->SetText({slot.Level});
  _info->SetText(slot.Info);
}

// Updates the arrow in every frame, because the level may get its position after the bubble has
// opened.
void SkillLevelInfoDisplay::OnLateUpdate() {
  if (_target) SetArrowPos(_target->Position().X);
}

void SkillLevelInfoDisplay::SetArrowPos(float x) const {
  if (!_arrow) return;
  const Platform::Vector3 place = _arrow->LocalPosition();
  _arrow->SetLocalPosition({_arrow->Parent()->ToLocal({x, 0, 0}).X, place.Y, place.Z});
}

void SkillLevelInfoDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_levelHeader, _info));
  fields.Optional(FIELDS(_arrow));
}

void SkillLevelSlotDisplay::Setup(const SkillLevelSlot& item) {
  _item = item;
  _level->SetText(std::to_string(item.Level));
  _stateSwitch->SetState(item.LevelState);
  _infoSwitch->SetState(!item.Info.empty() && item.LevelState != SkillLevelSlot::State::Passed);
  if (item.AutoOpenInfoDisplay) OnClick();
}

void SkillLevelSlotDisplay::OnClick() {
  const auto* const panel = Object().GetInParents<UpgradeSkillPanel>();
  if (panel) panel->InfoDisplay()->DisplaySkillLevelInfo(_item, _level->Transform());
}

void SkillLevelSlotDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_level, _stateSwitch, _infoSwitch));
  fields.Press("OnClick", &SkillLevelSlotDisplay::OnClick);
}

void SkillLevelSlotGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_display));
}

void UpgradeSkillPanel::CustomAwake() {
  PanelBehaviour::CustomAwake();
  const auto follow = [this](const auto& scroll, auto handler) {
    if (scroll) scroll->OnPositionChanged().Add({this, handler});
  };
  follow(_scrollCurrentLevel, &UpgradeSkillPanel::OnScrollValueChangedCurrentLevel);
  follow(_scrollNextLevel, &UpgradeSkillPanel::OnScrollValueChangedNextLevel);
  follow(_scrollLevelInfo, &UpgradeSkillPanel::OnScrollValueChangedLevelInfoDisplay);
}

void UpgradeSkillPanel::OnScrollValueChangedCurrentLevel(Platform::Vector2) const {
  UpdateScroll(*_scrollCurrentLevel, _arrowUp, _arrowDown);
}

void UpgradeSkillPanel::OnScrollValueChangedNextLevel(Platform::Vector2) const {
  UpdateScroll(*_scrollNextLevel, _arrowUpNextLevel, _arrowDownNextLevel);
}

void UpgradeSkillPanel::OnScrollValueChangedLevelInfoDisplay(Platform::Vector2) const {
  UpdateScroll(*_scrollLevelInfo, _arrowUpLevelInfo, _arrowDownLevelInfo);
}

void UpgradeSkillPanel::UpdateScroll(const ScrollRectEx& scroll, const Arrow& below,
                                     const Arrow& above) const {
  constexpr float kSeen = 0.001F;  // smaller differences are invisible
  const bool isLonger = scroll.Content()->Height() > scroll.Viewport().Height() + 1;
  const float position = scroll.NormalizedPosition(Platform::Axis::Vertical);
  const auto light = [&](const Arrow& arrow, bool hasMore) {
    if (arrow) arrow->SetColor({1, 1, 1, isLonger && hasMore ? 1 : _inactiveArrowAlpha});
  };
  light(below, position > kSeen);
  light(above, position < 1 - kSeen);
}

void UpgradeSkillPanel::Setup(UpgradeSkillPanelConfig& config) {
  _hero = config.Hero;
  if (!_hero) {
    GLog::Warning("Wrong config args passed to UpgradeSkillPanel, hero = null", this);
    return Close();
  }
  for (const auto& scroll : {_scrollCurrentLevel, _scrollNextLevel, _scrollLevelInfo})
    if (scroll) scroll->SetNormalizedPosition(1, Platform::Axis::Vertical);
  SetupInternal();
}

void UpgradeSkillPanel::SetupInternal() {
  _waitingForResponse = false;
  Setup::SkillsCache& skills = Services().DataRoot()->SkillsCache();
  _currentSkill = skills.GetSkillForHeroSkillLevel(*_hero);
  _currentPassiveSkill = skills.GetPassiveSkillForHeroSkillLevel(*_hero);
  _currentLevel = _hero->SkillLevel();
  _maxSkillLevel = SkillLevels().GetMaxSkillLevel(*_hero);
  _skillLevelInfoDisplay->Object().SetActive(false);
  SetupSkill();
  SetupLabels();
}

// Only sets up the levels now, because the bubble points at one of them, and they had no positions
// before.
void UpgradeSkillPanel::PanelLoaded() {
  PanelBehaviour::PanelLoaded();
  if (_hero) SetupSkillLevels();
}

UpgradeSkillPanel::LevelState UpgradeSkillPanel::GetMaxLevelState() const {
  if (_currentLevel >= _maxSkillLevel) return LevelState::Max;
  const auto next = static_cast<uint16_t>(_currentLevel + 1);
  return _hero->Stars() < StarsFor(next) ? LevelState::MaxCanAscend : LevelState::Reachable;
}

// Describes the hero's active and passive skill at this skill level. If no skill is defined for the
// level, describes the one that the hero has now.
std::string UpgradeSkillPanel::DescribeLevel(uint16_t level, std::string_view highlight) const {
  Setup::SkillsCache& skills = Services().DataRoot()->SkillsCache();
  const auto hero = _hero->Template();
  std::vector<std::string> texts;
  const auto active = skills.GetSkillForHeroSkillLevel(*hero, level);
  const auto passive = skills.GetPassiveSkillForHeroSkillLevel(*hero, level);
  for (const auto& skill :
       {active ? active : _currentSkill, passive ? passive : _currentPassiveSkill}) {
    if (!skill) continue;
    std::string text = skill->GetDescription({level, _maxSkillLevel}, kAttack, highlight);
    if (!highlight.empty()) {
      const Base::FormatArgument percent[] = {std::string("%")};
      text = Base::ReplaceAll(text, "%", Base::TryFormat(highlight, percent).text);
    }
    texts.push_back(std::move(text));
  }
  return Services().StringFormatter()->FormatSkillDescription(_indentation, texts);
}

void UpgradeSkillPanel::SetupSkill() const {
  const bool hasNext = _currentLevel < _maxSkillLevel;
  const auto next = static_cast<uint16_t>(_currentLevel + 1);
  _skillDescription->SetText(DescribeLevel(_currentLevel, {}));
  _skillDescriptionNextLevel->SetText(hasNext ? DescribeLevel(next, _nextLevelHighlightFormat)
                                              : std::string());
  _skillSetter->SetupSkill(_currentSkill, nullptr,
                           {.Current = _currentLevel,
                            .Max = _maxSkillLevel,
                            .Next = _currentLevel,
                            .HeroAtk = _hero->Atk()});
  if (_skillColor) _skillColor->SetState(_hero->Template()->Data().Color());
  _heroName->SetText(_hero->Template()->Name());
  _heroStars->Setup(_hero);
}

void UpgradeSkillPanel::SetupLabels() const {
  _skillSpeed->SetState(_hero->Template()->SkillSpeed());
  _currentLevelLabel->SetText({_currentLevel});
  const auto next = static_cast<uint16_t>(_currentLevel + 1);
  _nextLevelLabel->SetText({next});
  const Price price = NextLevelPrice();
  _costSetter->SetText(Services().StringFormatter()->FormatCurrencyAmount(price.Amount));
  uint16_t reachable = _currentLevel;
  while (reachable < _maxSkillLevel &&
         StarsFor(static_cast<uint16_t>(reachable + 1)) <= _hero->Stars())
    ++reachable;
  _maxLevelLabel->SetText({reachable});
  _maxAscendText->SetText({StarsFor(next)});
  _maxLevelSwitch->SetState(GetMaxLevelState());
  _isPayableSwitch->SetState(GetMaxLevelState() == LevelState::Reachable && CanPay(price));
}

Price UpgradeSkillPanel::NextLevelPrice() const {
  const auto row = SkillLevels().GetThreshold(static_cast<uint16_t>(_currentLevel + 1));
  return {row ? row->Data().RequiredElixir() : 0, Model::CurrencyType::Elixir};
}

void UpgradeSkillPanel::SetupSkillLevels() const {
  Setup::SkillsCache& skills = Services().DataRoot()->SkillsCache();
  const auto hero = _hero->Template();
  std::map<int32_t, std::string> infos;
  if (_currentSkill) {
    for (const auto& step : Setup::SkillUtils::GetSkillAttributesAboveLevel(
             skills,
             {*hero, *_currentSkill, _currentPassiveSkill.get(), _currentLevel, _maxSkillLevel,
              _hero->Atk()},
             nullptr, nullptr)) {
      for (const std::string& line : step.NewLines)
        infos[step.StartLevel] +=
            (infos[step.StartLevel].empty() ? "" : "\n") + Base::ReplaceAll(line, "•", "+");
    }
  }
  using enum SkillLevelSlot::State;
  SkillLevelSlotGridCollection::Items slots;
  bool isReachable = true;
  bool isExplained = false;
  for (uint16_t level = 1; level <= _maxSkillLevel; ++level) {
    isReachable = isReachable && StarsFor(level) <= _hero->Stars();
    const auto slot = std::make_shared<SkillLevelSlot>();
    slot->LevelState = !isReachable ? NotReachable : level <= _currentLevel ? Passed : Reachable;
    slot->Info = infos[level];
    slot->Level = level;
    // Opens the info of the next level that adds something new.
    slot->AutoOpenInfoDisplay = !isExplained && !slot->Info.empty() && slot->LevelState != Passed;
    isExplained |= slot->AutoOpenInfoDisplay;
    slots.push_back(slot);
  }
  _grid->Setup(std::move(slots));
}

void UpgradeSkillPanel::OnClickUpdate() {
  if (!_hero || !_hero->InstanceId() || _waitingForResponse ||
      !Services().DataRoot()->HeroesInventory().Contains(*_hero->InstanceId())) {
    return;
  }
  if (_currentLevel >= _maxSkillLevel) return Toast("T_UPGRADE_SKILL_MAX_LVL_REACHED2");
  if (!CanPay(NextLevelPrice(), "T_NOT_ENOUGH_ELIXIR")) return;
  _waitingForResponse = true;
  Send<Net::UpgradeSkillRequest>(*_hero->InstanceId())
      .Then([this] {
        PlaySound(Sounds::HeroTrained);
        _upgradedBump->Bump();
      })
      .Finally([this] {
        SetupInternal();
        SetupSkillLevels();
      });
}

void UpgradeSkillPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_skillSetter, _heroName, _heroStars, _skillSpeed, _currentLevelLabel,
                _skillDescription, _nextLevelLabel, _skillDescriptionNextLevel, _maxLevelLabel,
                _maxAscendText, _maxLevelSwitch, _isPayableSwitch, _costSetter, _upgradedBump,
                _skillLevelInfoDisplay, _grid, _indentation, _nextLevelHighlightFormat));
  fields.Optional(FIELDS(_skillColor, _scrollCurrentLevel, _scrollNextLevel, _scrollLevelInfo,
                         _arrowUp, _arrowDown, _arrowUpNextLevel, _arrowDownNextLevel,
                         _arrowUpLevelInfo, _arrowDownLevelInfo));
  fields(FIELDS(_inactiveArrowAlpha));
  fields.Press("OnClickUpdate", &UpgradeSkillPanel::OnClickUpdate);
}

}  // namespace Brannick::Ui

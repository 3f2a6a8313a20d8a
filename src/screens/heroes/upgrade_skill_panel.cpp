#include "screens/heroes/upgrade_skill_panel.h"

#include <algorithm>
#include <map>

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
#include "model/items/currencies.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card_extensions.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch_text.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SkillLevelInfoDisplay, SkillLevelSlotDisplay,
                           SkillLevelSlotGridCollectionSlot, UpgradeSkillPanel>
    registered;
const Platform::Registered<SkillLevelSlotGridCollection> levels("SkillLevelSlotGridCollection");

Setup::SkillLevelsCache& SkillLevels() {
  return SceneObject::Services().DataRoot()->SkillLevelsCache();
}

int StarsFor(uint16_t level) {
  const auto row = SkillLevels().GetThreshold(level);
  return row ? row->Data().MinHeroStars() : 0;
}

}  // namespace

// What is read already stays as it is.
void SkillLevelInfoDisplay::DisplaySkillLevelInfo(const SkillLevelSlot& slot,
                                                  Platform::Transform& level) {
  _target = &level;
  if (_currentLevel == slot.Level && Object().IsActive()) return;
  _currentLevel = slot.Level;
  Object().SetActive(true);
  _levelHeader->SetText({slot.Level});
  _info->SetText(slot.Info);
}

// The level may get its place only now.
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
  const auto* const panel = Object().GetAbove<UpgradeSkillPanel>();
  if (!panel || _item.Info.empty()) return;
  panel->InfoDisplay()->DisplaySkillLevelInfo(_item, _level->Transform());
}

void SkillLevelSlotDisplay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_level));
  fields.SwitchOf<SkillLevelSlot::State>(FIELDS(_stateSwitch));
  fields(FIELDS(_infoSwitch));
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
  constexpr float kSeen = 0.001F;  // what nobody sees doesn't count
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

// The bubble points at a level, and that has no place before.
void UpgradeSkillPanel::PanelLoaded() {
  PanelBehaviour::PanelLoaded();
  if (_hero) SetupSkillLevels();
}

UpgradeSkillPanel::LevelState UpgradeSkillPanel::GetMaxLevelState() const {
  if (_currentLevel >= _maxSkillLevel) return LevelState::Max;
  const auto next = static_cast<uint16_t>(_currentLevel + 1);
  return _hero->Stars() < StarsFor(next) ? LevelState::MaxCanAscend : LevelState::Reachable;
}

// The active skill and the passive one, as they are on that level: other ones, or those of now, of
// which only the numbers that change are highlighted.
std::string UpgradeSkillPanel::DescribeLevel(uint16_t level, std::string_view highlight) const {
  Setup::SkillsCache& skills = Services().DataRoot()->SkillsCache();
  const auto hero = _hero->Template();
  std::vector<std::string> texts;
  const auto active = skills.GetSkillForHeroSkillLevel(*hero, level);
  const auto passive = skills.GetPassiveSkillForHeroSkillLevel(*hero, level);
  for (const auto& skill :
       {active ? active : _currentSkill, passive ? passive : _currentPassiveSkill}) {
    if (!skill) continue;
    std::optional<Setup::SkillGrade> before;
    if (skill == _currentSkill || skill == _currentPassiveSkill)
      before = {_currentLevel, _maxSkillLevel};
    const std::string text =
        skill->GetDescription({level, _maxSkillLevel}, _hero->Atk(), highlight, before);
    // A number's percent sign belongs to it.
    const std::string end(highlight.substr(highlight.find('}') + 1));
    texts.push_back(Base::ReplaceAll(text, end + "%", "%" + end));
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
  const auto row = SkillLevels().GetThreshold(next);
  _costSetter->SetText(
      Services().StringFormatter()->FormatCurrencyAmount(row ? row->Data().RequiredElixir() : 0));
  uint16_t reachable = _currentLevel;
  while (reachable < _maxSkillLevel &&
         StarsFor(static_cast<uint16_t>(reachable + 1)) <= _hero->Stars())
    ++reachable;
  _maxLevelLabel->SetText({reachable});
  _maxAscendText->SetText({StarsFor(next)});
  _maxLevelSwitch->SetState(GetMaxLevelState());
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
    slot->LevelState = level <= _currentLevel ? Passed : isReachable ? Reachable : NotReachable;
    slot->Info = infos[level];
    slot->Level = level;
    // What comes next is explained at once.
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
  const auto row = SkillLevels().GetThreshold(static_cast<uint16_t>(_currentLevel + 1));
  if (row && !Services().Currencies()->HasEnoughCurrency(row->Data().RequiredElixir(),
                                                         Model::CurrencyType::Elixir)) {
    return Toast("T_NOT_ENOUGH_ELIXIR");
  }
  _waitingForResponse = true;
  Send<Net::UpgradeSkillRequest>(*_hero->InstanceId())
      .Then([this] { PlaySound(Sounds::HeroTrained); })
      .Finally([this] {
        SetupInternal();
        SetupSkillLevels();
      });
}

void UpgradeSkillPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_skillSetter, _heroName, _heroStars, _skillSpeed, _currentLevelLabel,
                _skillDescription, _nextLevelLabel, _skillDescriptionNextLevel, _maxLevelLabel,
                _maxAscendText));
  fields.SwitchOf<LevelState>(FIELDS(_maxLevelSwitch));
  fields(
      FIELDS(_costSetter, _skillLevelInfoDisplay, _grid, _indentation, _nextLevelHighlightFormat));
  fields.Optional(FIELDS(_skillColor, _scrollCurrentLevel, _scrollNextLevel, _scrollLevelInfo,
                         _arrowUp, _arrowDown, _arrowUpNextLevel, _arrowDownNextLevel,
                         _arrowUpLevelInfo, _arrowDownLevelInfo));
  fields(FIELDS(_inactiveArrowAlpha));
  fields.Press("OnClickUpdate", &UpgradeSkillPanel::OnClickUpdate);
}

}  // namespace Brannick::Ui

#include "ui/cards/heroes/hero_card_extensions.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/setup/skills/skill_levels.h"
#include "battle/setup/skills/skill_utils.h"
#include "battle/setup/skills/skills.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/heroes_exps.h"
#include "model/heroes/heroes_teams.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/looks/grey_out_on_enable_behaviour.h"
#include "ui/toolkit/switches/multi_switch_text.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroCardAscendBadge, HeroCardClassExtension, HeroCardGreyScale,
                           HeroCardSkillExtension, SkillDescriptionSlotGridCollectionSlot,
                           HeroSkillSetter>
    registered;
const Platform::Registered<SkillDescriptionSlotGridCollection> descriptions(
    "SkillDescriptionSlotGridCollection");

}  // namespace

void HeroCardAscendBadge::SetHero(const HeroPointer& hero) {
  _badge->Setup(CollectBadge::Config{
      .Events = Services().BadgeActions()->HeroesEvents(),
      .ExclamationDelegate = [hero] { return hero && hero->CanBeAscended(); }});
}

void HeroCardAscendBadge::SetHero(const HeroTemplatePointer&, LevelDisplayModeForHeroTemplate,
                                  StarsDisplayModeForHeroTemplate) {
  _badge->Setup(std::nullopt);
}

void HeroCardAscendBadge::Describe(Platform::Fields& fields) {
  HeroCardExtension::Describe(fields);
  fields(FIELDS(_badge));
}

void HeroCardClassExtension::SetHero(const HeroPointer& hero) {
  SetHero(hero ? hero->Template() : nullptr, {}, {});
}

void HeroCardClassExtension::SetHero(const HeroTemplatePointer& hero,
                                     LevelDisplayModeForHeroTemplate,
                                     StarsDisplayModeForHeroTemplate) {
  const auto& services = Services();
  const auto heroClass =
      hero ? services.DataRoot()->HeroesClassesNamesCache().Find(hero->Data().Class()) : nullptr;
  if (_extensionActiveSwitch) _extensionActiveSwitch->SetState(heroClass != nullptr);
  if (_classImage) _classImage->Object().SetActive(heroClass != nullptr);
  if (!heroClass) return;
  if (_classImage) {
    _classImage->LoadAssetAsync(*services.AssetsLoader(), heroClass->Data().IconFile());
  }
  if (_classTooltipOpener) {
    _classTooltipOpener->SetCustomText(
        heroClass->TryGetClassTooltipText(*services.Localization()).value_or(heroClass->Name()));
  }
}

void HeroCardClassExtension::Describe(Platform::Fields& fields) {
  HeroCardExtension::Describe(fields);
  fields(FIELDS(_classImage));
  fields.Optional(FIELDS(_extensionActiveSwitch, _classTooltipOpener));
}

void HeroCardGreyScale::OnBeforeSetup() {
  if (_greyOutController) _greyOutController->RevertGreyscale();
}

void HeroCardGreyScale::SetHero(const HeroPointer& hero) {
  if (!_greyOutController || !_teamLevelUpBehaviour || !_teamLevelUpBehaviour->IsInUpgradeMode()) {
    return;
  }
  if (!_teamLevelUpBehaviour->CanSelectHeroCard(hero)) _greyOutController->ApplyGreyscale();
}

void HeroCardGreyScale::CustomOnDisable() {
  OnBeforeSetup();
  HeroCardExtension::CustomOnDisable();
}

void HeroCardGreyScale::Describe(Platform::Fields& fields) {
  HeroCardExtension::Describe(fields);
  fields.Optional(FIELDS(_greyOutController, _teamLevelUpBehaviour));
}

// Clears the card, so that nothing of the last hero's skill stays if the next one has none.
void HeroCardSkillExtension::OnBeforeSetup() {
  _hero = nullptr;
  for (const auto& label : {_skillName, _skillDescription})
    if (label) label->SetText("");
  if (_skillLevel) _skillLevel->Object().SetActive(false);
  if (_skillSpeed) _skillSpeed->Object().SetActive(false);
  if (_image) _image->SetSprite(nullptr);
}

void HeroCardSkillExtension::SetHero(const HeroPointer& hero) {
  if (!hero) return;
  Data::DataRoot& data = *Services().DataRoot();
  const Shown shown{.Skill = data.SkillsCache().GetSkillForHeroSkillLevel(*hero),
                    .PassiveSkill = data.SkillsCache().GetPassiveSkillForHeroSkillLevel(*hero),
                    .Level = hero->SkillLevel(),
                    .MaxLevel = data.SkillLevelsCache().GetMaxSkillLevel(*hero),
                    .Attack = hero->Atk()};
  if (!shown.Skill) return;
  _hero = hero;
  Show(*hero->Template(), shown);
}

void HeroCardSkillExtension::SetHero(const HeroTemplatePointer& hero,
                                     LevelDisplayModeForHeroTemplate level,
                                     StarsDisplayModeForHeroTemplate stars) {
  if (!hero) return;
  Data::DataRoot& data = *Services().DataRoot();
  const bool hasMaxStars = stars == StarsDisplayModeForHeroTemplate::MaxStars;
  const uint8_t shownStars = hasMaxStars ? hero->Data().StarsMax() : hero->Data().StarsMin();
  const uint16_t heroLevel = level == LevelDisplayModeForHeroTemplate::Max
                                 ? data.HeroesExpsCache().GetMaxLevelForStars(shownStars)
                                 : uint16_t{1};
  const uint16_t maxLevel =
      data.SkillLevelsCache().GetMaxSkillLevel(int32_t{hero->Data().StarsMax()});
  const uint16_t shownLevel =
      level == LevelDisplayModeForHeroTemplate::First ? uint16_t{1} : maxLevel;
  const Shown shown{
      .Skill = data.SkillsCache().GetSkillForHeroSkillLevel(*hero, maxLevel),
      .PassiveSkill = data.SkillsCache().GetPassiveSkillForHeroSkillLevel(*hero, maxLevel),
      .Level = shownLevel,
      .MaxLevel = maxLevel,
      .Attack = hero->TryGetHeroStats({shownStars, heroLevel},
                                      static_cast<uint8_t>(hasMaxStars ? maxLevel : 1))
                    .Attack};
  if (shown.Skill) Show(*hero, shown);
}

void HeroCardSkillExtension::Show(const Model::HeroTemplate& hero, const Shown& shown) {
  if (_skillName) _skillName->SetText(shown.Skill->GetName());
  if (_skillSpeed) {
    _skillSpeed->Object().SetActive(true);
    _skillSpeed->SetState(hero.SkillSpeed());
  }
  if (_skillLevel) {
    _skillLevel->Object().SetActive(true);
    _skillLevel->SetText({shown.Level});
  }
  if (_skillDescription) _skillDescription->SetText(DescriptionOf(hero, shown));
  if (_image) ShowSkillIcon(*_image, shown.Skill->ImageId());
}

std::string HeroCardSkillExtension::DescriptionOf(const Model::HeroTemplate& hero,
                                                  const Shown& shown) const {
  const auto& services = Services();
  Setup::SkillUtils::Lines known;
  std::string text;
  for (const auto& skill : {shown.Skill, shown.PassiveSkill}) {
    if (!skill) continue;
    if (!text.empty()) text += '\n';
    text += skill->GetDescription({shown.Level, shown.MaxLevel}, shown.Attack);
    const std::string description = skill->Description();
    for (const std::string_view line : Setup::SkillUtils::SplitDescription(description))
      known.emplace_back(line);
  }
  const auto steps = Setup::SkillUtils::GetSkillAttributesAboveLevel(
      services.DataRoot()->SkillsCache(),
      {hero, *shown.Skill, shown.PassiveSkill.get(), shown.Level, shown.MaxLevel, shown.Attack},
      services.Localization(), &known);
  std::string later;
  for (const auto& step : steps) {
    if (step.StartLevel <= shown.Level) continue;
    for (const std::string& line : step.NewLines)
      later += (later.empty() ? "" : "\n") + line;
  }
  if (!later.empty()) {
    const Base::FormatArgument arguments[] = {later};
    text += Base::TryFormat(_formatSkillRequirementsAboveLevel, arguments).text;
  }
  return services.StringFormatter()->FormatSkillDescription(_bulletPointIndention,
                                                            std::array{text});
}

void HeroCardSkillExtension::OnUpgradeSkillPressed() {
  if (!_hero) return;
  Open(UpgradeSkillPanelConfig{.Hero = _hero});
}

void HeroCardSkillExtension::Describe(Platform::Fields& fields) {
  HeroCardExtension::Describe(fields);
  fields(FIELDS(_image, _skillName, _skillLevel, _skillDescription,
                _formatSkillRequirementsAboveLevel, _bulletPointIndention));
  fields.Optional(FIELDS(_skillSpeed));
  fields.Call("OnUpgradeSkillPressed", &HeroCardSkillExtension::OnUpgradeSkillPressed);
}

void SkillDescriptionSlotGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                       const ItemPointer& item) {
  _description->SetText(item->Description);
}

void SkillDescriptionSlotGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_description));
}

void HeroSkillSetter::SetupSkill(uint32_t skillId, uint32_t passiveSkillId, const Levels& levels) {
  Setup::SkillsCache& skills = Services().DataRoot()->SkillsCache();
  SetupSkill(skills.Find(skillId), skills.Find(passiveSkillId), levels);
}

void HeroSkillSetter::SetupSkill(const SkillPointer& skill, const SkillPointer& passiveSkill,
                                 const Levels& levels) {
  _skill = skill;
  _passiveSkill = passiveSkill;
  std::vector<std::shared_ptr<SkillDescriptionSlot>> rows;
  if (skill) {
    const auto addRows = [&](uint16_t level) {
      for (const SkillPointer& each : {skill, passiveSkill}) {
        if (!each) continue;
        rows.push_back(std::make_shared<SkillDescriptionSlot>(SkillDescriptionSlot{
            level, each->GetDescription({level, levels.Max}, levels.HeroAtk, "<b>{0}</b>"),
            levels.Current, levels.Next}));
      }
    };
    if (levels.AllDescription) {
      for (uint16_t level = 1; level <= levels.Max; ++level)
        addRows(level);
    } else {
      addRows(levels.Current);
    }
    if (_name) _name->SetText(skill->GetName());
    if (_level) _level->SetText(std::to_string(levels.Current));
    if (_icon) ShowSkillIcon(*_icon, skill->ImageId());
  }
  if (_grid) _grid->Setup(std::move(rows));
}

void HeroSkillSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _name, _level, _grid));
}

}  // namespace Brannick::Ui

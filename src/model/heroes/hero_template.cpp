/*
 * Turns the static rows of heroes into names, skill speeds, stats and lists of sounds, and looks
 * the templates up by id. Stats are calculated from the row and the game settings for whatever
 * grade the caller asks, so a template holds nothing about a particular owned hero. Lookups that
 * fail end in one shared empty template.
 */
#include "model/heroes/hero_template.h"

#include "base/format.h"
#include "model/heroes/heroes_exps.h"
#include "model/records/missing_rows.h"
#include "model/texts/localization.h"
#include "model/texts/threshold_evaluator.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroesTemplatesCache> registered;

}  // namespace

std::string HeroTemplate::Name() const {
  return TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::string HeroTemplate::Title() const {
  return TranslatedText(Root(), Data().TranslatedTitle(), Data().Title());
}

SkillSpeed SkillSpeedOf(uint32_t mana, const Tables::GameSettings& settings) {
  using enum SkillSpeed;
  static constexpr std::array steps = {VeryFast, Fast, Average, Slow, VerySlow};
  // Steps and thresholds belong together by index, so VeryFast goes with threshold 1 and VerySlow
  // with threshold 5. Both arrays must keep the same length and order.
  const std::array<uint32_t, 5> thresholds = {
      settings.SkillChargingSpeedThreshold1(), settings.SkillChargingSpeedThreshold2(),
      settings.SkillChargingSpeedThreshold3(), settings.SkillChargingSpeedThreshold4(),
      settings.SkillChargingSpeedThreshold5()};
  return ThresholdEvaluator::Evaluate(mana, steps, thresholds);
}

Model::SkillSpeed HeroTemplate::SkillSpeed() const {
  return SkillSpeedOf(Data().Speed(), Root().GameSettings());
}

HeroStats HeroTemplate::TryGetHeroStats(Tables::HeroGrade grade, uint8_t skillLevel) const {
  const Tables::GameSettings& settings = Root().GameSettings();
  // The level is used as given: if the stars allow 40 and the grade says 60, the stats are those
  // of level 60, while MaxLevel still reports 40.
  HeroStats stats{.Attack = Tables::HeroAttack(Data(), settings, grade),
                  .Defence = Tables::HeroDefence(Data(), settings, grade),
                  .Health = Tables::HeroHealth(Data(), settings, grade),
                  .MaxLevel = Root().HeroesExpsCache().GetMaxLevelForStars(grade.Stars)};
  // This is the previewed power. For a hero that the player owns, WithStars replaces it with the
  // result of HeroPower.
  stats.Power = Tables::PreviewedHeroPower({.Attack = stats.Attack,
                                            .Defence = stats.Defence,
                                            .Health = stats.Health,
                                            .SkillLevel = skillLevel},
                                           settings);
  return stats;
}

std::vector<uint64_t> HeroTemplate::GetAllSoundFiles() const {
  std::vector<uint64_t> files = {
      Data().AttackSoundFile(),    Data().DyingSoundFile(),      Data().HitSoundFile(),
      Data().AlmostDieSoundFile(), Data().SkillReadySoundFile(), Data().SkillUseSoundFile(),
      Data().ChosenSoundFile(),    Data().HeroCardSoundFile(),   Data().HeroCardSfx()};
  // A 0 means that the row has no such sound. The rest keep their order, and a file that is used
  // twice stays in the list twice.
  std::erase(files, 0);
  return files;
}

// Stats and skill speeds also depend on the game settings, so that table is named here besides the
// heroes' own.
HeroesTemplatesCache::HeroesTemplatesCache(Data::DataRoot& dataRoot)
    : ArrayDataCache(dataRoot, {Tables::GameSettings::TypeName}) {}

std::shared_ptr<HeroTemplate> HeroesTemplatesCache::GetOrDefault(uint16_t templateId,
                                                                 bool logWhenNotFound) {
  // Id 0 stands for no hero, so it gets the empty template without a search or a warning.
  if (templateId != 0) {
    if (auto found = Find(templateId)) return found;
    if (logWhenNotFound && MissingRows::Of(_dataRoot).IsFirstMiss<HeroTemplate>(templateId)) {
      GLog::Warning("Could not find hero template",
                    {Base::Format("Hero template ID: {0}", templateId)});
    }
  }
  return MissingRows::Of(_dataRoot).Get<HeroTemplate>();
}

}  // namespace Brannick::Model

/*
 * Sets up a small battle and turns its events into short readable lines. The constructor gives all
 * four heroes the same base data with their own colour and class, then links the grid and the
 * heroes to this object as their game config. Events collect in `board.gatherer`, where `Story`
 * reads them.
 */
#include "tests/support/battle/test_battle.h"

#include <regex>

#include "base/text.h"

namespace Brannick::Core::Battle {

namespace {

BattleHeroData Who(BattleHeroData data, ElementColor color, HeroClass heroClass) {
  data.HeroColor = color;
  data.HeroClass = heroClass;
  return data;
}

}  // namespace

BattleHeroData TestBattle::Hero() {
  return {.Health = 100, .AttackPower = 100, .DefensePower = 100, .MaxMana = 5};
}

BattleEnemyHeroData TestBattle::Enemy() {
  return {.HitSlotXPositions = {0, 1}, .FirstAttackRate = 1, .AttackRate = 3};
}

TestBattle::TestBattle(const BattleHeroData& hero, const BattleEnemyHeroData& enemy)
    : ann(board.gatherer, board.random, Who(hero, ElementColor::Red, HeroClass::Attacker)),
      bob(board.gatherer, board.random, Who(hero, ElementColor::Blue, HeroClass::Healer)),
      rat(board.gatherer, board.random, Who(hero, ElementColor::Green, HeroClass::Tank), enemy),
      owl(board.gatherer, board.random, Who(hero, ElementColor::Purple, HeroClass::Mage), enemy) {
  // Done in the body, when all members exist, because the config's getters hand out references to
  // members declared after the heroes.
  board.grid.SetGameConfig(this);
  for (IBattleHero* const each : {static_cast<IBattleHero*>(&ann), static_cast<IBattleHero*>(&bob),
                                  static_cast<IBattleHero*>(&rat), static_cast<IBattleHero*>(&owl)})
    each->AddAdditionalData(*this);
}

std::vector<std::string> TestBattle::Story(const CommandList& commands) const {
  // Drops labels, the word "Command" and zero decimals: "Health:30.00" becomes "30", while "1.05"
  // stays as it is.
  static const std::regex noise("[A-Za-z]+:|Command|\\.0+\\b");
  std::vector<std::string> story;
  for (const std::string& text : RecordTexts(commands))
    story.push_back(std::regex_replace(Named(text), noise, ""));
  return story;
}

std::string TestBattle::Named(std::string text) const {
  text = Base::ReplaceAll(text, ann.ToString(), "Ann");
  text = Base::ReplaceAll(text, bob.ToString(), "Bob");
  text = Base::ReplaceAll(text, rat.ToString(), "Rat");
  return Base::ReplaceAll(text, owl.ToString(), "Owl");
}

std::vector<std::string> TestBattle::TakeStory() {
  // The lines must be made before the gatherer is cleared, since they are read from its commands.
  std::vector<std::string> story = Story();
  board.gatherer.Clear();
  return story;
}

void TestBattle::Apply(const Ref<IStatus>& status) {
  const Ref<CommandList> commands = CommandList::New();
  status->TargetHero().StatusesManager().AddStatus(Context(status->Caster(), StatusData{status}),
                                                   *commands);
  board.gatherer.AddCommands(*commands);
}

// Passes on the difference to the current value: from 100 to 30 is a change of -70. The events go
// to a temporary list that is dropped.
void TestBattle::SetHealth(IBattleHero& hero, std::int64_t health) {
  // Uses a burn, since no status reacts to it.
  hero.Health().Change(health - hero.Health().CurrentValue(), ChangeHealthType::Burn,
                       *CommandList::New(), {});
}

void TestBattle::SetMana(IBattleHero& hero, double mana) {
  hero.Mana().ChangeManaValue(mana - hero.Mana().CurrentValue(), *CommandList::New(), {}, false);
}

}  // namespace Brannick::Core::Battle

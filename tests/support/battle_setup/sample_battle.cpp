#include "tests/support/battle_setup/sample_battle.h"

#include <fstream>
#include <iterator>
#include <memory>

#include "data/tables/player/battle_setup.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/heroes.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"
#include "tests/support/tables/written_tables.h"

namespace Schema = Brannick::Tables::Schema;
using namespace Brannick;

namespace {

using Fighter = Schema::BattleCharacterT;

std::unique_ptr<Schema::BattleParamsT> SampleParams() {
  std::ifstream file(ProjectFolder() / "content/server/BattleParams.json");
  const auto bytes = WrittenBytes<Tables::BattleParams>({std::istreambuf_iterator<char>(file), {}});
  return std::unique_ptr<Schema::BattleParamsT>(
      flatbuffers::GetRoot<Schema::BattleParams>(bytes.data())->UnPack());
}

template <class Row>
Fighter MakeFighter(const Row& row) {
  Fighter fighter;
  fighter.Name = "Fighter " + std::to_string(row.Id());
  fighter.Color = static_cast<Schema::HeroColor>(row.Color());
  fighter.Class = Schema::HeroClass_Attacker;
  fighter.Atk = fighter.Def = 100;
  fighter.Hp = 1000;
  fighter.Mana = 10;
  fighter.Accuracy = 100;
  fighter.SkillLevel = 3;
  fighter.SkillLevelMax = 10;
  fighter.Power = 100;
  return fighter;
}

}  // namespace

Schema::BattleSetupT SampleBattle() {
  Schema::BattleSetupT battle;
  battle.Seed = 7;
  battle.Params = SampleParams();
  const auto heroes = Sample<Tables::StaticHeroes>().Collection();
  for (const auto& hero : heroes) {
    if (hero.Skills().empty() || battle.Attackers.size() == 5) continue;
    Fighter fighter = MakeFighter(hero);
    fighter.HeroId = hero.Id();
    fighter.SkillId = static_cast<std::uint16_t>(hero.Skills()[0]);
    fighter.PassiveSkillId = hero.PassiveSkills()[0];
    fighter.PosX = static_cast<std::uint8_t>(battle.Attackers.size() + 1);
    battle.Attackers.push_back(std::make_unique<Fighter>(fighter));
  }
  const auto enemies = Sample<Tables::StaticEnemies>().Collection();
  for (std::uint8_t i = 0; i < 9; ++i) {
    const auto enemy = *enemies[i % enemies.size()];
    Fighter fighter = MakeFighter(enemy);
    fighter.EnemyId = enemy.Id();
    fighter.SkillId = enemy.SkillId();
    fighter.AttackRate = fighter.InitialAttackRate = 3;
    fighter.Wave = static_cast<std::uint8_t>(2 - i / 3);
    fighter.PosX = static_cast<std::uint8_t>(i % 3 * 2);
    fighter.Width = 2;
    battle.Defenders.push_back(std::make_unique<Fighter>(fighter));
  }
  return battle;
}

std::vector<std::uint8_t> BytesOf(const Schema::BattleSetupT& battle) {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Schema::BattleSetup::Pack(builder, &battle));
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

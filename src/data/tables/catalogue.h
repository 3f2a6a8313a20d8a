#pragma once

#include <string_view>
#include <tuple>

#include "data/tables/player/battle_setup.h"
#include "data/tables/player/files.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rankings.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/arena_and_spins.h"
#include "data/tables/static/dialogues.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/magic_path.h"
#include "data/tables/static/missions.h"
#include "data/tables/static/offers.h"
#include "data/tables/static/quests.h"
#include "data/tables/static/skills.h"
#include "data/tables/static/texts.h"
#include "data/tables/static/tutorials.h"
#include "data/tables/static/versions.h"
#include "data/tables/table_names.h"

namespace Brannick::Tables {

namespace Internal {

// Drops the first type, which is only there because LISTED puts a comma before each name.
template <class, class... Tables>
std::tuple<Tables...> TupleOf();

template <class Use, class... Tables>
bool WithTable(std::string_view name, Use& use, std::type_identity<std::tuple<Tables...>>) {
  return ((name == Tables::TypeName && (use.template operator()<Tables>(), true)) || ...);
}

}  // namespace Internal

#define LISTED(Name) , Name
// Tuples with one table of each type, which are empty at first.
using RootTables = decltype(Internal::TupleOf<void EACH_ROOT_TABLE(LISTED)>());
using RecordTables = decltype(Internal::TupleOf<void EACH_RECORD_TABLE(LISTED)>());
#undef LISTED

// Calls `use` with the type of that name, or returns false when the list has none:
//   WithTable<RootTables>(name, [&]<class T>() { std::get<T>(tables) = Bind<T>(bytes); });
template <class List, class Use>
bool WithTable(std::string_view name, Use&& use) {
  return Internal::WithTable(name, use, std::type_identity<List>());
}

}  // namespace Brannick::Tables

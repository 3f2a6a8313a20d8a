/*
 * Builds the list of summons from the static tables, the world state and the player's row, and
 * rebuilds it when one of them changes. A refresh creates the slots, sets their timers and colour,
 * and then looks up their loot, which for the elemental summon depends on the colour. A data
 * update marks the list as invalid. If someone is subscribed, a coroutine rebuilds it in the next
 * frame and raises DataUpdatedEvent; otherwise the next call of AllSummons does the work.
 */
#include "model/summons/summons.h"

#include <algorithm>
#include <array>

#include "app/contract/service_locator.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/events/events.h"
#include "model/events/summon_event.h"
#include "model/heroes/hero_template.h"
#include "model/items/loots.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"

namespace Brannick::Model {
namespace {

// Returns the value for a colour, or nullopt if the colour is unknown.
template <class Value>
std::optional<Value> ByColor(Tables::HeroColor color, const std::array<Value, 5>& values) {
  using enum Tables::HeroColor;
  // Callers must pass their values in exactly this order, because the position found here is the
  // index into them: Blue is at index 2 and gets the third value.
  static constexpr std::array colors = {Red, Green, Blue, Yellow, Purple};
  const auto found = std::ranges::find(colors, color);
  if (found == colors.end()) return std::nullopt;
  return values[found - colors.begin()];
}

template <class... Types>
bool WasAnyUpdated(const Data::DataUpdatedEventArgs& args) {
  return (args.WasTypeUpdated<Types>() || ...);
}

}  // namespace

SummonSlotData::SummonSlotData(ServiceLocator& services, const Tables::StaticSummonEntity& row)
    : _services(services),
      _type(GetSummonType(row.Type())),
      _entity(row),
      _eventData(services.DataRoot()->EventsCache().GetSummonEvent(
          row.Id(), services.ProjectedServerTime())) {}

// The monthly summon has no static row, so `_entity` keeps its defaults, and the texts come from
// the hero and the world state.
SummonSlotData::SummonSlotData(ServiceLocator& services)
    : _services(services),
      _type(SummonType::Monthly),
      _monthlyHero(services.DataRoot()->HeroesTemplates().GetOrDefault(
          services.DataRoot()->WorldState().HeroOfTheMonthId(), false)),
      _monthlyHeroBackgroundFileId(services.DataRoot()->WorldState().HeroOfTheMonthFile()) {}

SummonType SummonSlotData::GetSummonType(Tables::SummonType type) {
  switch (type) {
    case Tables::SummonType::Daily:
      return SummonType::Daily;
    case Tables::SummonType::Epic:
      return SummonType::Epic;
    case Tables::SummonType::Elemental:
      return SummonType::Elemental;
    default:
      return SummonType::None;
  }
}

// Looks the row up again, so that callers get the table's current version. The row from
// construction is the fallback if it has left the table.
Tables::StaticSummonEntity SummonSlotData::Entity() const {
  const auto rows = _services.DataRoot()->StaticSummons().Collection();
  const auto found = std::ranges::find(rows, Id(), &Tables::StaticSummonEntity::Id);
  return found == rows.end() ? _entity : *found;
}

std::string SummonSlotData::Title() const {
  if (_monthlyHero) return _monthlyHero->Name();
  return TranslatedText(*_services.DataRoot(), _entity.TranslatedName(), _entity.Name());
}

std::string SummonSlotData::Description() const {
  const Data::DataRoot& dataRoot = *_services.DataRoot();
  if (_monthlyHero) return dataRoot.WorldState().HeroOfTheMonthTitle().value_or("");
  return TranslatedText(dataRoot, _entity.TranslatedDescription(), _entity.Description());
}

uint64_t SummonSlotData::GetElementalSummonFileId(Tables::HeroColor color) const {
  return ByColor<uint64_t>(
             color, {_entity.BannerFileRed(), _entity.BannerFileGreen(), _entity.BannerFileBlue(),
                     _entity.BannerFileYellow(), _entity.BannerFilePurple()})
      .value_or(0);
}

SummonTimerType SummonSlotData::TimerType() const {
  // The end itself counts as over: with an end value of 500, a daily summon is NextFree at 499 and
  // Inactive at 500.
  const bool isOver = _services.ProjectedServerTime()->Now() >= static_cast<double>(_timerEndValue);
  if (isOver || _type == SummonType::Epic) return SummonTimerType::Inactive;
  return _type == SummonType::Daily ? SummonTimerType::NextFree : SummonTimerType::EndsIn;
}

bool SummonSlotData::RefreshLoot() {
  // The monthly summon has no loot to look up. Returning false here would keep the whole
  // collection invalid for good.
  if (_type == SummonType::Monthly) return true;
  _exampleHeroes = GetPossibleHeroes();
  return !_exampleHeroes.empty();
}

// Also stores the loot id that IsSameType compares, so a slot should go through RefreshLoot before
// it is compared.
SummonSlotData::Heroes SummonSlotData::GetPossibleHeroes() {
  if (_type == SummonType::Elemental) {
    UpdateElementalLootId();
  } else {
    _possibleLootId = _entity.Loot();
  }
  const auto loot = _services.DataRoot()->Loots().Find(_possibleLootId);
  return loot ? loot->GetPossibleHeroes() : Heroes();
}

// An unknown colour leaves the previous loot id in place.
void SummonSlotData::UpdateElementalLootId() {
  _possibleLootId = ByColor<uint16_t>(_elementalSummonColor,
                                      {_entity.LootRed(), _entity.LootGreen(), _entity.LootBlue(),
                                       _entity.LootYellow(), _entity.LootPurple()})
                        .value_or(_possibleLootId);
}

int32_t SummonSlotData::MonthlyStars() const {
  return _monthlyHero ? _monthlyHero->Data().StarsMin() : 0;
}

bool SummonSlotData::IsSameType(const SummonSlotData& other) const {
  return _type == other._type && _elementalSummonColor == other._elementalSummonColor &&
         _possibleLootId == other._possibleLootId;
}

// Stricter than IsSameType, which ignores timer, event and hero. A daily summon whose timer moves
// from 500 to 900 is still the same type, but no longer the same. Two slots without an event match
// in that respect.
bool SummonSlotData::IsSameAs(const SummonSlotData& other) const {
  const auto eventId = [](const SummonSlotData& slot) {
    return slot._eventData ? std::optional(slot._eventData->Id()) : std::nullopt;
  };
  const auto heroId = [](const SummonSlotData& slot) {
    return slot._monthlyHero ? slot._monthlyHero->Data().Id() : 0;
  };
  return IsSameType(other) && _timerEndValue == other._timerEndValue &&
         eventId(*this) == eventId(other) && heroId(*this) == heroId(other);
}

PlayerSummonsCollection::PlayerSummonsCollection(ServiceLocator& services) : _services(services) {
  services.DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &PlayerSummonsCollection::OnDataUpdated});
}

std::vector<PlayerSummonsCollection::Slot> PlayerSummonsCollection::AllSummons() {
  // While a refresh is pending, callers get the old list. As long as loot is missing, each call
  // outside a pending refresh builds new slots, so compare slots by content and not by pointer.
  if (!_isDataValid && !_isDataUpdating) RefreshAllData();
  return _allSummons;
}

bool PlayerSummonsCollection::CheckIsSlotDataValid(const SummonSlotData& slot) {
  return std::ranges::any_of(AllSummons(),
                             [&](const Slot& summon) { return summon->IsSameType(slot); });
}

void PlayerSummonsCollection::RefreshAllData() {
  _allSummons = {std::make_shared<SummonSlotData>(_services)};
  AddStaticSummons();
  // Must come before RefreshLoot, which picks the elemental loot by the colour that is set here.
  SetPlayersTimers();
  // The data is only valid if all summons have loot. Otherwise it is refreshed again, since tables
  // that arrive later may contain the loot.
  _isDataValid =
      std::ranges::all_of(_allSummons, [](const Slot& summon) { return summon->RefreshLoot(); });
  WaitForFreeSummon();
}

// Notifies the subscribers when the daily summon becomes free. The server sends nothing at that
// time.
void PlayerSummonsCollection::WaitForFreeSummon() {
  // Stops the wait from the previous refresh, so that an outdated time can't raise the event.
  std::exchange(_untilFree, {}).Stop();
  const auto daily = std::ranges::find(_allSummons, SummonType::Daily, &SummonSlotData::Type);
  if (daily == _allSummons.end() || (*daily)->TimerType() != SummonTimerType::NextFree) return;
  // The slots needn't be rebuilt for this: TimerType compares with the current time, so the same
  // slot becomes Inactive by itself.
  const Base::Callback<void()> tell(this, [this] { DataUpdatedEvent.Invoke({}); });
  _untilFree = _services.CoroutineRunner()->ScheduleWithTimestamp(tell, (*daily)->TimerEndValue(),
                                                                  _services.ProjectedServerTime());
}

// If the table has several summons of the same type, only adds the last one.
void PlayerSummonsCollection::AddStaticSummons() {
  const auto rows = _services.DataRoot()->StaticSummons().Collection();
  // This is also the order of the slots, which follow the monthly one. A type without a row gets
  // no slot.
  for (const Tables::SummonType type :
       {Tables::SummonType::Epic, Tables::SummonType::Elemental, Tables::SummonType::Daily}) {
    std::optional<Tables::StaticSummonEntity> last;
    for (const Tables::StaticSummonEntity& row : rows) {
      if (row.Type() == type) last = row;
    }
    if (last) _allSummons.push_back(std::make_shared<SummonSlotData>(_services, *last));
  }
}

void PlayerSummonsCollection::SetPlayersTimers() {
  const Tables::Player& player = _services.DataRoot()->CurrentPlayer().Get();
  const int64_t nextHeroOfTheMonth = _services.DataRoot()->WorldState().NextHeroOfTheMonth();
  for (const Slot& summon : _allSummons) {
    if (summon->Type() == SummonType::Elemental) {
      summon->SetElementalSummonColor(player.SummonColor());
      summon->SetTimerEndValue(player.NextSummonColorTs());
    } else {
      // The epic summon gets the monthly time too, but its TimerType is Inactive regardless.
      summon->SetTimerEndValue(summon->Type() == SummonType::Daily ? player.NextSummonDailyTs()
                                                                   : nextHeroOfTheMonth);
    }
  }
}

void PlayerSummonsCollection::OnDataUpdated(const Data::DataUpdatedEventArgs& args) {
  // These are all tables from which the summons are made. PlayerEventRef is one of them because an
  // event only counts if the player has a record of it.
  if (WasAnyUpdated<Tables::StaticSummons, Tables::StaticLoots, Tables::StaticHeroes,
                    Tables::StaticEvents, Tables::GameSettings, Tables::PlayerEventRef,
                    Tables::Player, Tables::WorldState>(args)) {
    // Set even without subscribers, so that the next call of AllSummons rebuilds the list.
    _isDataValid = false;
  }
  if (_isDataValid || _isDataUpdating || !DataUpdatedEvent.HasSubscribers()) return;
  // Events remember the player's score from when they were first read, so don't read them before
  // his data has arrived.
  if (_services.DataRoot()->CurrentPlayer().Get().Id() == 0) return;
  _services.CoroutineRunner()->Run(RefreshInNextFrame(Liveness()));
}

Platform::Routine PlayerSummonsCollection::RefreshInNextFrame(Base::LivenessToken life) {
  // Until the refresh is done, further updates start no second one, so several updates in a frame
  // share one refresh.
  _isDataUpdating = true;
  co_await Platform::NextFrame();
  // The collection may have been destroyed during the wait. The token is a parameter and lives in
  // the coroutine, so checking it doesn't touch `this`.
  if (!life.IsAlive()) co_return;
  RefreshAllData();
  // Cleared before the event is raised, because a subscriber that calls AllSummons could otherwise
  // not trigger a rebuild when loot is still missing.
  _isDataUpdating = false;
  DataUpdatedEvent.Invoke({});
}

}  // namespace Brannick::Model

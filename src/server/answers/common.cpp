#include "server/answers/common.h"

#include <algorithm>

#include "server/calendar.h"
#include "server/drafts.h"

namespace Brannick::Server {

void AddVersions(Call& call) {
  const auto draft = FindDraft(call);
  call.Answer.Add((draft ? *draft : call.World.Data).GlobalCrc());
  Records::FilesUpdateT update;
  update.Ts = call.World.Graphics.Version();
  call.Answer.Add(update);
}

const Schema::HeroOfTheMonthT& HeroOfTheMonth(const Call& call) {
  const auto& heroes = call.World.OwnData.HeroesOfTheMonth;
  return *heroes[static_cast<std::size_t>(MonthNumber(call.Now)) % heroes.size()];
}

void AddWorldState(Call& call) {
  Records::WorldStateT state;
  state.HeroOfTheMonthId = HeroOfTheMonth(call).Hero;
  state.HeroOfTheMonthFile = HeroOfTheMonth(call).Banner;
  state.ServerTimestamp = call.Now;
  state.NextHeroOfTheMonth = NextMonth(call.Now);
  state.PvpDay = static_cast<std::uint32_t>(DayNumber(call.Now));
  const Texts texts = call.Texts();
  const auto hero = FindById(call.World.Data.Get<Tables::StaticHeroes>(), state.HeroOfTheMonthId);
  const Base::FormatArgument name = hero ? texts.Get(hero->TranslatedName()) : "";
  state.HeroOfTheMonthTitle = texts.Get("T_HERO_OF_THE_MONTH", {&name, 1});
  call.Answer.Add(state);
}

void AddLogin(const Account& account, Answer& answer) {
  Records::PlayerLoginT login;
  login.Id = account.Player->Id;
  login.Token = account.Token;
  answer.Add(login);
}

void AddUnreadMessages(const Account& account, Answer& answer) {
  Records::UnreadMessagesT unread;
  unread.Count =
      static_cast<std::uint16_t>(std::ranges::count_if(account.Messages, [](const auto& message) {
        return !message->IsRead && !message->IsDeleted;
      }));
  answer.Add(unread);
}

namespace {

constexpr std::ptrdiff_t kOpenExpeditions = 1;

// Returns all expeditions in the order in which they open, beginning with today's.
auto ExpeditionsFrom(std::int64_t now) {
  auto all = kExpeditions;
  std::ranges::rotate(all, all.begin() + DayNumber(now) % std::ssize(all));
  return all;
}

}  // namespace

std::vector<Records::LevelType> OpenExpeditions(std::int64_t now) {
  const auto all = ExpeditionsFrom(now);
  return {all.begin(), all.begin() + kOpenExpeditions};
}

std::vector<Records::LevelType> ClosedExpeditions(std::int64_t now) {
  const auto all = ExpeditionsFrom(now);
  return {all.begin() + kOpenExpeditions, all.end()};
}

Records::PlayerHeroRefT& HeroOf(PlayerCall& call, std::uint64_t id) {
  auto* const hero = FindRecord(call.Account.Heroes,
                                [&](const auto& each) { return each.Id == id && !each.IsDeleted; });
  if (!hero) throw Refusal("R_HERO_GONE");
  return *hero;
}

void Pay(PlayerCall& call, std::uint32_t itemId, std::int64_t amount) {
  if (amount <= 0) return;
  const auto id = static_cast<std::uint16_t>(itemId);
  if (AmountOf(call.Account, id) < amount) {
    const auto item = FindById(call.World.Data.Get<Tables::StaticItems>(), id);
    throw Refusal("R_NOT_ENOUGH", item ? call.Texts().Get(item->TranslatedName()) : "");
  }
  TakeItem(call.Account, id, static_cast<std::uint32_t>(amount));
}

}  // namespace Brannick::Server

#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <tuple>
#include <vector>

#include "server/answer.h"
#include "server/server_data_generated.h"
#include "server/static_data.h"
#include "server/texts.h"

namespace Brannick::Server {

namespace Records = Tables::Schema;

// A player with all their records. What a player has no more is marked, and goes once the client
// has been told: while a request is answered, records only grow in number.
using Account = Schema::AccountT;

inline constexpr std::tuple kRecordLists{
    &Account::Heroes,     &Account::Items,          &Account::Quests,    &Account::Missions,
    &Account::Milestones, &Account::Levels,         &Account::Tutorials, &Account::Events,
    &Account::Messages,   &Account::Friends,        &Account::ArenaDays, &Account::Offers,
    &Account::ShopRows,   &Account::AwaitingRewards};

template <class Record>
Record& AddRecord(Account& account, std::vector<std::unique_ptr<Record>>& list, Record record) {
  record.Id = ++account.LastRecordId;
  return *list.emplace_back(std::make_unique<Record>(std::move(record)));
}

// Null when there is none.
template <class Record, class Fits>
Record* FindRecord(const std::vector<std::unique_ptr<Record>>& list, Fits&& fits) {
  for (const auto& record : list) {
    if (fits(*record)) return record.get();
  }
  return nullptr;
}

// All records that differ from those of `known`, whole. Letters also come again when the player
// reads another language.
void AddChanges(const Account& known, const Account& account, const Texts& texts, Answer& answer);
// The letter as its reader gets it.
Records::PlayerMessageRefT Worded(Records::PlayerMessageRefT letter, const Texts& texts);

// What the player has of an item. There is one stack of each.
Records::PlayerItemRefT& ItemOf(Account& account, std::uint16_t itemId);
std::uint32_t AmountOf(const Account& account, std::uint16_t itemId);
// As much as there is.
void TakeItem(Account& account, std::uint16_t itemId, std::uint32_t amount);

// What the record of a hero has by his kind, unless it says otherwise.
void CompleteHero(Records::PlayerHeroRefT& record, const Tables::StaticHeroEntity& hero);
Records::PlayerHeroRefT& AddHero(Account& account, const Tables::StaticHeroEntity& hero);
// Notes which kinds of heroes the player has, and returns all that he ever had.
const std::vector<std::uint16_t>& NoteHeroes(Account& account);

// Whether there is still something in it.
bool HasRewards(const Records::PlayerMessageRefT& message);

constexpr std::size_t kTeamCount = 10;
constexpr int kHeroesPerTeam = 5;

// The heroes of a team, counted from 1, in the order of their places.
std::vector<const Records::PlayerHeroRefT*> TeamOf(const Account& account, std::size_t teamNo);

// The accounts of all players, each in a small file of its own, with a copy beside it for the day
// on which the disk spoils one of them.
class Accounts {
 public:
  explicit Accounts(std::filesystem::path folder);

  // Null for a token that nobody was given.
  Account* Find(const std::string& token);
  Account& Add(Account account);
  // The first of all for whom `fits` holds; null when there is none.
  template <class Fits>
  Account* FindPlayer(Fits&& fits) {
    LoadAll();
    for (auto& [token, account] : _loaded) {
      if (fits(std::as_const(account))) return &account;
    }
    return nullptr;
  }
  void Save(const Account& account) const;
  // When it last changed, in seconds since 1970.
  std::int64_t SavedAt(const Account& account) const;
  // Whether this purchase is to be paid out now, to this player. It is so once in all, and still
  // when the server died on the way.
  bool ClaimTransaction(const std::string& id, Account& account) const;

 private:
  std::filesystem::path FileOf(const std::string& token) const;
  Account* Load(const std::filesystem::path& file);
  void LoadAll();

  const std::filesystem::path _folder;
  std::map<std::string, Account> _loaded;
  bool _areAllLoaded = false;
};

}  // namespace Brannick::Server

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

// A player with all their records, such as heroes, items and quests. A deleted record stays in its
// list, marked as deleted, until the client has been told. This way, the other records keep their
// index, by which `AddChanges` compares two versions of an account.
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

// Returns the first record for which `fits` returns true, or null.
template <class Record, class Fits>
Record* FindRecord(const std::vector<std::unique_ptr<Record>>& list, Fits&& fits) {
  for (const auto& record : list) {
    if (fits(*record)) return record.get();
  }
  return nullptr;
}

// Adds each record that differs from `known` to the answer. `known` is the account as the client
// knows it. If the player's language has changed, adds all messages.
void AddChanges(const Account& known, const Account& account, const Texts& texts, Answer& answer);
// Returns the message with its texts in the reader's language.
Records::PlayerMessageRefT Translated(Records::PlayerMessageRefT letter, const Texts& texts);

// Returns the player's only record of this item. Adds it if there is none.
Records::PlayerItemRefT& ItemOf(Account& account, std::uint16_t itemId);
std::uint32_t AmountOf(const Account& account, std::uint16_t itemId);
// Takes at most the amount that the player has.
void TakeItem(Account& account, std::uint16_t itemId, std::uint32_t amount);

// Fills in the values that depend on the kind of hero. If the record has no stars yet, it gets the
// lowest number of stars for this kind.
void CompleteHero(Records::PlayerHeroRefT& record, const Tables::StaticHeroEntity& hero);
Records::PlayerHeroRefT& AddHero(Account& account, const Tables::StaticHeroEntity& hero);
// Updates the list of hero kinds that the player has ever had, and returns it.
const std::vector<std::uint16_t>& UpdateFoundHeroes(Account& account);

// Whether the message has rewards that the player hasn't taken.
bool HasRewards(const Records::PlayerMessageRefT& message);

constexpr std::size_t kTeamCount = 10;
constexpr int kHeroesPerTeam = 5;

// Returns the heroes of a team in the order of their positions. Teams are numbered from 1.
std::vector<const Records::PlayerHeroRefT*> TeamOf(const Account& account, std::size_t teamNo);

// The accounts of all players. Each one has a small file and a copy of it, in case the disk damages
// one of them.
class Accounts {
 public:
  explicit Accounts(std::filesystem::path folder);

  // Returns null if no player has this token.
  Account* Find(const std::string& token);
  Account& Add(Account account);
  // Returns the first account for which `fits` returns true, or null.
  template <class Fits>
  Account* FindPlayer(Fits&& fits) {
    LoadAll();
    for (auto& [token, account] : _loaded) {
      if (fits(std::as_const(account))) return &account;
    }
    return nullptr;
  }
  void Save(const Account& account) const;
  // Returns when the account was last saved, in seconds since 1970.
  std::int64_t SavedAt(const Account& account) const;
  // Returns true if the player should get the rewards of this purchase now. Each purchase is
  // rewarded once, and for one player only. If the server dies before it has saved the account, the
  // player can claim the purchase again.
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

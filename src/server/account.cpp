/*
 * Keeps player accounts on disk and in memory, and changes or compares the records in them. An
 * account is read from its file, or from the copy next to it, when it is first needed, and then
 * stays in `_loaded`, to which the returned pointers refer. A search through the players first
 * loads the remaining files. Changes happen in memory and last only once `Save` has written them.
 * Records are compared by index, so that an answer can leave out what the client already has.
 */
#include "server/account.h"

#include <algorithm>
#include <optional>
#include <span>

#include "base/digest.h"
#include "base/files.h"
#include "base/read_file.h"
#include "data/tables/verification.h"

namespace Brannick::Server {

namespace {

// Lets `AddChanges` treat all lists alike. For messages, the overload below is chosen, because a
// function that isn't a template wins an equal match.
template <class Record>
const Record& Translated(const Record& record, const Texts& /*texts*/) {
  return record;
}

}  // namespace

// Works on a copy, so the account keeps the untranslated texts and can be sent again in another
// language.
Records::PlayerMessageRefT Translated(Records::PlayerMessageRefT letter, const Texts& texts) {
  for (std::string* const text : {&letter.Title, &letter.Sender, &letter.Contents})
    *text = texts.Get(*text);
  return letter;
}

void AddChanges(const Account& known, const Account& account, const Texts& texts, Answer& answer) {
  if (!known.Player || *known.Player != *account.Player) answer.Add(*account.Player);
  const auto addList = [&](auto list) {
    // Decided by the type of the list, so it is true for messages only.
    constexpr bool areTranslated = std::is_same_v<decltype(list), decltype(&Account::Messages)>;
    const bool areAllNews = areTranslated && known.Language != account.Language;
    const auto& before = known.*list;
    const auto& now = account.*list;
    for (std::size_t i = 0; i < now.size(); ++i) {
      // With 3 known records and 5 current ones, indexes 3 and 4 are news without a comparison,
      // which also keeps `before[i]` in range.
      const bool isNews = areAllNews || i >= before.size() || *before[i] != *now[i];
      if (isNews) answer.Add(Translated(*now[i], texts));
    }
  };
  std::apply([&](auto... lists) { (addList(lists), ...); }, kRecordLists);
}

// The reference stays valid when the list grows, because the list holds pointers to the records.
Records::PlayerItemRefT& ItemOf(Account& account, std::uint16_t itemId) {
  const auto isIt = [&](const auto& item) { return item.ItemTpl == itemId; };
  if (auto* const item = FindRecord(account.Items, isIt)) return *item;
  Records::PlayerItemRefT item;
  item.ItemTpl = itemId;
  return AddRecord(account, account.Items, item);
}

std::uint32_t AmountOf(const Account& account, std::uint16_t itemId) {
  const auto* const item =
      FindRecord(account.Items, [&](const auto& each) { return each.ItemTpl == itemId; });
  return item ? item->Amount : 0;
}

void TakeItem(Account& account, std::uint16_t itemId, std::uint32_t amount) {
  auto& item = ItemOf(account, itemId);
  // The amount is unsigned, so taking 5 from 3 must stop at 0 instead of wrapping around.
  item.Amount -= std::min(item.Amount, amount);
}

void CompleteHero(Records::PlayerHeroRefT& record, const Tables::StaticHeroEntity& hero) {
  record.HeroTpl = hero.Id();
  // Must come before the two sacrifice values, which are derived from the stars: 3 stars give 900
  // experience and 750 gold.
  if (record.Stars == 0) record.Stars = hero.StarsMin();
  record.SacrificeExp = 100u * record.Stars * record.Stars;
  record.SacrificeGold = 250u * record.Stars;
  // Keeps the positions that are already set. Added ones are 0, which `TeamOf` reads as not in the
  // team.
  record.TeamPositions.resize(kTeamCount);
}

Records::PlayerHeroRefT& AddHero(Account& account, const Tables::StaticHeroEntity& hero) {
  Records::PlayerHeroRefT record;
  CompleteHero(record, hero);
  return AddRecord(account, account.Heroes, record);
}

const std::vector<std::uint16_t>& UpdateFoundHeroes(Account& account) {
  // Also counts heroes marked as deleted, as long as their records are still in the list.
  for (const auto& hero : account.Heroes) {
    if (std::ranges::find(account.FoundHeroes, hero->HeroTpl) == account.FoundHeroes.end())
      account.FoundHeroes.push_back(hero->HeroTpl);
  }
  return account.FoundHeroes;
}

bool HasRewards(const Records::PlayerMessageRefT& message) {
  return !message.IsTaken && (message.Amount1 != 0 || message.Amount2 != 0 ||
                              message.Amount3 != 0 || message.Amount4 != 0);
}

std::vector<const Records::PlayerHeroRefT*> TeamOf(const Account& account, std::size_t teamNo) {
  const auto placeOf = [&](const Records::PlayerHeroRefT& hero) {
    // Team 1 is at index 0. A team number of 0 wraps around to a huge index and, like any number
    // beyond the list, gives an empty team.
    return teamNo - 1 < hero.TeamPositions.size() ? hero.TeamPositions[teamNo - 1] : 0;
  };
  std::vector<const Records::PlayerHeroRefT*> team;
  for (const auto& hero : account.Heroes) {
    if (!hero->IsDeleted && placeOf(*hero) > 0) team.push_back(hero.get());
  }
  std::ranges::sort(team, {}, [&](const auto* hero) { return placeOf(*hero); });
  return team;
}

namespace {

constexpr const char* kCopy = ".copy";

// Appends to the name instead of replacing an extension, so that `LoadAll` gets the original name
// back by removing it.
std::filesystem::path CopyOf(const std::filesystem::path& file) {
  return file.string() + kCopy;
}

// Returns nothing if the file is missing or damaged.
std::optional<Account> ReadAccount(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) return {};
  const Bytes bytes = Base::ReadBytes(file);
  // Unpacking follows offsets within the bytes, so damaged bytes must be turned away first.
  if (!Tables::Verify<Schema::Account>(bytes)) return {};
  Account account;
  flatbuffers::GetRoot<Schema::Account>(bytes.data())->UnPackTo(&account);
  // An account without a player counts as damaged, since other code uses `Player` without checking
  // it.
  return account.Player ? std::optional(std::move(account)) : std::nullopt;
}

}  // namespace

Accounts::Accounts(std::filesystem::path folder) : _folder(std::move(folder)) {
  std::filesystem::create_directories(_folder);
}

// Names the file by the token's hash, because tokens come from clients and could contain a path.
std::filesystem::path Accounts::FileOf(const std::string& token) const {
  return _folder / Base::Sha1(token);
}

Account* Accounts::Find(const std::string& token) {
  const auto found = _loaded.find(token);
  if (found != _loaded.end()) return &found->second;
  return Load(FileOf(token));
}

void Accounts::LoadAll() {
  if (std::exchange(_areAllLoaded, true)) return;
  for (const auto& file : std::filesystem::directory_iterator(_folder)) {
    if (!file.is_regular_file()) continue;
    const auto extension = file.path().extension();
    auto original = file.path();
    original.replace_extension();
    // If both files exist, the copy is skipped here, because `Load` turns to it when needed. The
    // `transactions` folder is skipped as it isn't a regular file.
    const bool isLoneCopy = extension == kCopy && !std::filesystem::is_regular_file(original);
    if (extension.empty() || isLoneCopy) Load(original);
  }
}

// An account that is already loaded is kept, since it is never older than its file.
Account* Accounts::Load(const std::filesystem::path& file) {
  std::optional<Account> account;
  try {
    account = ReadAccount(file);
  } catch (const std::filesystem::filesystem_error&) {
    // If the copy can't be used either, throws the error again instead of returning null. After
    // null, a new account would replace the file, which may still be intact.
    account = ReadAccount(CopyOf(file));
    if (!account) throw;
  }
  if (!account) account = ReadAccount(CopyOf(file));
  if (!account) return nullptr;
  // A folder in place of the file would prevent saving.
  if (std::filesystem::is_directory(file)) std::filesystem::rename(file, file.string() + ".folder");
  // Copied out first, because the account is moved into the map together with its key.
  std::string token = account->Token;
  return &_loaded.try_emplace(std::move(token), *std::move(account)).first->second;
}

Account& Accounts::Add(Account account) {
  // Saved first, so that an account that couldn't be written doesn't appear in memory.
  Save(account);
  Account& added = _loaded[account.Token];
  added = std::move(account);
  return added;
}

// A new id is written to disk under the player's token before the account changes. If that file
// exists but the player's own list lacks the id, the account was never saved with it, so the claim
// succeeds again. The caller must save the account afterwards.
bool Accounts::ClaimTransaction(const std::string& id, Account& account) const {
  const auto file = _folder / "transactions" / Base::Sha1(id);
  if (std::filesystem::exists(file)) {
    const bool isOwn = Base::ReadText(file) == account.Token;
    if (!isOwn || std::ranges::count(account.Transactions, id) > 0) return false;
  } else {
    Base::ReplaceFile(file, std::as_bytes(std::span(account.Token)), Base::Safety::PowerCut);
  }
  account.Transactions.push_back(id);
  return true;
}

std::int64_t Accounts::SavedAt(const Account& account) const {
  const auto file = FileOf(account.Token);
  // Falls back to the copy, as loading does. Throws if neither exists.
  const auto time =
      std::filesystem::last_write_time(std::filesystem::exists(file) ? file : CopyOf(file));
  return std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(time));
}

void Accounts::Save(const Account& account) const {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Schema::Account::Pack(builder, &account));
  const auto file = FileOf(account.Token);
  // A request only succeeds if the file was written, so the file must survive a power cut. The copy
  // needn't, because it is only read if the file can't be used.
  const auto bytes = std::as_bytes(builder.GetBufferSpan());
  // If writing the copy throws, the file is left untouched with the account as last saved.
  Base::ReplaceFile(CopyOf(file), bytes, Base::Safety::EndOfProcess);
  Base::ReplaceFile(file, bytes, Base::Safety::PowerCut);
}

}  // namespace Brannick::Server

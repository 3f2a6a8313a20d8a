#include "tests/robot/books.h"

#include <flatbuffers/idl.h>

#include <fstream>
#include <iterator>

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "data/root/player_profile.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/verification.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "server/server_data_generated.h"
#include "tests/support/tables/written_tables.h"

namespace Robot {
namespace {

using namespace Brannick;
namespace Records = Tables::Schema;
using Account = Server::Schema::AccountT;
using Differences = std::vector<std::string>;

std::unique_ptr<Account> ReadAccount(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  const std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(stream), {}};
  if (!Tables::Verify<Server::Schema::Account>(bytes)) return nullptr;
  return std::unique_ptr<Account>(
      flatbuffers::GetRoot<Server::Schema::Account>(bytes.data())->UnPack());
}

std::unique_ptr<Account> FindAccount(const std::filesystem::path& folder, std::uint64_t playerId) {
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    auto account = file.is_regular_file() ? ReadAccount(file.path()) : nullptr;
    if (account && account->Player && account->Player->Id == playerId) return account;
  }
  return nullptr;
}

template <class Table>
std::string TextOf(const typename Table::NativeTableType& record, std::string_view name) {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Table::Pack(builder, &record));
  std::string text;
  // Depending on its version, FlatBuffers calls the function `GenText` or `GenerateText`.
  const auto write = [&](const auto& schema) {
    if constexpr (requires { GenText(schema, builder.GetBufferPointer(), &text); })
      GenText(schema, builder.GetBufferPointer(), &text);
    else
      GenerateText(schema, builder.GetBufferPointer(), &text);
  };
  write(SchemaOf(name));
  return text;
}

// Returns the fields of `text` that `other` lacks, or has with another value.
std::string FieldsBeside(const std::string& text, const std::string& other) {
  std::string fields;
  for (const std::string_view line : Base::Split(text, "\n")) {
    if (other.find(line) == other.npos) fields += Base::Trim(line);
  }
  return fields;
}

template <class View, class Table>
void Compare(const Data::DataRoot& dataRoot, const typename Table::NativeTableType& record,
             Differences& differences) {
  const std::string name = std::string(View::TypeName) + " " + std::to_string(record.Id);
  const View* const known = dataRoot.Records<View>().Find(record.Id);
  if (!known) return differences.push_back(name + " is missing at the client");
  typename Table::NativeTableType own;
  flatbuffers::GetRoot<Table>(known->ByteBuffer().data())->UnPackTo(&own);
  if (own == record) return;
  const std::string client = TextOf<Table>(own, View::TypeName);
  const std::string server = TextOf<Table>(record, View::TypeName);
  differences.push_back(name + ": the client has " + FieldsBeside(client, server) +
                        " and the server " + FieldsBeside(server, client));
}

bool IsToldIn(std::string_view language, const ServiceLocator& services) {
  return language == Data::CodeOf(services.LanguageManager()->Language());
}

}  // namespace

bool DoesServerKnowLanguage(const ServiceLocator& services, const std::filesystem::path& folder) {
  const auto account = FindAccount(folder, services.PlayerProfile()->PlayerID());
  return account && IsToldIn(account->Language, services);
}

Differences CompareBooks(const ServiceLocator& services, const std::filesystem::path& folder) {
  const Data::DataRoot& dataRoot = *services.DataRoot();
  const auto account = FindAccount(folder, services.PlayerProfile()->PlayerID());
  if (!account) return {"the server doesn't know the player"};
  // In letters to the player, the server stores translation tags, but the client has translated
  // texts. They can only be compared if the server knows the current language.
  if (!IsToldIn(account->Language, services)) account->Messages.clear();
  for (const auto& letter : account->Messages) {
    for (std::string* const text : {&letter->Title, &letter->Sender, &letter->Contents})
      *text = services.Localization()->TryTranslate(*text, false).value_or(*text);
  }
  Differences differences;
  Compare<Tables::Player, Records::Player>(dataRoot, *account->Player, differences);
#define COMPARE(List, Name)                \
  for (const auto& record : account->List) \
    Compare<Tables::Name, Records::Name>(dataRoot, *record, differences);
  COMPARE(Heroes, PlayerHeroRef)
  COMPARE(Items, PlayerItemRef)
  COMPARE(Quests, PlayerQuestRef)
  COMPARE(Missions, PlayerMissionRef)
  COMPARE(Milestones, PlayerMilestoneRef)
  COMPARE(Levels, PlayerLevelRef)
  COMPARE(Tutorials, PlayerTutorialRef)
  COMPARE(Events, PlayerEventRef)
  COMPARE(Messages, PlayerMessageRef)
  COMPARE(Friends, PlayerFriendRef)
  COMPARE(ArenaDays, PlayerPvpRef)
  COMPARE(Offers, PlayerOfferRef)
  COMPARE(ShopRows, PlayerShopRowRef)
  COMPARE(AwaitingRewards, PlayerAwaitingRewardRef)
#undef COMPARE
  return differences;
}

}  // namespace Robot

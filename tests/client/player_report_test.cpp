/*
 * Checks that the player report is the same whichever table arrives last. The tables of a started
 * game are copied once and then replayed into fresh model services, with all tables of one name
 * held back. A first report is made without them, and a second one after they have arrived. A
 * value that was computed too early and kept would make the second report differ.
 */
#include "client/player_report.h"

#include <gtest/gtest.h>

#include <set>

#include "data/tables/catalogue.h"
#include "tests/support/application/running_game.h"
#include "tests/support/model/model_services.h"

namespace Brannick {
namespace {

// Owns a copy of the bytes, so it outlives the game that it was taken from.
struct ReceivedTable {
  std::string_view Name;
  std::vector<uint8_t> Bytes;
};
using ReceivedTables = std::vector<ReceivedTable>;

// Returns all tables of the data root.
template <class... Roots, class... Records>
ReceivedTables AllOf(const Data::DataRoot& dataRoot, std::type_identity<std::tuple<Roots...>>,
                     std::type_identity<std::tuple<Records...>>) {
  ReceivedTables all;
  const auto add = [&]<class Table>(const Table& table) {
    const auto bytes = table.ByteBuffer();
    // Empty tables are left out, so only tables with content are replayed.
    if (!bytes.empty()) all.push_back({Table::TypeName, {bytes.begin(), bytes.end()}});
  };
  const auto addRecords = [&](const auto& records) {
    for (const auto& [id, record] : records)
      add(record);
  };
  (add(dataRoot.Table<Roots>()), ...);
  (addRecords(dataRoot.Records<Records>()), ...);
  return all;
}

// Stores all chosen tables before a single notification, so listeners never see half of them.
void Receive(Data::DataRoot& dataRoot, const ReceivedTables& tables, const auto& isMeant) {
  std::vector<DataUpdatedNotification> stored;
  for (const ReceivedTable& table : tables) {
    if (!isMeant(table)) continue;
    dataRoot.Store(table.Name, table.Bytes);
    stored.push_back({std::string(table.Name), {}, false});
  }
  dataRoot.NotifyDataUpdated(stored);
}

// The report must not contain values that were computed before the last table arrived.
TEST(PlayerReportTest, DoesntDependOnTheTableThatComesLast) {
  ReceivedTables tables;
  {
    RunningGame game;
    ASSERT_TRUE(game.Start());
    tables = AllOf(*game.Services()->DataRoot(), std::type_identity<Tables::RootTables>(),
                   std::type_identity<Tables::RecordTables>());
  }
  const auto reportWithLast = [&](std::string_view last) {
    ModelServices game;
    Receive(game.DataRoot, tables, [&](const auto& table) { return table.Name != last; });
    // The result is dropped on purpose. This call makes the model compute its values while the
    // last table is missing.
    Client::ReportPlayer(game.Services);
    Receive(game.DataRoot, tables, [&](const auto& table) { return table.Name == last; });
    return Client::ReportPlayer(game.Services);
  };
  // Many records share one table name. The set tries each name once, with all its records held
  // back together.
  std::set<std::string_view> names;
  for (const ReceivedTable& table : tables)
    names.insert(table.Name);
  const std::string expected = reportWithLast("");
  for (const std::string_view name : names)
    EXPECT_EQ(reportWithLast(name), expected) << name;
}

}  // namespace
}  // namespace Brannick

/*
 * Checks how DataRoot stores tables and how the array and dictionary caches turn their rows into
 * lasting objects. Tables are written as text, stored as bytes and then announced, and the
 * announcement is what reaches the caches. The tests then compare values and object identity
 * across successive tables.
 */
#include "data/root/data_root.h"

#include <gmock/gmock.h>

#include "data/root/data_cache.h"
#include "data/tables/catalogue.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Data {
namespace {

using testing::ElementsAre;

// Stores a table in the same way as an answer of the server.
template <class Table>
void Receive(DataRoot& dataRoot, const std::string& text) {
  // A failed ASSERT returns from this helper only, so the notification is skipped but the calling
  // test runs on.
  ASSERT_TRUE(dataRoot.Store(Table::TypeName, WrittenBytes<Table>(text)));
  dataRoot.NotifyDataUpdated({{std::string(Table::TypeName), {}, false}});
}

TEST(DataRoot, KeepsTheLastTableAndStoresRecordsById) {
  DataRoot dataRoot;
  EXPECT_EQ(dataRoot.WorldState().ServerTimestamp(), 0);
  EXPECT_EQ(dataRoot.StaticHeroes().Collection().size(), 0U);

  Receive<Tables::WorldState>(dataRoot, "{ServerTimestamp: 5}");
  // Taken by value, so the next table must not change it: it still reads 5 when the root reads 6.
  const Tables::WorldState old = dataRoot.WorldState();
  Receive<Tables::WorldState>(dataRoot, "{ServerTimestamp: 6}");
  EXPECT_EQ(old.ServerTimestamp(), 5);
  EXPECT_EQ(dataRoot.WorldState().ServerTimestamp(), 6);

  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 7, Level: 1}");
  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 8, Level: 2}");
  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 7, Level: 3}");
  // Three records arrive under two ids, so the second record for 7 replaces the first and its
  // level goes from 1 to 3.
  ASSERT_EQ(dataRoot.PlayerHeroRefDict().size(), 2U);
  EXPECT_EQ(dataRoot.PlayerHeroRefDict().Get(7).Level(), 3);

  EXPECT_FALSE(dataRoot.Store("NoSuchTable", {}));
  const std::vector<uint8_t> broken = {200, 0, 0, 0, 1};
  // A table that fails to parse must leave the stored one in place, so the timestamp is still 6
  // afterwards.
  EXPECT_THROW(dataRoot.Store("WorldState", broken), Tables::DataParsingException);
  EXPECT_EQ(dataRoot.WorldState().ServerTimestamp(), 6);
}

class Named {
 public:
  // One overload per row type lets both caches below build the same class.
  void UpdateData(DataRoot&, const Tables::StaticHeroEntity& row) { Row = row; }
  void UpdateData(DataRoot&, const Tables::PlayerHeroRef& row) { Level = row.Level(); }
  Tables::StaticHeroEntity Row;
  int Level = 0;
};

struct Templates final
    : ArrayDataCache<Tables::StaticHeroes, Named, &Tables::StaticHeroEntity::Id> {
  using ArrayDataCache::ArrayDataCache;
  void OnCacheInvalidated() override { ++Invalidations; }
  int Invalidations = 0;
};

struct Heroes final : DictionaryDataCache<Tables::PlayerHeroRef, Named> {
  using DictionaryDataCache::DictionaryDataCache;
  bool ShouldSkipDataObject(const Tables::PlayerHeroRef& hero) const override {
    return hero.IsDeleted();
  }
};

// Reads a cache after each change, as screens do.
struct Screen : Base::Living {
  explicit Screen(Templates& templates) : Cache(templates) {
    templates.DataUpdatedEvent.SubscribeOnceAsWeak({this, &Screen::Refresh});
  }
  // Reads the cache inside the event, so each entry in Seen is the size at that update.
  void Refresh(const Ostrel::Core::EventArgs&) { Seen.push_back(Cache.Data().size()); }
  Templates& Cache;
  std::vector<size_t> Seen;
};

TEST(ArrayDataCache, FollowsChangedTablesAndKeepsItsObjects) {
  DataRoot dataRoot;
  Templates templates(dataRoot, {"StaticItems"});
  // Subscribes before the first table arrives, and being declared after the cache it is destroyed
  // before it.
  Screen screen(templates);
  Receive<Tables::StaticHeroes>(dataRoot, "{Collection: [{Id: 2}, {Id: 1, Speed: 1}]}");
  const auto first = templates.Find(1);
  ASSERT_TRUE(first);

  Receive<Tables::StaticHeroes>(dataRoot, "{Collection: [{Id: 3}, {Id: 1, Speed: 4}]}");
  // Id 2 is absent from the second table but its object stays, so ids 2 and 1 plus the new 3 give
  // a size of 3.
  EXPECT_THAT(screen.Seen, ElementsAre(2, 3));
  EXPECT_EQ(templates.Find(1), first);
  EXPECT_EQ(first->Row.Speed(), 4);
  std::vector<int> order;
  for (const auto& [id, hero] : templates.Data())
    order.push_back(id);
  EXPECT_THAT(order, ElementsAre(2, 1, 3));

  Receive<Tables::WorldState>(dataRoot, "{}");
  EXPECT_TRUE(templates.IsCacheValid());
  Receive<Tables::StaticItems>(dataRoot, "{}");
  EXPECT_FALSE(templates.IsCacheValid());
  // Two hero tables and one StaticItems table count; WorldState is not a source of this cache.
  EXPECT_EQ(templates.Invalidations, 3);
  EXPECT_EQ(screen.Seen.size(), 2U);
}

TEST(DictionaryDataCache, LeavesOutDeletedRecords) {
  DataRoot dataRoot;
  Heroes heroes(dataRoot);
  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 7, Level: 3}");
  const auto hero = heroes.Find(7);
  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 7, IsDeleted: true}");
  EXPECT_FALSE(heroes.Find(7));
  EXPECT_EQ(hero->Level, 3);
  Receive<Tables::PlayerHeroRef>(dataRoot, "{Id: 7, Level: 4}");
  // The record returns as a new object, while the held one kept level 3.
  EXPECT_NE(heroes.Find(7), hero);
}

}  // namespace
}  // namespace Brannick::Data

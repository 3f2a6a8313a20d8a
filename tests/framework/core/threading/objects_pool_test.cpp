#include "framework/core/threading/objects_pool.h"

#include <gtest/gtest.h>

#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Core::Utils {
namespace {

struct Item {
  std::string Name() const { return "item " + std::to_string(Number); }
  int Number = 0;
  bool IsUsable = true;
};
using Handle = std::shared_ptr<Item>;
using Lines = IOstrelLogger::Lines;

struct ObjectsPoolTest : testing::Test {
  Handle Create() { return std::make_shared<Item>(Item{++Created}); }

  int Created = 0;
  std::vector<int> Destroyed;
  std::shared_ptr<RecordingLogger> Logger = std::make_shared<RecordingLogger>();
  ObjectsPool<Handle> Pool{Logger, [this] { return Create(); },
                           [this](const Handle& item) { Destroyed.push_back(item->Number); },
                           [](const Handle& item) { return item && item->IsUsable; }};
};

TEST_F(ObjectsPoolTest, HandsOutTheObjectThatWasReturnedLast) {
  const Handle first = Pool.GetOrCreate();
  const Handle second = Pool.GetOrCreate();
  Pool.Return(first);
  Pool.Return(second);
  EXPECT_EQ(Pool.GetOrCreate(), second);
  EXPECT_EQ(Pool.GetDispatchedObjects(), std::vector{second});
  second->IsUsable = false;
  first->IsUsable = false;  // as if it had been destroyed while it was in the pool
  EXPECT_EQ(Pool.GetOrCreate()->Number, 3);
  EXPECT_EQ(Logger->TakeLines(), Lines());
}

TEST_F(ObjectsPoolTest, LogsMisuseAndContinues) {
  const Handle item = Pool.GetOrCreate();
  Pool.Return(item);
  Pool.Return(item);
  EXPECT_EQ(Pool.FreeItemsCount(), 1u);
  Pool.Return(std::make_shared<Item>());
  EXPECT_EQ(Pool.FreeItemsCount(), 2u);
  Pool.Return(nullptr);
  EXPECT_EQ(Logger->TakeLines(), (Lines{"Error: Cannot return item to pool: already returned",
                                        "Error: Cannot find object in dispatched objects",
                                        "Error: Trying to return invalid object"}));

  ObjectsPool<Handle> empty(Logger);
  EXPECT_EQ(empty.GetOrCreate(), nullptr);
  EXPECT_EQ(empty.WarmUp(3), 0u);
  EXPECT_EQ(Logger->TakeLines().size(), 3u);
}

TEST_F(ObjectsPoolTest, TrimsAndClears) {
  EXPECT_EQ(Pool.WarmUp(5), 5u);
  Pool.TrimFreeInstancesToValue(2);
  Pool.TrimFreeInstancesToValue(2);
  EXPECT_EQ(Destroyed, (std::vector{5, 4, 3}));
  EXPECT_EQ(Logger->TakeLines(), Lines{"Info: Trimmed object with name: item 5. Trimmed count: 3"});

  Pool.GetOrCreate();
  Pool.ClearAll();
  EXPECT_EQ(Destroyed, (std::vector{5, 4, 3, 2, 1}));
  EXPECT_EQ(Pool.FreeItemsCount() + Pool.DispatchedItemsCount(), 0u);
}

}  // namespace
}  // namespace Ostrel::Core::Utils

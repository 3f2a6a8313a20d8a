#include "framework/core/engine/prefab_pool.h"

#include <gtest/gtest.h>

#include "framework/core/engine/prefabs_pools.h"
#include "platform/frame/runtime.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic {
namespace {

using Platform::GameObject;
using Lines = Core::IOstrelLogger::Lines;

class PrefabPoolTest : public testing::Test {
 protected:
  std::shared_ptr<IPrefabPool> MakePool() {
    const auto pool = _pools.InstantiatePool(&_template, &_poolParent, "cards");
    _logger->TakeLines();
    return pool;
  }

  Platform::Runtime _runtime;
  GameObject& _template = GameObject::Create("card");
  GameObject& _poolParent = GameObject::Create("pool");
  GameObject& _list = GameObject::Create("list");
  const std::shared_ptr<Core::RecordingLogger> _logger = std::make_shared<Core::RecordingLogger>();
  PrefabsPools _pools{_logger, std::make_shared<ResourceManager>()};
};

TEST_F(PrefabPoolTest, EachTemplateHasOnePool) {
  const std::string id = std::to_string(_template.InstanceId());
  const auto pool = _pools.InstantiatePool(&_template, &_poolParent, "cards");
  EXPECT_EQ(_logger->TakeLines(),
            (Lines{"Info: initializing prefab pool, id " + id, "Info: not initialized pool"}));
  EXPECT_EQ(_pools.InstantiatePool(&_template, nullptr, "others"), pool);
  EXPECT_EQ(_logger->TakeLines(), Lines{"Info: prefabs pool already initialized"});
  EXPECT_EQ(pool->Name(), "cards");
  EXPECT_EQ(_pools.InstantiatePool(nullptr, &_poolParent, "none"), nullptr);
}

TEST_F(PrefabPoolTest, ReturnedCopiesAreHiddenAndReused) {
  const auto pool = MakePool();
  GameObject* const card = pool->GetOrCreate(&_list);
  EXPECT_TRUE(card->IsActive());
  EXPECT_EQ(card->Parent(), &_list);
  pool->Return(card);
  EXPECT_FALSE(card->IsActive());
  EXPECT_EQ(card->Parent(), &_poolParent);
  EXPECT_EQ(pool->GetOrCreate(nullptr), card);
  EXPECT_EQ(card->Parent(), &_poolParent);
  EXPECT_FALSE(card->IsActive()) << "callers activate the object themselves";
}

TEST_F(PrefabPoolTest, WarmUpFillsUpToTheAmount) {
  const auto pool = MakePool();
  GameObject* const first = pool->GetOrCreate(nullptr);
  GameObject* const second = pool->GetOrCreate(nullptr);
  pool->GetOrCreate(nullptr);
  pool->Return(first);
  pool->Return(second);
  pool->WarmUp(5);
  pool->WarmUp(3);
  pool->WarmUp(0);
  EXPECT_EQ(_logger->TakeLines(),
            (Lines{"Info: warm up pool, amount: 2 (current:3)",
                   "Info: skipping warm up amount 3, objects already created, free=4 "
                   "dispatched=1"}));
  EXPECT_EQ(_poolParent.ChildCount(), 5);
  EXPECT_FALSE(_poolParent.Child(4).IsActive());
  for (int i = 0; i < 4; ++i)
    EXPECT_FALSE(pool->GetOrCreate(nullptr)->IsActive());
  EXPECT_TRUE(pool->GetOrCreate(nullptr)->IsActive());

  pool->ReturnAll();
  pool->DestroyFreeInstancesToValue(1);
  _runtime.Step(0.1);
  EXPECT_EQ(_poolParent.ChildCount(), 1);
}

TEST_F(PrefabPoolTest, DestroyedObjectsAreNotHandedOut) {
  const auto pool = MakePool();
  GameObject* const card = pool->GetOrCreate(nullptr);
  pool->Return(card);
  Platform::Destroy(card);
  EXPECT_NE(pool->GetOrCreate(nullptr), card);

  Platform::Destroy(&_template);
  _runtime.Step(0.1);
  _logger->TakeLines();
  EXPECT_EQ(pool->GetOrCreate(nullptr), nullptr);
  EXPECT_EQ(_logger->TakeLines(),
            Lines{"Warning: Can't get or create instance from pool id: " +
                  std::to_string(pool->ID()) + " because returned instance is null"});
}

TEST_F(PrefabPoolTest, ADestroyedPoolCanBeReplaced) {
  const auto pool = MakePool();
  int destroyed = 0;
  pool->SetOnDestroyPoolAction([&] { ++destroyed; });
  pool->GetOrCreate(&_list);
  EXPECT_EQ(pool->GetDispatchedObjects().size(), 1);
  pool->DestroyPool();
  _runtime.Step(0.1);
  EXPECT_EQ(_list.ChildCount(), 0);

  const auto next = MakePool();
  EXPECT_NE(next, pool);
  pool->DestroyPool();
  EXPECT_EQ(destroyed, 1);
  EXPECT_EQ(MakePool(), next) << "destroying the old pool again must not affect the new one";
}

TEST_F(PrefabPoolTest, MayBeReleasedDuringItsDestruction) {
  auto pools = std::make_unique<PrefabsPools>(_logger, std::make_shared<ResourceManager>());
  auto pool = pools->InstantiatePool(&_template, &_poolParent, "cards");
  const std::string id = std::to_string(pool->ID());
  pools.reset();
  _logger->TakeLines();
  pool->SetOnDestroyPoolAction([&] { pool.reset(); });
  pool->DestroyPool();
  EXPECT_EQ(_logger->TakeLines(), Lines{"Info: destroying pool id: " + id});
}

// Returns its copies to the pool when it is destroyed, as lists do.
class ListOfCards : public Platform::Component {
 public:
  void OnDestroyed() override { Pool->ReturnAll(); }
  std::shared_ptr<IPrefabPool> Pool;
};

TEST_F(PrefabPoolTest, AListCanReturnItsCopiesDuringItsDestruction) {
  const auto pool = MakePool();
  _list.Add<ListOfCards>().Pool = pool;
  pool->GetOrCreate(&_list);
  pool->GetOrCreate(&_list);
  Platform::Destroy(&_list);
  _runtime.Step(0.1);
  EXPECT_EQ(_poolParent.ChildCount(), 2);
  EXPECT_TRUE(pool->GetOrCreate(nullptr));
}

TEST_F(PrefabPoolTest, WithoutATemplateThePoolIsUnusable) {
  PrefabPool pool(nullptr, nullptr, _logger, nullptr, nullptr, "none");
  EXPECT_FALSE(pool.IsValid());
  EXPECT_EQ(pool.GetOrCreate(nullptr), nullptr);
  pool.WarmUp(1);
  pool.DestroyFreeInstancesToValue(0);
  pool.ReturnAll();
  EXPECT_EQ(_logger->TakeLines(),
            (Lines{"Warning: Can't get or create instance from pool id: 0 because _pool is null",
                   "Warning: cannot warmup pool, ObjectPool is null",
                   "Warning: cannot destroy free instances to value, because ObjectPool is null"}));
}

}  // namespace
}  // namespace Ostrel::Vantic

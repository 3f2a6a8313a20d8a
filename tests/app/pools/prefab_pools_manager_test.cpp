/*
 * Tests how pools are looked up, created, unloaded and shared. The scene configures one pool,
 * "cards", which two spawners use by name, while the "Other" template has no configured pool and
 * gets a temporary one on request. The tests follow copies as they leave a pool and return to it,
 * and read the log for the errors expected on the way.
 */
#include "ui/toolkit/pools/prefab_pools_manager.h"

#include <gmock/gmock.h>

#include "framework/core/engine/prefab_pool.h"
#include "platform/content/content.h"
#include "tests/support/app/screen_test.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {
namespace {

using testing::Contains;
using testing::IsSupersetOf;

class PrefabPoolsManagerTest : public ScreenTest {
 protected:
  // Both spawners have no template of their own, so their copies come from the pool named in
  // SharedPrefabPoolName. Each has its own "Row" as the place for them.
  Platform::GameObject& _scene = Platform::ReadObject(R"(
    object "Scene" {
      PrefabPoolsManager {
        _initOnAwake: false
        _rootForPools: "./Waiting"
        _poolConfigs: [{ PoolName: "cards" Template: "./Card" WarmUpCount: 2 }]
      }
      PrefabPoolsManagerService {}
      object "Waiting" {}
      object "Card" { active: false }
      object "Other" { active: false }
      object "Left" {
        TemplateSpawner {}
        TemplateSpawnerHelper { _config: { SharedPrefabPoolName: "cards" RowsTransforms: ["./Row"] Template: none } }
        object "Row" {}
      }
      object "Right" {
        TemplateSpawner {}
        TemplateSpawnerHelper { _config: { SharedPrefabPoolName: "cards" RowsTransforms: ["./Row"] Template: none } }
        object "Row" {}
      }
    })",
                                                      "pools");
  // Must stay below _scene, because members are initialized in the order of their declaration and
  // this one reads _scene.
  PrefabPoolsManager& _manager = *_scene.Get<PrefabPoolsManager>();
};

TEST_F(PrefabPoolsManagerTest, FindsPoolsByNameAndCreatesOthersForTemplates) {
  const auto cards = _manager.GetPool("cards");
  ASSERT_TRUE(cards);
  // Asking with a configured template finds the pool of that configuration, whatever count is
  // passed, instead of creating a second one.
  EXPECT_EQ(_manager.GetPool(_scene.FindChild("Card"), 5), cards);
  const auto other = _manager.GetPool(_scene.FindChild("Other"), 0);
  EXPECT_EQ(other->Name(), "TEMPORARY_Other");
  EXPECT_EQ(_manager.GetPool(_scene.FindChild("Other"), 0), other);

  // One copy in use is enough to keep the temporary pool alive when unused assets are unloaded.
  // Taking the log lines first ensures that the error below comes from this unload.
  Platform::GameObject* const used = other->GetOrCreate(&_scene);
  Logger->TakeLines();
  _manager.UnloadUnusedAssets();
  EXPECT_THAT(Logger->TakeLines(),
              Contains("Error: Pool with name: TEMPORARY_Other is still in use. PrefabPoolsManager "
                       "can't destroy it because there are dispatched objects: 1"));
  // With its last copy returned, the pool can be destroyed, so looking it up by name now gives
  // null and logs an error.
  other->Return(used);
  _manager.UnloadUnusedAssets();
  EXPECT_FALSE(_manager.GetPool("TEMPORARY_Other"));
  EXPECT_FALSE(_manager.GetPool(""));
  EXPECT_THAT(Logger->TakeLines(),
              IsSupersetOf({"Error: Can't find pool with name: TEMPORARY_Other",
                            "Error: cannot get prefabs pool with empty name"}));
  EXPECT_EQ(_manager.GetPool("cards"), cards) << "it belongs to the scene";
}

TEST_F(PrefabPoolsManagerTest, SpawnersOfOnePoolKeepTheirOwnCopies) {
  auto& left = *_scene.FindChild("Left")->Get<TemplateSpawnerHelper>();
  auto& right = *_scene.FindChild("Right")->Get<TemplateSpawnerHelper>();
  // Five copies are dispatched, and clearing the left spawner returns its two, which leaves 3. The
  // count alone wouldn't show whose copies went back, so the loop also checks that the right
  // spawner's are still active and below it.
  left.Spawn(2);
  right.Spawn(3);
  left.Clear();
  EXPECT_EQ(_manager.GetPool("cards")->GetDispatchedObjects().size(), 3U);
  for (const auto& copy : right.Spawner().GetAllSpawnedObjects())
    EXPECT_TRUE(copy->IsActiveInHierarchy() && copy->IsBelow(right.Object()));
}

}  // namespace
}  // namespace Brannick::Ui

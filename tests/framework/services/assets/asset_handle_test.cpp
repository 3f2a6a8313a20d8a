/*
 * Checks the life of an asset handle: it starts with one reference, accepts a resource once, tells
 * its listeners, and gives the resource back when the last reference goes. The fixture makes
 * handles that share a recording logger and an inactive holder object, and a counting resource
 * shows how often it was given back. Further tests cover scene objects copied from templates, the
 * replacement of an asset by a better file, and the guard that ties a reference to a game object.
 */
#include "framework/services/assets/asset_handle.h"

#include <gtest/gtest.h>

#include "framework/services/assets/asset_destroy_guard.h"
#include "platform/content/content.h"
#include "platform/effects/texture.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::GameObject;
using Platform::Sprite;
using Platform::Template;

// Counts the releases, so that a test can tell a missing release from a double one. Get still
// returns the asset after a release, so if a released handle is empty, the handle itself has seen
// to that.
struct CountingResource final : IAssetResource {
  explicit CountingResource(std::shared_ptr<Platform::Asset> asset) : Asset(std::move(asset)) {}
  std::shared_ptr<Platform::Asset> Get() const override { return Asset; }
  void Release() override { ++Releases; }

  const std::shared_ptr<Platform::Asset> Asset;
  int Releases = 0;
};

struct AssetHandleTest : testing::Test {
  std::shared_ptr<AssetHandle> Make(uint64_t id = 7) {
    return std::make_shared<AssetHandle>(Logger, AssetInfo(id, "a.png"), &Holder);
  }
  static std::shared_ptr<CountingResource> Hold(std::shared_ptr<Platform::Asset> asset) {
    return std::make_shared<CountingResource>(std::move(asset));
  }

  Platform::Runtime Runtime;
  // Created inactive, so that the copies placed under it stay inactive too.
  GameObject& Holder = GameObject::Create("holder", nullptr, false);
  const std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  const std::shared_ptr<Sprite> Picture = std::make_shared<Sprite>();
  // Make uses Logger and Holder. Members are initialised in the order of their declaration, so
  // Handle must stay below both.
  const std::shared_ptr<AssetHandle> Handle = Make();
  const std::shared_ptr<Template> Card = Template::Read("object \"Card\" {}", "Card");
};

TEST_F(AssetHandleTest, CompletesOnceAndNotifiesListeners) {
  int calls = 0;
  const AssetHandle::Handler count([&](AssetHandle&) { ++calls; });
  // The same handler is added twice and removed once. Each subscription counts, so 2 - 1 = 1 call
  // is left.
  Handle->OnCompleted(count);
  Handle->OnCompleted(count);
  Handle->Unsubscribe(count);
  Handle->StartLoading();
  Handle->SetResource(Hold(Picture), AssetSource::Remote);
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(Handle->IsLoading());
  Handle->OnCompleted(count);
  EXPECT_EQ(calls, 2) << "a completed handle calls the listener at once";

  Logger->TakeLines();
  // The second resource is refused with an error: the first picture stays, and the listeners
  // aren't called again.
  Handle->SetResource(Hold(nullptr), AssetSource::Cache);
  EXPECT_THAT(
      Logger->TakeLines(),
      testing::ElementsAre(testing::StartsWith("Error: cannot set resource more than once")));
  EXPECT_EQ(Handle->GetAsset<Sprite>(), Picture);
  EXPECT_EQ(Handle->GetAsset<Template>(), nullptr);
  EXPECT_EQ(calls, 2);
}

TEST_F(AssetHandleTest, TheLastReferenceFreesTheAsset) {
  const auto resource = Hold(Picture);
  Handle->SetResource(resource, AssetSource::Remote);
  // The references go 1, 2, 1, 0, and the resource is given back at the step to 0.
  EXPECT_TRUE(Handle->Retain());
  Handle->Release();
  EXPECT_FALSE(Handle->IsReleased());
  EXPECT_EQ(resource->Releases, 0);
  Handle->Release();
  EXPECT_TRUE(Handle->IsReleased());
  EXPECT_EQ(resource->Releases, 1);
  EXPECT_FALSE(Handle->HasAsset<Sprite>());
  // At 0 the handle is finished: another Release doesn't take the count below 0, and Retain can't
  // revive the handle.
  Handle->Release();
  EXPECT_FALSE(Handle->Retain());
  EXPECT_EQ(Handle->ReferenceCount(), 0);

  const auto other = Make();
  other->Retain();
  // Two references are still held here, but ForceRelease doesn't wait for them. The count of -1
  // differs from the 0 that an ordinary release ends with.
  other->ForceRelease();
  EXPECT_TRUE(other->IsReleased());
  EXPECT_EQ(other->ReferenceCount(), -1);
}

TEST_F(AssetHandleTest, AResourceThatArrivesAfterTheReleaseIsFreedAtOnce) {
  bool isTold = false;
  Handle->OnCompleted([&](AssetHandle&) { isTold = true; });
  Handle->Release();
  const auto resource = Hold(Picture);
  // No user is left who could release the resource later, so SetResource has to do it. The handle
  // still counts as completed, but its listener isn't called.
  Handle->SetResource(resource, AssetSource::Remote);
  EXPECT_TRUE(Handle->IsCompleted());
  EXPECT_EQ(resource->Releases, 1);
  EXPECT_FALSE(isTold);
}

TEST_F(AssetHandleTest, ListenersMayReleaseAndDestroyTheHandle) {
  auto handle = Make();
  const std::weak_ptr<AssetHandle> life = handle;
  int calls = 0;
  // Drops the last shared pointer while SetResource is still running. The second listener uses the
  // handle after that, so SetResource itself must keep it alive until both have been called. This
  // listener adds 1, and the other adds 1 because it sees the release, which makes 2.
  handle->OnCompleted([&](AssetHandle& each) {
    ++calls;
    each.Release();
    handle = nullptr;
  });
  handle->OnCompleted([&](AssetHandle& each) { calls += each.IsReleased(); });
  handle.get()->SetResource(Hold(Picture), AssetSource::Remote);
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(life.expired());
}

TEST_F(AssetHandleTest, ACopyOfASceneObjectIsInactiveUntilItIsMoved) {
  const auto resource = Hold(Card);
  Handle->SetResource(resource, AssetSource::Remote);
  // The file holds a template, which counts as a scene object too because the handle can make a
  // copy of it.
  EXPECT_TRUE(Handle->HasAsset<GameObject>());
  EXPECT_FALSE(Handle->HasAsset<Sprite>());
  GameObject* const card = Handle->GetAsset<GameObject>();
  ASSERT_NE(card, nullptr);
  EXPECT_EQ(resource->Releases, 1) << "the file is released after the object was copied";
  EXPECT_EQ(card->Parent(), &Holder);
  EXPECT_FALSE(card->IsActiveInHierarchy());
  GameObject& screen = GameObject::Create("screen");
  EXPECT_EQ(Handle->GetAsset<GameObject>(&screen), card) << "each call returns the same copy";
  EXPECT_EQ(Handle->GetAsset<Template>(), Card)
      << "the template is for users who create their own copies";

  // Turns false once the object is gone. The copy was never moved, so it still belongs to the
  // asset handle and is destroyed with it. The step lets the destruction take effect.
  const Platform::Handle<GameObject> life(card);
  Handle->Release();
  Runtime.Step(0.1);
  EXPECT_FALSE(life);

  const auto other = Make();
  other->SetResource(Hold(Card), AssetSource::Remote);
  const Platform::Handle<GameObject> moved(other->GetAsset<GameObject>());
  // Moving the copy out of the holder hands it over to the game: it becomes active and outlives
  // the asset handle.
  moved->SetParent(&screen);
  EXPECT_TRUE(moved->IsActiveInHierarchy());
  other->Release();
  Runtime.Step(0.1);
  EXPECT_TRUE(moved) << "an object that was moved is kept";
}

TEST_F(AssetHandleTest, ABetterFileReplacesTheAsset) {
  const auto old = Hold(Picture);
  const auto better = std::make_shared<Sprite>();
  std::vector<std::string> calls;
  Handle->SetResource(old, AssetSource::Stream);
  // Listeners for caches are called before the others, and both kinds already see the new asset.
  Handle->OnCacheUpdate([&](AssetHandle& updated) {
    calls.push_back(updated.GetAsset<Sprite>() == better ? "cache" : "wrong");
  });
  Handle->OnUpdated([&](AssetHandle& updated) {
    calls.push_back(updated.GetAsset<Sprite>() == better ? "updated" : "wrong");
  });
  const auto fresh = Make();
  fresh->SetResource(Hold(better), AssetSource::Remote);
  // The handle takes over the new asset, gives back the old resource, and uses up the handle that
  // brought the file.
  Handle->UpdateResource(*fresh);
  EXPECT_EQ(calls, (std::vector<std::string>{"cache", "updated"}));
  EXPECT_EQ(old->Releases, 1);
  EXPECT_TRUE(fresh->IsReleased());
  EXPECT_EQ(Handle->GetAsset<Sprite>(), better);

  const auto late = Make();
  late->SetResource(Hold(Picture), AssetSource::Remote);
  Handle->Release();
  // The late file can't be shown any more and is released, but the caches still hear of it, so the
  // calls grow from 2 to 3. Only their number is checked.
  Handle->UpdateResource(*late);
  EXPECT_TRUE(late->IsReleased());
  EXPECT_EQ(calls.size(), 3) << "a released handle only notifies the caches";
}

TEST_F(AssetHandleTest, SwitchesOnlyToFilesWithTheSameId) {
  // The handle was made with ID 7, so another name for 7 is accepted, while 8 is refused and
  // leaves the name as it was.
  Handle->ChangeAssetToLoad({7, "b.png"});
  EXPECT_EQ(Handle->Info().FileName, "b.png");
  Logger->TakeLines();
  Handle->ChangeAssetToLoad({8, "c.png"});
  EXPECT_EQ(Handle->Info().FileName, "b.png");
  EXPECT_THAT(Logger->TakeLines(),
              testing::ElementsAre(testing::StartsWith("Error: cannot change asset to load")));
}

TEST_F(AssetHandleTest, EachEmptyHandleIsNew) {
  const auto empty = AssetHandle::EmptyAssetHandle();
  EXPECT_TRUE(empty->IsCompleted());
  // If the empty handle were shared, this release would spoil it for the next user.
  empty->Release();
  EXPECT_FALSE(AssetHandle::EmptyAssetHandle()->IsReleased());
}

TEST_F(AssetHandleTest, AGuardReleasesItsAssetWhenItIsDestroyed) {
  const auto other = Make();
  GameObject& object = GameObject::Create("guarded");
  auto& guard = object.Add<AssetDestroyGuard>();
  // The guard takes over a reference and doesn't add one: the handle starts with 1, Retain makes
  // it 2, and SetHandle leaves it at 2. Setting the same handle again changes nothing, and setting
  // another one gives up the reference, which leaves 1.
  Handle->Retain();
  guard.SetHandle(Handle);
  guard.SetHandle(Handle);
  EXPECT_EQ(Handle->ReferenceCount(), 2);
  guard.SetHandle(other);
  EXPECT_EQ(Handle->ReferenceCount(), 1);
  Platform::Destroy(&object);

  // This object was never active, yet its guard must give up the last reference when the object is
  // destroyed.
  GameObject& asleep = GameObject::Create("never woke", nullptr, false);
  asleep.Add<AssetDestroyGuard>().SetHandle(Handle);
  Platform::Destroy(&asleep);
  Runtime.Step(0.1);
  EXPECT_TRUE(other->IsReleased());
  EXPECT_TRUE(Handle->IsReleased());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets

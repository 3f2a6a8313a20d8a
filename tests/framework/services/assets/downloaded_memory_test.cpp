#include "framework/services/assets/downloaded_memory.h"

#include <gtest/gtest.h>

#include "framework/services/assets/asset_bundle.h"
#include "tests/framework/services/assets/asset_world.h"
#include "tests/framework/services/assets/written_bundle.h"

namespace Ostrel::Vantic::Assets {
namespace {

TEST(DownloadedMemoryTest, AllUnpackedFilesShareOneLimit) {
  constexpr uint64_t all = 1 << 30;
  const Bytes picture = PictureOf(9, {});
  const Bytes bundle = WriteBundle({{"Card.tree", "object \"Card\" {}"}});

  auto others = TakeDownloadedMemory(all);
  EXPECT_FALSE(DecodeDownloadedPng(picture));
  EXPECT_THROW(AssetBundle{bundle}, std::runtime_error);
  others = nullptr;
  {
    const auto image = DecodeDownloadedPng(picture);
    EXPECT_TRUE(image);
    EXPECT_FALSE(TakeDownloadedMemory(all)) << "the picture still uses its memory";
  }
  {
    const AssetBundle open(bundle);
    EXPECT_FALSE(TakeDownloadedMemory(all)) << "the bundle still uses its memory";
  }
  EXPECT_TRUE(TakeDownloadedMemory(all));
  EXPECT_FALSE(TakeDownloadedMemory(~uint64_t{0}));
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets

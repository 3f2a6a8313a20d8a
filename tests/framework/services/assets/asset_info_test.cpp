/*
 * Checks what can be read from the name of an asset file: its type, the name without hashes, the
 * bundle name, the hash, and whether it is a plain name without a path. The functions work on
 * strings alone, so no files are needed.
 */
#include "framework/services/assets/asset_info.h"

#include <gtest/gtest.h>

namespace Ostrel::Vantic::Assets {
namespace {

using enum AssetInfo::AssetType;

// An underscore and 32 hexadecimal digits in lower case, the form in which a file name carries its
// hash.
const std::string hash = "_0123456789abcdef0123456789abcdef";

TEST(AssetInfoTest, TheEndOfTheNameDeterminesTheType) {
  // Capitals make no difference to the ending, but the dot is needed: "png" alone is Unknown.
  EXPECT_EQ(AssetInfo(1, "a.VANTIC3D").Type, Bundle);
  EXPECT_EQ(AssetInfo(1, "a.Png").Type, Png);
  EXPECT_EQ(AssetInfo(1, "a.bank").Type, SoundBank);
  EXPECT_EQ(AssetInfo(1, "png").Type, Unknown);
  EXPECT_EQ(AssetInfo(7, "a.png").ToString(), "ID:7\nFileName:a.png\nType:Png");
}

TEST(AssetInfoTest, SplitsFileNamesIntoTheirParts) {
  using namespace AssetNameRules;
  struct Case {
    std::string FileName, WithoutHash, BundleName, Hash;
  };
  const std::string digits = hash.substr(1);
  // Bundle names lose a prefix with a version of three or four numbers, even two versions in a
  // row, but "1.2" is too short for one. If there are two hashes, both are removed and GetHash
  // returns the first. Digits in capitals don't make a hash.
  const Case cases[] = {
      {"i_1.2.3.4_ui__home" + hash + ".vantic3d", "i_1.2.3.4_ui__home", "ui__home", digits},
      {"null_1.2.3_a_b.vantic3d", "null_1.2.3_a_b", "a_b", ""},
      {"1.2.3.4_5.6.7_a", "1.2.3.4_5.6.7_a", "a", ""},
      {"1.2_a", "1.2_a", "1.2_a", ""},
      {"a" + hash + "_b_ffffffffffffffffffffffffffffffff.png", "a_b.png", "b.png", digits},
      {"b_0123456789ABCDEF0123456789ABCDEF.png", "b_0123456789ABCDEF0123456789ABCDEF.png",
       "b_0123456789ABCDEF0123456789ABCDEF.png", ""},
      {"", "", "", ""},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(RemoveHashAndBundleSuffix(each.FileName), each.WithoutHash);
    EXPECT_EQ(GetAssetBundleName(each.FileName), each.BundleName);
    EXPECT_EQ(GetHash(each.FileName), each.Hash);
  }
}

TEST(AssetInfoTest, AcceptsOnlyPlainFileNames) {
  EXPECT_TRUE(AssetNameRules::IsPlainFileName("..a b.png"));
  for (const std::string name : {"", ".", "..", "a/b", "../a", "a\\b", "/a"})
    EXPECT_FALSE(AssetNameRules::IsPlainFileName(name)) << name;
  // The length is given because a C string would end at the zero byte and leave the plain name
  // "a".
  EXPECT_FALSE(AssetNameRules::IsPlainFileName(std::string_view("a\0b", 3)));
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets

#include <gtest/gtest.h>

#include <map>

#include "base/ordered_map.h"
#include "framework/core/utils/bitwise_utils.h"
#include "framework/core/utils/collections_extensions.h"
#include "framework/core/utils/crypto.h"
#include "framework/core/utils/gameplay_timer_data.h"
#include "framework/core/utils/notifying_read_only_dictionary.h"
#include "framework/core/utils/string_extensions.h"
#include "framework/core/utils/string_formatter.h"
#include "framework/core/utils/unit_test_detector.h"

namespace Ostrel::Core::Utils {
namespace {

TEST(BitwiseUtilsTest, ReadsAndChangesSingleBits) {
  EXPECT_TRUE(BitwiseUtils::GetBit(uint64_t{1} << 40, uint64_t{40}));
  EXPECT_FALSE(BitwiseUtils::GetBit(uint64_t{1} << 40, uint64_t{41}));
  EXPECT_TRUE(BitwiseUtils::GetBit(INT32_MIN, 31));
  EXPECT_TRUE(BitwiseUtils::GetBit(1, 32));
  EXPECT_EQ(BitwiseUtils::SetBit(0, 2, true), 0b100);
  EXPECT_EQ(BitwiseUtils::SetBit(0b100, 2, true), 0b100);
  EXPECT_EQ(BitwiseUtils::SetBit(0b110u, 2, false), 0b010u);
}

TEST(StringFormatterTest, FormatsBytes) {
  const struct {
    int64_t Value;
    int Digits;
    std::string Text;
  } cases[] = {{1023, 2, "1023"},
               {-1023, 2, "-1023"},
               {1536, 1, "1.5 kB"},
               {-2048, 0, "-2 kB"},
               {1048576, 2, "1 MB"},
               {int64_t{5} << 30, 0, "5 GB"},
               {int64_t{1} << 50, 0, "1024 TB"},
               {INT64_MIN, 0, "-8388608 TB"}};
  for (const auto& [value, digits, text] : cases) {
    EXPECT_EQ(StringFormatter::BytesToHumanReadable(value, digits), text);
  }
}

TEST(StringFormatterTest, RoundsHalvesToTheEvenNeighbour) {
  EXPECT_EQ(StringFormatter::Round(2.5f, 0), "2");
  EXPECT_EQ(StringFormatter::Round(3.5f, 0), "4");
  EXPECT_EQ(StringFormatter::Round(1.1f, 3), "1.1");
  EXPECT_EQ(StringFormatter::Round(-0.2f, 0), "0");
}

TEST(StringFormatterTest, FormatsHoursAndMinutes) {
  const std::map<int32_t, std::string> cases = {{3599, "00:59"},
                                                {36000, "10:00"},
                                                {-90, "00:01"},
                                                {360000, "100:00"},
                                                {INT32_MIN, "596523:14"}};
  for (const auto& [seconds, text] : cases) {
    EXPECT_EQ(StringFormatter::FormatHourMinutesFromSeconds(seconds), text);
  }
}

TEST(StringExtensionsTest, SafeFormatDescribesErrors) {
  EXPECT_EQ(StringExtensions::SafeFormat("{0} of {1}", {1, "ten"}), "1 of ten");
  EXPECT_EQ(StringExtensions::SafeFormat("{0} of {1}", {}), "{0} of {1}");
  const std::string text = StringExtensions::SafeFormat("{0} of {1}", {"one"});
  EXPECT_TRUE(text.starts_with("FormatException => ")) << text;
  EXPECT_TRUE(text.ends_with("\n\n msg:{0} of {1} args:one")) << text;
}

TEST(StringExtensionsTest, SplitsCamelCaseIntoWords) {
  const std::map<std::string, std::string> cases = {
      {"ShowPanel", "show_panel"}, {"showHUD", "show_h_u_d"}, {"a", "a"}, {"", ""}};
  for (const auto& [camelCase, words] : cases) {
    EXPECT_EQ(StringExtensions::ToUnderscore(camelCase), words);
  }
}

TEST(CryptoTest, ComputesDigests) {
  EXPECT_EQ(Crypto::GenerateMD5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Crypto::GenerateSHA1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  const std::vector<uint8_t> data = {'a', 'b', 'c'};
  const auto digest = Crypto::GenerateMD5ByteArray(data);
  EXPECT_EQ(digest[0], 0x90);
  EXPECT_TRUE(Crypto::IsMD5Machting(digest, data));
  EXPECT_FALSE(Crypto::IsMD5Machting(std::span(digest).first(15), data));
  EXPECT_FALSE(Crypto::IsMD5Machting({}, data));
}

TEST(CryptoTest, ScramblingTwiceRestoresTheData) {
  const std::vector<uint8_t> data = {0, 1, 255};
  for (const uint8_t key : {0, 7}) {
    const auto scrambled = Crypto::EncryptDecrypt(data, key);
    EXPECT_NE(scrambled, data);
    EXPECT_EQ(Crypto::EncryptDecrypt(scrambled, key), data);
  }
}

TEST(ExtensionsTest, ChangeCollections) {
  std::vector<int> list = {1};
  EXPECT_FALSE(CollectionsExtensions::AddUnique(list, 1));
  EXPECT_TRUE(CollectionsExtensions::AddUnique(list, 2));
  EXPECT_EQ(list, (std::vector{1, 2}));

  Base::OrderedMap<int, std::string> dictionary = {{1, "one"}, {2, "two"}, {3, "three"}};
  EXPECT_EQ(DictionaryExtensions::GetValueOrDefault(dictionary, 2), "two");
  EXPECT_EQ(DictionaryExtensions::GetValueOrDefault(dictionary, 5), "");
  IDictionaryExtensions::RemoveAll(dictionary, [](int key, const auto&) { return key != 2; });
  EXPECT_EQ(dictionary.size(), 1u);
  IDictionaryExtensions::RemoveAll(dictionary, [](int, const auto&) { return true; });
  EXPECT_TRUE(dictionary.empty());
}

TEST(ExtensionsTest, ConvertEnumKeepsTheNumber) {
  enum class Small : uint8_t { One = 1 };
  enum class Large : int32_t { One = 1, Past = 256, Below = -1 };
  EXPECT_EQ(EnumExtensions::ConvertEnum<Small>(Large::One), Small::One);
  EXPECT_EQ(EnumExtensions::ConvertEnum<Small>(Large{77}), Small{77});
  EXPECT_EQ(EnumExtensions::ConvertEnum<Small>(Large::Past), std::nullopt);
  EXPECT_EQ(EnumExtensions::ConvertEnum<Small>(Large::Below), std::nullopt);
}

TEST(NotifyingReadOnlyDictionaryTest, CallsItsFunctionBeforeEveryAccess) {
  Base::OrderedMap<int, int> numbers;
  const NotifyingReadOnlyDictionary<int, int> shown(
      numbers, [&] { numbers.Set(static_cast<int>(numbers.size()), 5); });
  EXPECT_EQ(shown.Count(), 1u);
  EXPECT_TRUE(shown.ContainsKey(1));
  EXPECT_EQ(shown[2], 5);
  EXPECT_EQ(shown.TryGetValue(9), nullptr);
  EXPECT_EQ(shown.Keys(), (std::vector{0, 1, 2, 3, 4}));
  EXPECT_EQ(std::distance(shown.begin(), shown.end()), 6);
}

TEST(GameplayTimerDataTest, RoundsSecondsUp) {
  GameplayTimerData data;
  EXPECT_EQ(data.GetDurationWithPauseSeconds(), 0);
  data.DurationWithPause = 0.2;
  data.DurationWithoutPause = 3;
  EXPECT_EQ(data.GetDurationWithPauseSeconds(), 1);
  EXPECT_EQ(data.GetDurationWithoutPauseSeconds(), 3);
  data.Reset();
  EXPECT_EQ(data.GetDurationWithoutPauseSeconds(), 0);
}

TEST(UnitTestDetectorTest, DetectsOnlyItsOwnFramework) {
  EXPECT_FALSE(UnitTestDetector::IsRunningFromNUnit());
}

}  // namespace
}  // namespace Ostrel::Core::Utils

#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "base/enum_names.h"
#include "base/read_file.h"
#include "base/text.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/skills.h"
#include "data/tables/static/texts.h"
#include "data/tables/translations.h"
#include "model/texts/client_strings.h"
#include "model/texts/pre_download_localization_helper.h"
#include "model/texts/threshold_evaluator.h"
#include "platform/device/host.h"
#include "platform/ui/font.h"
#include "tests/support/model/model_services.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Model {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

struct Listener : Base::Living {
  explicit Listener(LanguageManager& languages) {
    languages.LanguageChangedEvent.SubscribeOnceAsWeak({this, &Listener::OnChanged});
  }
  void OnChanged(const Ostrel::Core::EventArgs&) { ++Changes; }
  int Changes = 0;
};

TEST(LanguageManager, TakesTheDevicesLanguageUnlessTheSettingsForceEnglish) {
  ModelServices game;
  std::string& deviceLanguage = Platform::Host::Current().Device().LanguageCode;
  auto& stored = game.Services.LocalData()->Language();
  const auto start = [&](std::string_view code) {
    deviceLanguage = code;
    stored.Set(DeviceLanguage::Unknown);
    return LanguageManager(*game.Services.LocalData(), game.DataRoot).Language();
  };
  EXPECT_EQ(start("ko"), DeviceLanguage::English);
  EXPECT_EQ(start("de"), DeviceLanguage::German);

  Listener listener(game.Languages);
  game.Receive<Tables::GameSettings>("{LanguageChoiceEnabled: 1}");
  EXPECT_EQ(game.Languages.Language(), DeviceLanguage::German);
  EXPECT_EQ(listener.Changes, 0);
  game.Languages.SetLanguage(static_cast<DeviceLanguage>(23));
  EXPECT_EQ(game.Languages.Language(), DeviceLanguage::German);
  EXPECT_EQ(listener.Changes, 1);
  EXPECT_THAT(game.Logger->TakeLines(),
              ElementsAre("Warning: Not supported language: 23, switching to default"));

  game.Receive<Tables::GameSettings>("{}");
  EXPECT_EQ(game.Languages.Language(), DeviceLanguage::English);
}

struct TextsOfTheLoadingScene : PreloadedLocalizationTags {
  TextsOfTheLoadingScene() {
    Tags = {{"T_HI", {.Value = "Hi"}}, {"T_LOADING", {.Value = "Loading", .ValueFR = "Charge"}}};
  }
};

struct LocalizationTest : testing::Test, ModelServices {
  LocalizationTest() {
    Receive<Tables::StaticClientStrings>(R"({Collection: [
        {Key: "T_HI", Id: 1, Value: "Hello", ValueFR: "Salut", ValueDE: ""},
        {Key: "T_COINS", Id: 2, Value: "{0} coins"},
        {Key: "T_SAME", Id: 2, Value: "later"},
        {Key: "T_NONE", Id: 3},
        {Key: "T_BROKEN", Id: 4, Value: "{1} {"}]})");
  }

  TextsOfTheLoadingScene Preloaded;
  Localization All{DataRoot.ClientStringsCache(), *Services.LocalData(), Languages, &Preloaded};
};

TEST_F(LocalizationTest, FindsTextsByTagAndById) {
  EXPECT_EQ(All.Translate("T_HI"), "Hello");
  EXPECT_EQ(All.Translate("T_LOADING"), "Loading");
  EXPECT_EQ(All.Translate("T_COINS", {12}), "12 coins");
  EXPECT_EQ(All.Translate(2), "later");
  EXPECT_EQ(All.Translate(9, "Plain"), "Plain");
  EXPECT_EQ(All.Translate(0, ""), "");
  EXPECT_EQ(All.Translate(9, std::string_view()), "");
  EXPECT_EQ(All.TryTranslate("T_NONE"), "");
  EXPECT_EQ(All.TryTranslate("T_WHAT", false), std::nullopt);
  Services.LocalData()->Language().Set(DeviceLanguage::French);
  EXPECT_EQ(All.Translate("T_HI"), "Salut");
  EXPECT_EQ(All.Translate("T_LOADING"), "Charge");
  Services.LocalData()->Language().Set(DeviceLanguage::German);
  EXPECT_EQ(All.Translate("T_HI"), "Hello");
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
}

TEST_F(LocalizationTest, ShowsTheTagIfATextIsMissingOrDoesNotFit) {
  EXPECT_EQ(All.Translate(""), "");
  EXPECT_EQ(All.Translate("T_WHAT"), "T_WHAT");
  EXPECT_EQ(All.Translate("T_WHAT", {1}), "T_WHAT");
  EXPECT_EQ(All.Translate("T_BROKEN", {1, "two"}), "T_BROKEN");
  EXPECT_EQ(All.Translate("T_NONE", {1}), "T_NONE");
  EXPECT_EQ(All.Translate(9), "");
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: No translation tag set",
                          "Warning: There is no translation for tag: T_WHAT",
                          "Warning: There is no translation for tag: T_WHAT",
                          "Warning: Could not format tag with provided parameters. | Tag: T_BROKEN "
                          "| Parameters: 1, two",
                          "Warning: Could not format tag with provided parameters. | Tag: T_NONE "
                          "| Parameters: 1",
                          "Warning: There is no translation for client string id: 9"));

  Services.LocalData()->LocalizationTestMode().Set(true);
  EXPECT_EQ(All.Translate("T_WHAT"), "###");
  EXPECT_EQ(All.Translate("", {1}), "###");
  EXPECT_EQ(All.Translate(0, ""), "###");
  EXPECT_EQ(All.TryTranslate(""), std::nullopt);
}

TEST(PreDownloadLocalizationHelper, GivesEachTagATextInEveryLanguage) {
  using enum Data::DeviceLanguage;
  const auto tags = PreDownloadLocalizationHelper::FormatServerResponse(
      R"({"T_HI_fr": "Salut", "T_HI": "Hi", "T_BYE_de": "Tschau", "": "lost"})");
  ASSERT_EQ(tags.size(), 2U);
  const auto& greeting = *tags.Find("T_HI");
  EXPECT_EQ(greeting.size(), Data::kLanguageCodes.size());
  EXPECT_EQ(greeting.Get(French), "Salut");
  EXPECT_EQ(greeting.Get(Japanese), "Hi");
  const auto& farewell = *tags.Find("T_BYE");
  EXPECT_EQ(farewell.Get(German), "Tschau");
  EXPECT_EQ(farewell.Get(French), "") << "there is no English text to take its place";
  EXPECT_THROW(PreDownloadLocalizationHelper::FormatServerResponse("[1]"), Base::JsonError);
}

TEST(DateTimeSpan, CountsInCalendarUnits) {
  using std::chrono::local_days;
  const auto day = [](int year, unsigned month, unsigned of) {
    return local_days(std::chrono::year(year) / static_cast<int>(month) / static_cast<int>(of));
  };
  struct Case {
    DateTime First;
    DateTime Second;
    DateTimeSpan Span;
  };
  const std::vector<Case> cases = {
      {day(2023, 1, 31) + 10h, day(2023, 3, 1) + 9h + 30min, {0, 1, 0, 23, 30}},
      {day(2020, 2, 29), day(2021, 2, 28), {1, 0, 0, 0, 0}},
      {day(2023, 12, 31) + 59s, day(2024, 1, 1), {0, 0, 0, 23, 59}},
      {day(2024, 1, 1), day(2024, 1, 1), {}},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(DateTimeSpan::CompareDates(each.First, each.Second), each.Span);
    EXPECT_EQ(DateTimeSpan::CompareDates(each.Second, each.First), each.Span);
  }
}

struct StringFormatterTest : testing::Test, ModelServices {};

TEST_F(StringFormatterTest, ShortensNumbersWithoutRoundingThem) {
  const std::vector<std::pair<int64_t, std::string>> cases = {
      {0, "0"},
      {-9'999, "-9999"},
      {10'000, "10k"},
      {12'349, "12.34k"},
      {16'080, "16.07k"},
      {-25'500, "-25.5k"},
      {999'999, "999.99k"},
      {1'239'999, "1.23M"},
      {1'000'000'000, "1G"},
      {2'147'483'647, "2.14G"},
      {1'500'000'000'000, "1500G"},
  };
  for (const auto& [number, text] : cases)
    EXPECT_EQ(Formatter.FormatBigNumberWithSymbols(number), text);
  const StringFormatter german(Texts, *Services.ProjectedServerTime(), ",");
  EXPECT_EQ(german.FormatPowerAmount(12'345), "12,34k");
  EXPECT_EQ(StringFormatter::FormatLongNumber(1'234'567), "1 234 567");
  EXPECT_EQ(StringFormatter::FormatLongNumber(0, true), "+0");
  EXPECT_EQ(StringFormatter::FormatLongNumber(-5'000, true), "-5 000");
}

TEST_F(StringFormatterTest, WritesMarkup) {
  EXPECT_EQ(StringFormatter::FormatCurrencyTypeGrey(CurrencyType::Gold),
            "<sprite name=\"GoldGrey\">");
  EXPECT_EQ(StringFormatter::FormatCurrencyType(CurrencyType::Exp), "Exp");
  EXPECT_EQ(Formatter.FormatPrice(CurrencyType::PvpEnergy, 1), "<sprite name=\"arena_energy\">1");
  EXPECT_THAT(Logger->TakeLines(), ElementsAre("Warning: Could not convert Exp to text icon"));
  EXPECT_EQ(StringFormatter::FormatHeroColor(Tables::HeroColor::None), "NULL");
  EXPECT_EQ(StringFormatter::RemoveBBCode("<b>1 <> 2</b> < 3"), "1 <> 2 < 3");
  const std::vector<std::string> lines = {"Burns", "", "Heals"};
  EXPECT_EQ(Formatter.FormatSkillDescription(7.5f, lines),
            "<indent=7.5%>Burns</indent><br><indent=7.5%>Heals</indent><br>");
}

TEST_F(StringFormatterTest, WritesTheLargestUnitsOfATime) {
  Receive<Tables::StaticClientStrings>(R"({Collection: [
      {Key: "GENERIC_DAYS_FORMAT", Value: "{0}d"}, {Key: "GENERIC_HOURS_FORMAT", Value: "{0}h"},
      {Key: "GENERIC_MINUTES_FORMAT", Value: "{0}m"},
      {Key: "GENERIC_SECONDS_FORMAT", Value: "{0}s"}]})");
  struct Case {
    std::chrono::seconds Time;
    int32_t Elements;
    std::string Text;
  };
  const std::vector<Case> cases = {
      {48h + 5min + 7s, 2, "2d 0h"},
      {48h + 5min + 7s, 4, "2d 0h 5m 7s"},
      {45s, 2, "45s"},
      {0s, 0, "0s"},
      {-90s, 2, "-1m 30s"},
      {1h, 2, "1h 0m"},
      {60s, 2, "1m 0s"},
      {60s, 1, "1m"},
  };
  for (const Case& each : cases)
    EXPECT_EQ(Formatter.FormatToHumanReadable(each.Time, each.Elements), each.Text);
  const std::vector<std::string> formats = {"{0} days", "", "{0} {1}"};
  EXPECT_EQ(Formatter.FormatToHumanReadable(25h, 2, formats), "1 days 1h");
}

TEST_F(StringFormatterTest, ShowsHowLongAgoATimeOfTheServerWas) {
  Receive<Tables::StaticClientStrings>(R"({Collection: [
      {Key: "T_AGO", Value: "ago"}, {Key: "T_NOW", Value: "now"},
      {Key: "T_MINUTE", Value: "a minute"}, {Key: "T_YEARS", Value: "{0} years"}]})");
  Receive<Tables::WorldState>("{ServerTimestamp: 1000000000}");
  Platform::Host::Current().ManualClock().SetNow({});  // the device's clock doesn't matter
  EXPECT_EQ(Formatter.TimeTillNow(1'000'000'000 - 59), "now");
  EXPECT_EQ(Formatter.TimeTillNow(1'000'000'000 - 61), "a minute ago");
  EXPECT_EQ(Formatter.TimeTillNow(1'000'000'000 + 61), "a minute ago");
  EXPECT_EQ(Formatter.TimeTillNow(1e300), "31 years ago");
}

TEST(SampleTexts, HaveGlyphsForAllLetters) {
  const auto& font = Platform::Font::Standard();
  std::set<char32_t> letters;
  for (const auto& row : Sample<Tables::StaticClientStrings>().Collection()) {
    for (const auto& [language, code] : Data::kLanguageCodes) {
      const std::string text = *Tables::TextIn(row, code);
      for (std::string_view rest = text; !rest.empty();)
        letters.insert(Base::TakeCodePoint(rest));
    }
  }
  letters.erase(U'\n');
  for (const char32_t letter : letters) {
    for (const bool isBold : {false, true})
      EXPECT_NE(font.GlyphOf(letter, isBold).Index, 0U) << "U+" << std::hex << uint32_t{letter};
  }
}

// "{2.p1}" is the first value of a skill's second effect, "{2.t}" how many turns it lasts.
TEST(SampleTexts, SkillsUsePercentWhereTheRulesDo) {
  static const std::regex place("\\{(\\d)\\.(p1|p2|t)\\}(\u00A0)?(%)?");
  const auto& texts = Sample<Tables::StaticClientStrings>().Collection();
  const auto& effects = Sample<Tables::StaticSkillEffects>().Collection();
  const auto find = [](const auto& rows, auto id, auto idOf) {
    return *std::ranges::find_if(rows, [&](const auto& row) { return (row.*idOf)() == id; });
  };
  int count = 0;
  for (const auto& skill : Sample<Tables::StaticSkills>().Collection()) {
    const auto row = find(texts, skill.TranslatedDesc(), &Tables::StaticClientStringEntity::Id);
    for (const auto& [language, code] : Data::kLanguageCodes) {
      const std::string text = *Tables::TextIn(row, code);
      for (std::sregex_iterator each(text.begin(), text.end(), place), end; each != end; ++each) {
        const size_t slot = std::stoul((*each)[1]) - 1;
        const auto effect =
            find(effects, skill.Effects()[slot], &Tables::StaticSkillEffectEntity::ID);
        // Damage over time is a share of the attack, but the text shows the resulting number.
        const std::string type = Base::EnumText(effect.Type());
        const bool isNumber = (*each)[2] == "t" || type.ends_with("Const") ||
                              type.ends_with("Pct") || type == "GridColorSpread";
        EXPECT_EQ((*each)[4].matched, !isNumber) << text;
        EXPECT_TRUE((*each)[2] != "t" || skill.Turns()[slot] > 1) << "for 1 turns: " << text;
        ++count;
      }
    }
  }
  EXPECT_GT(count, 100);
}

// The price is written out in these texts, since they can't read it from the table of levels.
TEST(SampleTexts, ContainThePriceOfTowerAndPortalBattles) {
  std::set<uint32_t> costs;
  for (const auto& level : Sample<Tables::StaticLevels>().Collection()) {
    if (Base::EnumText(level.Type()).starts_with("Expedition") ||
        level.Type() == Tables::LevelType::GhostTower) {
      costs.insert(level.EnergyCost());
    }
  }
  ASSERT_THAT(costs, testing::SizeIs(1));
  const std::string cost = std::to_string(*costs.begin());
  for (const auto& row : Sample<Tables::StaticClientStrings>().Collection()) {
    if (*row.Key() != "I_HELP_TOWER" && *row.Key() != "I_HELP_PORTAL") continue;
    for (const auto& [language, code] : Data::kLanguageCodes)
      EXPECT_THAT(std::string(*Tables::TextIn(row, code)), testing::HasSubstr(cost)) << code;
  }
}

// Layouts contain English texts, which are shown until the translations have been loaded.
TEST(SampleTexts, LayoutsRepeatTheEnglishTexts) {
  static const std::regex tagFirst(
      R"re((?:_translationTag|_tag|TranslationTag): "(\w+)" \w+: "((?:[^"\\]|\\.)*)")re");
  static const std::regex textFirst(R"re(Text: "((?:[^"\\]|\\.)*)" LocalizationTag: "(\w+)")re");
  std::map<std::string, std::string> english;
  for (const auto& row : Sample<Tables::StaticClientStrings>().Collection())
    english[*row.Key()] =
        Base::ReplaceAll(Base::ReplaceAll(*row.Value(), "\n", "\\n"), "\"", "\\\"");
  int count = 0;
  const auto check = [&](const std::string& file, const std::string& tag, const std::string& text) {
    const auto found = english.find(tag);
    if (found == english.end()) return;
    EXPECT_EQ(text, found->second) << file << " repeats " << tag;
    ++count;
  };
  for (const auto& entry :
       std::filesystem::recursive_directory_iterator(ProjectFolder() / "content")) {
    if (entry.path().extension() != ".tree") continue;
    const std::string file = entry.path().filename();
    const std::string layout = Base::ReadText(entry.path());
    const std::sregex_iterator end;
    for (std::sregex_iterator each(layout.begin(), layout.end(), tagFirst); each != end; ++each)
      check(file, (*each)[1], (*each)[2]);
    for (std::sregex_iterator each(layout.begin(), layout.end(), textFirst); each != end; ++each)
      check(file, (*each)[2], (*each)[1]);
  }
  EXPECT_GT(count, 400);
}

TEST(ThresholdEvaluator, GivesTheStepOfTheFirstThresholdReached) {
  const std::vector<std::string> steps = {"A", "B", "C"};
  const std::vector<int> thresholds = {10, 20, 30};
  EXPECT_EQ(ThresholdEvaluator::Evaluate(10, steps, thresholds), "A");
  EXPECT_EQ(ThresholdEvaluator::Evaluate(11, steps, thresholds), "B");
  EXPECT_EQ(ThresholdEvaluator::Evaluate(31, steps, thresholds), "C");
}

}  // namespace
}  // namespace Brannick::Model

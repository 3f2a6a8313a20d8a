/*
 * Checks the conversion of C++ values to JSON and back, the writing options, and the refusal of
 * broken or unsuitable texts. The types at the top cover the ways a type can take part: records
 * that list their members with RECORD, enums with and without names, variants, and a type with its
 * own pair of functions. Most tests compare exact texts, so the order of members and the spelling
 * of numbers are part of what is fixed here.
 */
#include "base/json.h"

#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <set>

#include "base/number_text.h"
#include "base/ordered_map.h"

namespace Base {
namespace {

using Bytes = std::vector<std::uint8_t>;

enum class Colour : std::uint8_t { None, Red, Blue };
constexpr auto EnumNames(Colour) {
  using enum Colour;
  return std::to_array<EnumEntry>({{None, "NULL"}, {Red, "Red"}, {Blue, "Blue"}});
}
// Has no names, so it can only be written as a number.
enum class Plain { First, Second };

struct Hero {
  std::uint64_t Id = 0;
  std::string Name;
  Colour Side = Colour::None;
  // The default differs from zero so that a test can tell a missing member from one set to 0.
  float Share = 1;
  std::vector<int> Places;
  RECORD(Id, Name, Side, Share, Places);

  friend bool operator==(const Hero&, const Hero&) = default;
};

struct Team {
  std::vector<Hero> Heroes;
  OrderedMap<std::string, std::int64_t> Seen;
  std::optional<std::string> Motto;
  std::unique_ptr<Hero> Leader;
  RECORD(Heroes, Seen, Motto, Leader);
};

struct Receipt {
  std::string Data;
  int Amount = 0;
  RECORD(Data, Amount);
  // Replaces the member names in the JSON, in the order in which RECORD lists them.
  static constexpr auto JsonNames() { return std::to_array<std::string_view>({"json", "amount"}); }
};

struct Click {
  int Column = 0;
  RECORD(Column);
};
struct Revive {
  float Percent = 0;
  RECORD(Percent);
};
struct Moves {
  // The JSON of a variant carries the name of the held type in "$type", which decides what is
  // built when reading.
  std::vector<std::variant<Click, Revive>> All;
  RECORD(All);
};

// Is no record: the two functions below write it as a single string instead of an object.
struct Day {
  int Number = 0;
};
void WriteJson(JsonWriter& writer, const Day& day) {
  writer.Text("day " + std::to_string(day.Number));
}
void ReadJson(const JsonValue& value, Day& day) {
  // Skips the four characters of "day ", so "day 12" gives 12.
  day.Number = ParseWhole<int>(value.Text().substr(4)).value();
}

// Writes a value, reads the text back and writes it again. Comparing texts means that the types
// need no equality operator.
TEST(Json, EveryTypeIsWrittenAndReadBack) {
  const auto check = []<typename T>(const T& value, std::string_view json) {
    EXPECT_EQ(ToJson(value), json);
    EXPECT_EQ(ToJson(FromJson<T>(json)), json);
  };
  check(true, "true");
  // This number and the next have more digits than a double can hold, so they must not pass
  // through one.
  check(std::numeric_limits<std::int64_t>::min(), "-9223372036854775808");
  check(std::numeric_limits<std::uint64_t>::max(), "18446744073709551615");
  check(std::int16_t{-7}, "-7");
  check(0.1, "0.1");
  // A float gets the shortest text that gives the same float, not the longer digits of its value
  // as a double.
  check(0.1f, "0.1");
  check(-2500000.0, "-2500000");
  check(1e300, "1e+300");
  check(*Decimal::Parse("9.90"), "9.90");
  check(Colour::Blue, "2");
  check(Plain::Second, "1");
  check(std::string("a\"\\\n\x01/é€😀"), "\"a\\\"\\\\\\n\\u0001/é€😀\"");
  // Bytes are written as Base64: 0, 255 and 7 make the four characters AP8H.
  check(Bytes{0, 255, 7}, "\"AP8H\"");
  check(std::optional<int>(), "null");
  check(std::optional<int>(3), "3");
  check(std::set<std::string>{"b", "a"}, R"(["a","b"])");
  check(std::vector<bool>{true, false}, "[true,false]");
  check(std::pair(1, std::string("x")), R"({"Item1":1,"Item2":"x"})");
  check(std::tuple(1, std::string("x"), false), R"([1,"x",false])");
  check(std::map<int, int>{{-1, 2}}, R"({"-1":2})");
  // Keys keep the order of insertion, Red before None, and enum keys are written by name although
  // enum values are numbers by default.
  check(OrderedMap<Colour, int>{{Colour::Red, 5}, {Colour::None, 6}}, R"({"Red":5,"NULL":6})");
  check(Receipt{"{}", 3}, R"({"json":"{}","amount":3})");
  check(Day{12}, R"("day 12")");
  check(Moves{{Click{3}, Revive{50}}},
        R"({"All":[{"$type":"Click","Column":3},{"$type":"Revive","Percent":50}]})");
  // JSON has no infinity, so null is written. This can't be read back as the same value, so check
  // isn't used.
  EXPECT_EQ(ToJson(std::numeric_limits<double>::infinity()), "null");
}

TEST(Json, RecordsAcceptAnyOrderAndMissingMembers) {
  // Begins with a byte order mark, which is skipped, as is the unknown member "New" with its
  // content. The null leaves Name empty, and the missing Share keeps its default of 1.
  const Hero hero = FromJson<Hero>(
      "\uFEFF {\"Side\": \"Blue\", \"New\": [{}], \"Name\": null, \"Places\": [1, 2], \"Id\": "
      "5}\n");
  EXPECT_EQ(hero, (Hero{5, "", Colour::Blue, 1, {1, 2}}));

  // Numbers and booleans can be read as strings, exactly as they are written.
  using Texts = OrderedMap<std::string, std::string>;
  EXPECT_EQ(ToJson(FromJson<Texts>(R"({"z": 12.50, "a": true, "m": "x"})")),
            R"({"z":"12.50","a":"true","m":"x"})");
}

TEST(Json, Formats) {
  Team team;
  team.Heroes = {{1, "Zoë 😀", Colour::Red, 0.125f, {}}};
  team.Leader = std::make_unique<Hero>();
  EXPECT_EQ(ToJson(team, {.Indented = true, .TypeNames = true, .EnumNames = true}), R"({
  "$type": "Team",
  "Heroes": [
    {
      "$type": "Hero",
      "Id": 1,
      "Name": "Zoë 😀",
      "Side": "Red",
      "Share": 0.125,
      "Places": []
    }
  ],
  "Seen": {},
  "Motto": null,
  "Leader": {
    "$type": "Hero",
    "Id": 0,
    "Name": "",
    "Side": "NULL",
    "Share": 1,
    "Places": []
  }
})");
  EXPECT_EQ(ToJson(team.Heroes[0].Fields(), {.OnlyAscii = true, .FloatDecimals = 2}),
            R"([1,"Zo\u00eb \ud83d\ude00",1,0.13,[]])");
  // The byte FF and the three bytes of an encoded surrogate are dropped, leaving "az".
  EXPECT_EQ(ToJson(std::string("a\xff\xed\xa0\x80z")), R"("az")") << "no valid UTF-8";

  // A parsed document keeps the order of its members and the spelling of its numbers, such as
  // 1.50.
  const JsonDocument read(R"({"b":[1.50,"ä",null],"a":{}})");
  EXPECT_EQ(ToJson(read.Root()), R"({"b":[1.50,"ä",null],"a":{}})");
}

// Returns an empty string if nothing was thrown. Exceptions other than JsonError pass through and
// fail the test.
std::string ErrorOf(const std::function<void()>& read) {
  try {
    read();
  } catch (const JsonError& error) {
    return error.what();
  }
  return "";
}

TEST(Json, ErrorsContainThePathButNoValues) {
  // The path names members, indexes and map keys down to the faulty value. The word "secret" must
  // not show up in any message. 18446744073709551616 is one more than the largest 64-bit number.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"({"Heroes":[{},{"Name":"secret","Id":"secret"}]})",
       "JSON at Heroes[1].Id: a number is expected"},
      {R"({"Heroes":[{"Id":-1}]})", "JSON at Heroes[0].Id: the number is out of range"},
      {R"({"Heroes":[{"Id":18446744073709551616}]})",
       "JSON at Heroes[0].Id: the number is out of range"},
      {R"({"Heroes":[{"Places":[1,2.5]}]})",
       "JSON at Heroes[0].Places[1]: a whole number is expected"},
      {R"({"Heroes":[{"Side":"secret"}]})", "JSON at Heroes[0].Side: the name is unknown"},
      {R"({"Seen":{"k":{}}})", "JSON at Seen.k: a number is expected"},
      {R"([])", "JSON: an object is expected"},
  };
  for (const auto& [text, error] : cases)
    EXPECT_EQ(ErrorOf([&] { FromJson<Team>(text); }), error);
  EXPECT_EQ(ErrorOf([] { FromJson<Moves>(R"({"All":[{"$type":"Team"}]})"); }),
            "JSON at All[0].$type: the type is unknown");
}

TEST(Json, BrokenTextsAreRefused) {
  // Texts such as "1,2" and "1],[2" would become valid if put between brackets, so they check that
  // exactly one value is accepted, with nothing after it.
  for (const std::string_view text : {"",
                                      " ",
                                      "tru",
                                      "nul",
                                      "truefalse",
                                      "hello",
                                      "<html>",
                                      "01",
                                      "-",
                                      "1.",
                                      ".5",
                                      "1e",
                                      "+1",
                                      "0x1",
                                      "1x",
                                      "NaN",
                                      "1 2",
                                      "1,2",
                                      "[1],[2]",
                                      "1],[2",
                                      "]",
                                      "[",
                                      "[1",
                                      "[1,]",
                                      "[,1]",
                                      "[1 2]",
                                      "{\"a\"}",
                                      "{\"a\":}",
                                      "{\"a\":1,}",
                                      "{a:1}",
                                      "{\"a\":x}",
                                      "{\"a\":1]",
                                      "[1}",
                                      "\"a",
                                      "\"\n\"",
                                      "\"\\x\"",
                                      "\"\\ud800\"",
                                      "\"\xff\"",
                                      "[1]]",
                                      "{}}",
                                      "'a'",
                                      "[1]//",
                                      "\"a\"b",
                                      "{\"a\":1 \"b\":2}"}) {
    EXPECT_NE(ErrorOf([&] { JsonDocument{text}; }), "") << text;
  }
  // Errors of syntax deep inside a text carry a path as well. Only its beginning is compared, not
  // the wording that follows.
  EXPECT_THAT(ErrorOf([] { JsonDocument(R"({"a":[0,{"b":tru}]})"); }),
              testing::StartsWith("JSON at a[1].b: "));
}

TEST(Json, DepthIsLimited) {
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  // The limit itself is still allowed, and one level more is refused.
  EXPECT_EQ(ToJson(JsonDocument(nested(kMaxJsonDepth)).Root()), nested(kMaxJsonDepth));
  EXPECT_NE(ErrorOf([&] { JsonDocument{nested(kMaxJsonDepth + 1)}; }), "");
  // Depths this large must end in a JsonError too, rather than exhaust the stack, whether or not
  // the brackets are closed.
  EXPECT_NE(ErrorOf([&] { JsonDocument{nested(1'000'000)}; }), "");
  EXPECT_NE(ErrorOf([&] { JsonDocument{std::string(1'000'000, '[')}; }), "");
  JsonWriter writer;
  // The writer has a limit as well. This loop ends only because BeginArray eventually throws.
  EXPECT_NE(ErrorOf([&] {
              while (true)
                writer.BeginArray();
            }),
            "");
}

}  // namespace
}  // namespace Base

/*
 * Checks `RECORD`, which lists members of a struct so that generic code can reach their names and
 * references. Names and counts are checked at compile time, and reading and writing through the
 * references at run time.
 */
#include "base/record.h"

#include <gtest/gtest.h>

#include <string>

namespace Base {
namespace {

struct Named {
  std::string Name = "none";
};

struct Reward : Named {
  int Amount = 0;
  double _share = 0.5;
  // The order here counts, not that of declaration: the inherited `Name` stands between the
  // struct's own two fields.
  RECORD(Amount, Name, _share);
};

struct BigReward : Reward {};

struct Nothing {
  RECORD();
};

static_assert(kFieldNames<Reward> == std::array<std::string_view, 3>{"Amount", "Name", "_share"});
static_assert(kFieldNames<BigReward> == kFieldNames<Reward>);
static_assert(kFieldCount<Nothing> == 0);
static_assert(!HasFields<Named>);

TEST(Record, FieldsAreReferencesInTheOrderOfTheList) {
  BigReward reward;
  std::get<0>(reward.Fields()) = 7;
  EXPECT_EQ(reward.Amount, 7);

  const Reward& seen = reward;
  std::string text;
  ForEachField(seen, [&](std::string_view name, const auto& field) {
    if constexpr (requires { std::to_string(field); }) {
      text += std::string(name) + "=" + std::to_string(field) + ";";
    } else {
      text += std::string(name) + "=" + field + ";";
    }
  });
  EXPECT_EQ(text, "Amount=7;Name=none;_share=0.500000;");
}

}  // namespace
}  // namespace Base

#include "net/contract/name_value_collection.h"

#include <gtest/gtest.h>

namespace Brannick::Net {
namespace {

TEST(NameValueCollection, KeepsItsOrderAndJoinsTheValuesOfAName) {
  NameValueCollection values;
  values.Add("version", "1.0");
  values.AddArray("components", std::vector{11, 12});
  values.Add("VERSION", "2.0");
  ASSERT_EQ(values.Entries().size(), 2U);
  EXPECT_EQ(values.Entries()[0].Name, "version");
  EXPECT_EQ(*values.Find("Version"), "1.0,2.0");
  EXPECT_EQ(*values.Find("components"), "11,12");
  EXPECT_EQ(values.Find("platform"), nullptr);
}

}  // namespace
}  // namespace Brannick::Net

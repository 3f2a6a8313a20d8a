// Texts that the server sends to players.
#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "base/read_file.h"
#include "data/tables/catalogue.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

TEST_F(ServerTest, SendsTextsInTheChosenLanguage) {
  client.Language = "pl";
  client.Start();
  client.Language = "ru";
  const auto news = client.Ask("api/player/void");
  EXPECT_EQ(news.Get<Tables::Player>().Name(), "Странник") << "until he chooses a name";
  EXPECT_THAT(*news.Get<Tables::WorldState>().HeroOfTheMonthTitle(),
              testing::HasSubstr("Королевский зов"));
  EXPECT_EQ(news.Get<Tables::PlayerMessageRef>().Title(), "Как растёт команда");
  const auto refusal = [&] {
    return client.Ask("api/player/changename", {{"name", std::string(17, 'a')}})
        .Get<Tables::Alert>()
        .Msg();
  };
  EXPECT_EQ(refusal(), "Имя слишком длинное. Максимум знаков: 16.");
  EXPECT_EQ(client.Begin("Campaign", 1).Attackers()[0]->Name(), "Одрун");
  client.Language = "tlh";
  EXPECT_EQ(refusal(), "This name is too long. The limit is 16 characters.");
}

TEST(Refusals, HaveTexts) {
  std::set<std::string> tags;
  for (const auto& text : Sample<Tables::StaticClientStrings>().Collection())
    tags.insert(*text.Key());
  static const std::regex tag(R"re("([RT]_[A-Z0-9_]+)")re");
  int count = 0;
  for (const auto& entry :
       std::filesystem::recursive_directory_iterator(ProjectFolder() / "src/server")) {
    if (entry.path().extension() != ".cpp") continue;
    const std::string code = Base::ReadText(entry.path());
    for (std::sregex_iterator each(code.begin(), code.end(), tag), end; each != end; ++each) {
      ++count;
      EXPECT_TRUE(tags.contains((*each)[1])) << entry.path().filename() << " names " << (*each)[1];
    }
  }
  EXPECT_GT(count, 50);
}

}  // namespace
}  // namespace Brannick::Server

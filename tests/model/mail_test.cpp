#include <gmock/gmock.h>

#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "model/mail/messages.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct MailTest : testing::Test, ModelServices, Base::Living {
  MailTest() {
    using Answer = AnsweringCommunicator;
    Server.On("api/messages/getmessages",
              {Answer::Written<Tables::PlayerMessageRef>("{Id: 1, Item1: 5, Amount1: 3}"),
               Answer::Written<Tables::PlayerMessageRef>("{Id: 2}"),
               Answer::Written<Tables::PlayerMessageRef>("{Id: 3, IsRead: true}"),
               Answer::Written<Tables::PlayerMessageRef>("{Id: 4, IsDeleted: true}")});
    Server.On("api/messages/collect", {Answer::Written<Tables::Rewards>("{}")});
    Server.On("api/messages/delete");
    Server.On("api/messages/markread");
    Mail().UpdateEvent.SubscribeOnceAsWeak({this, &MailTest::OnUpdated});
  }
  void OnUpdated(const Ostrel::Core::EventArgs&) { ++Updates; }
  MessagesCache& Mail() { return DataRoot.MessagesCache(); }
  std::vector<uint64_t> Fetch() {
    std::vector<uint64_t> ids;
    Mail().GetMessages(Services, [&](const MessagesCache::Messages& messages) {
      for (const auto& message : messages)
        ids.push_back(message->Data().Id());
    });
    Server.AnswerAll();
    return ids;
  }

  int Updates = 0;
  int Answers = 0;
  Base::Callback<void()> OnAnswered = [this] { ++Answers; };
};

TEST_F(MailTest, IsFetchedAgainAfterNewMail) {
  EXPECT_EQ(Mail().GetMessagesToClaimNumber(), 0);
  Receive<Tables::UnreadMessages>("{Count: 2}");
  EXPECT_THAT(Fetch(), ElementsAre(1, 2, 3));
  EXPECT_EQ(Mail().GetMessagesToClaimNumber(), 1);
  Receive<Tables::UnreadMessages>("{Count: 1}");
  Fetch();
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  Receive<Tables::UnreadMessages>("{Count: 2}");
  Fetch();
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
  EXPECT_EQ(Updates, 2);
}

TEST_F(MailTest, IsFetchedAgainInAnotherLanguage) {
  Fetch();
  for (const DeviceLanguage language : {DeviceLanguage::German, DeviceLanguage::English}) {
    Languages.SetLanguage(language);
    Server.TakeRequests();
    EXPECT_THAT(Fetch(), ElementsAre(1, 2, 3));
    Fetch();
    EXPECT_EQ(Server.TakeRequests().size(), 1U);
  }
}

// A message may also arrive with another answer of the server. Here a German one arrives just
// before the player returns to English.
TEST_F(MailTest, MessagesInAnotherLanguageAreFetchedAgain) {
  Fetch();
  Languages.SetLanguage(DeviceLanguage::German);
  Receive<Tables::PlayerMessageRef>("{Id: 1, Title: \"Ein Brief\"}");
  Languages.SetLanguage(DeviceLanguage::English);
  Server.TakeRequests();
  Fetch();
  EXPECT_EQ(Server.TakeRequests().size(), 1U);
}

TEST_F(MailTest, UpdatedMessagesNeedNoRequest) {
  std::string title;
  const auto read = [&](const MessagesCache::Messages& messages) {
    title = messages.front()->Data().Title().value_or("");
  };
  Fetch();
  Server.TakeRequests();
  Receive<Tables::PlayerMessageRef>("{Id: 1, Title: \"Ein Brief\"}");
  Mail().GetMessages(Services, read);
  EXPECT_EQ(title, "Ein Brief");
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
}

TEST_F(MailTest, ChangesBeforeTheServerAnswers) {
  Fetch();
  Server.TakeRequests();
  Updates = 0;
  Mail().ClearAll(Services, OnAnswered);
  EXPECT_THAT(Fetch(), ElementsAre(1, 2));
  Mail().ClaimAll(Services, OnAnswered);
  EXPECT_TRUE(Mail().Find(1)->IsRead());
  EXPECT_TRUE(Mail().Find(2)->IsTaken());
  EXPECT_FALSE(Mail().Find(2)->IsRead());
  EXPECT_EQ(Mail().GetMessagesToRemoveCount(), 1);
  Mail().MarkMessageAsRead(Services, nullptr);
  EXPECT_EQ(Mail().GetMessagesToRemoveCount(), 2);
  Mail().ClearMessage(Services, Mail().Find(1), OnAnswered);
  Mail().ClaimMessage(Services, Mail().Find(2), OnAnswered, true);
  EXPECT_EQ(Updates, 5);
  EXPECT_THAT(Panels.Take(), IsEmpty());
  Server.AnswerAll();
  EXPECT_EQ(Panels.Take().size(), 2U);
  EXPECT_EQ(Answers, 4);
  EXPECT_THAT(Fetch(), ElementsAre(2));
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre("api/messages/delete message_id=0",
                          "api/messages/collect message_id=0&mark_as_read=False",
                          "api/messages/markread message_id=0", "api/messages/delete message_id=1",
                          "api/messages/collect message_id=2&mark_as_read=True"));
}

TEST_F(MailTest, MessagesThatTheServerKeepsReappear) {
  const auto all = Fetch();
  Server.Refuse("api/messages/delete");
  Mail().ClearMessage(Services, Mail().Find(1), OnAnswered);
  EXPECT_NE(Fetch(), all);
  Server.AnswerAll();
  EXPECT_EQ(Fetch(), all);
}

TEST_F(MailTest, RefusedRewardsCanStillBeClaimed) {
  Fetch();
  Server.Refuse("api/messages/collect");
  Mail().ClaimMessage(Services, Mail().Find(1), OnAnswered, false);
  Receive<Tables::PlayerMessageRef>("{Id: 2, IsRead: true}");
  EXPECT_FALSE(Mail().Find(1)->CanBeTaken())
      << "an update of another message must not undo the claim";
  Server.AnswerAll();
  EXPECT_TRUE(Mail().Find(1)->CanBeTaken());
  EXPECT_EQ(Answers, 1);
}

}  // namespace
}  // namespace Brannick::Model

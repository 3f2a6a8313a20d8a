#include "server/answers/common.h"

#include <algorithm>

#include "server/calendar.h"

namespace Brannick::Server {

void AddVersions(Call& call) {
  call.Answer.Add(call.World.Data.GlobalCrc());
  Records::FilesUpdateT update;
  update.Ts = call.World.Graphics.Version();
  call.Answer.Add(update);
}

void AddWorldState(Call& call) {
  Records::WorldStateT state = *call.World.Own.WorldState;
  state.ServerTimestamp = call.Now;
  state.NextHeroOfTheMonth = NextMonth(call.Now);
  state.PvpDay = static_cast<std::uint32_t>(DayNumber(call.Now));
  call.Answer.Add(state);
}

void AddLogin(const Account& account, Answer& answer) {
  Records::PlayerLoginT login;
  login.Id = account.Player->Id;
  login.Token = account.Token;
  answer.Add(login);
}

void AddUnreadMessages(const Account& account, Answer& answer) {
  Records::UnreadMessagesT unread;
  unread.Count =
      static_cast<std::uint16_t>(std::ranges::count_if(account.Messages, [](const auto& message) {
        return !message->IsRead && !message->IsDeleted;
      }));
  answer.Add(unread);
}

}  // namespace Brannick::Server

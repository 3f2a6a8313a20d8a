// The console, which only exists on a server that was started for developers.
#include "base/number_text.h"
#include "base/text.h"
#include "server/offers.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

// Returns the word at this index as a number, or 0 if it is missing or isn't a number.
std::uint32_t NumberAt(const std::vector<std::string_view>& words, std::size_t index) {
  return index < words.size() ? Base::ParseWhole<std::uint32_t>(words[index]).value_or(0) : 0;
}

std::string AddItem(PlayerCall& call, const std::vector<std::string_view>& words) {
  const std::uint32_t id = NumberAt(words, 1);
  const std::uint32_t amount = NumberAt(words, 2);
  if (amount == 0 || !FindById(call.World.Data.Get<Tables::StaticItems>(), id)) {
    throw Refusal("additem ID AMOUNT: there is no such item");
  }
  Rewards rewards(call);
  rewards.AddItem(id, amount);
  rewards.AddToAnswer();
  return "Added";
}

std::string AddOffer(PlayerCall& call, const std::vector<std::string_view>& words) {
  const auto offer = FindRow(call.World.Data.Get<Tables::StaticOffers>(), [&](const auto& row) {
    return words.size() > 1 && row.ProductId() == words[1] && row.SubId() == NumberAt(words, 2);
  });
  if (!offer) throw Refusal("addoffer PRODUCT SUB_ID: there is no such offer");
  auto* record =
      FindRecord(call.Account.Offers, [&](const auto& each) { return each.Offer == offer->Id(); });
  if (!record) {
    Records::PlayerOfferRefT added;
    added.Offer = offer->Id();
    record = &AddRecord(call.Account, call.Account.Offers, added);
  }
  Rewards rewards(call);
  GiveOffer(call, *record, *offer, rewards);
  rewards.AddToAnswer();
  return "Bought";
}

void Execute(PlayerCall& call) {
  if (!call.World.IsForDevelopers) throw Refusal("This server has no console");
  const std::string text = call.Request.Text("arg");
  const auto words = Base::Split(std::string_view(text).substr(text.starts_with('.')), " ");
  Records::ConsoleMsgT answer;
  answer.Result = true;
  if (words[0] == "additem") {
    answer.Msg = AddItem(call, words);
  } else if (words[0] == "addoffer") {
    answer.Msg = AddOffer(call, words);
  } else {
    answer.Result = words[0] == "help";
    answer.Msg = ".additem ID AMOUNT\n.addoffer PRODUCT SUB_ID\n.help";
  }
  call.Answer.Add(answer);
}

}  // namespace

std::span<const PlayerRoute> DeveloperRoutes() {
  static constexpr PlayerRoute kRoutes[] = {{"api/player/console", Execute}};
  return kRoutes;
}

}  // namespace Brannick::Server

#include "battle/setup/start/battle_reports.h"

#include <utility>

#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "net/requests/battle_requests.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

// A report that the server can't take would keep the player out of the game.
constexpr int32_t kMostRepeats = 3;

}  // namespace

std::vector<Model::RewardEntrySlot> LastBattle::Rewards(const Data::DataRoot& data) const {
  std::vector<Model::RewardEntrySlot> rewards;
  for (const auto& entry : Answer.Collection())
    rewards.push_back(Model::RewardEntrySlot::From(entry, data));
  return rewards;
}

void BattleReports::OnFightBegun() {
  if (_news && !_news->IsWon) _news.reset();  // a tutorial has kept it back
  _services.LocalData()->UnfinishedBattle().Set(Data::UnfinishedBattle());
}

void BattleReports::OnFightLeft() const {
  auto& battle = _services.LocalData()->UnfinishedBattle();
  if (battle.Get() && battle.Get()->Report.empty()) battle.Set({});
}

Sent BattleReports::Send(Net::RequestPointer report) const {
  auto& battle = _services.LocalData()->UnfinishedBattle();
  Data::UnfinishedBattle unfinished;
  for (const auto& [name, value] : report->Parameters().Entries())
    unfinished.Report.Set(name, value);
  battle.Set(std::move(unfinished));
  const Reply reply = Brannick::Send(_services, Liveness(), std::move(report));
  reply.Finally([&battle](const FlatBuffersNetworkResponse& answer) {
    if (!answer.IsGameStopped() && !answer.IsMereText()) battle.Set({});
  });
  return reply;
}

void BattleReports::FinishLastBattle(Base::Callback<void()> finished) {
  auto& setting = _services.LocalData()->UnfinishedBattle();
  auto battle = setting.Get();
  if (!battle) return finished();
  const std::string* const result = battle->Report.Find("result");
  const bool isDefeat = result && *result == "lost";
  if (!isDefeat) _news.emplace();
  if (!result || battle->Repeats == kMostRepeats) {
    setting.Set({});
    return finished();
  }
  ++battle->Repeats;
  setting.Set(battle);
  GLog::Info("The end of the last run's battle is reported again");
  Brannick::Send<Net::RepeatedBattleEndRequest>(_services, this, battle->Report)
      .Then([this, report = battle->Report](const FlatBuffersNetworkResponse& answer) {
        if (!_news) return;
        _news->IsWon = true;
        const std::string* const event = report.Find("event_id");
        if (event) _news->EventId = Base::ParseWhole<uint64_t>(*event).value_or(0);
        if (answer.WasTypeUpdated<Tables::Rewards>()) {
          _news->Answer = _services.DataRoot()->Rewards();
        }
      })
      .Finally([this, &setting, finished](const FlatBuffersNetworkResponse& answer) {
        if (answer.IsGameStopped()) return;
        if (answer.IsMereText()) {
          _news.reset();  // the next run reports it once more
        } else {
          setting.Set({});
        }
        finished();
      });
}

}  // namespace Brannick::Setup

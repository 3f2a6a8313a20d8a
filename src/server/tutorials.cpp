/*
 * Keeps one record for each type of tutorial in the account, and adds it when it is first needed.
 * `Completed` is only ever set here, so playing a tutorial again doesn't undo it.
 */
#include "server/tutorials.h"

namespace Brannick::Server {
namespace {

Records::PlayerTutorialRefT& RecordOf(Account& account, const std::string& type) {
  const auto isIt = [&](const auto& record) { return record.Type == type; };
  if (auto* const record = FindRecord(account.Tutorials, isIt)) return *record;
  Records::PlayerTutorialRefT record;
  record.Type = type;
  return AddRecord(account, account.Tutorials, std::move(record));
}

}  // namespace

void SaveTutorial(PlayerCall& call) {
  const Request& request = call.Request;
  const std::string type = request.Text("tutorial_type");
  const std::string status = request.Text("tutorial_status");
  const bool isSaved = request.Text("tutorial_save_step") == "1";
  const bool isAborted = status == "aborted";
  // Returns before RecordOf, which would add a record even if there is nothing to save.
  if (type.empty() || (!isSaved && !isAborted)) return;
  auto& record = RecordOf(call.Account, type);
  // Aborting without saving keeps the step from before.
  if (isSaved) record.Step = request.Get<std::uint16_t>("tutorial_return_to_step_no");
  record.ClientVersion = request.Version();
  // Step 5 of 5 completes the tutorial, unless the status is "start", which means that the last
  // step has only begun.
  const bool isLast =
      request.Get<int>("tutorial_step_no") >= request.Get<int>("tutorial_total_steps");
  record.Completed |= isAborted || (isLast && status != "start");
}

void CompleteTutorial(Account& account, const std::string& type) {
  RecordOf(account, type).Completed = true;
}

void CompleteAllTutorials(const World& world, Account& account) {
  for (const auto& tutorial : world.Data.Get<Tables::StaticTutorials>().Collection())
    CompleteTutorial(account, std::string(tutorial.Name().value_or("")));
}

}  // namespace Brannick::Server

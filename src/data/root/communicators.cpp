/*
 * Assembles the network communicators, each from a Stack that tells how one kind of request is
 * addressed, parsed, repeated and given up. The public Create methods fill a Stack. CreateRetrying
 * turns it into a sender with retries around it, and CreateQueued puts a queue around that for all
 * kinds but the assets. Answers with game data or static data go through the parser from
 * CreateGameParser, whose hook passes the new tables on to the data root. If such a request fails
 * for good, ReloadAfter reloads the game.
 */
#include "data/root/communicators.h"

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/data_updater.h"
#include "data/root/flatbuffers_data_handler.h"
#include "data/root/network_settings.h"
#include "data/root/projected_server_time.h"
#include "data/root/static_data_helper.h"
#include "data/root/trouble.h"
#include "data/tables/binding.h"
#include "data/tables/player/server_state.h"
#include "data/tables/printing.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/assets/asset_downloads.h"
#include "framework/services/assets/asset_request.h"
#include "net/requests/diagnostic_requests.h"
#include "net/transport/failure_report.h"
#include "net/transport/web_client_request.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

using Ostrel::Vantic::Assets::GetAssetRequest;
using Delays = std::vector<int32_t>;

// Starts with almost no wait, so that a brief failure is hardly noticed, and then levels out at
// 5000.
const Delays GameDelays = {0, 1, 1000, 2000, 3000, 4000, 5000, 5000, 5000, 5000};
// These waits add up to only 110, against 30001 for the game's requests, so a bad address is given
// up much sooner. ReloadAfter can then switch to another one.
const Delays StaticDataDelays = {0, 10, 100};
const Delays PicturesDelays = {0, 1, 1000, 2000};
const Delays ReportDelays = {2000, 3000, 4000, 5000, 5000, 5000, 5000};

// Logs the tables of a server response. The rows of static tables are only logged in development
// builds.
void PrintInBackground(Ostrel::Core::Threading::IBackgroundWorker& worker,
                       std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                       const std::vector<DataUpdatedNotification>& batch) {
  // The job runs later on another thread, so it gets its own copies instead of a reference to the
  // batch.
  std::vector<DataUpdatedNotification> printed;
  for (const DataUpdatedNotification& table : batch) {
    const bool isShown =
        Ostrel::Core::CodeStatics::IsDevelopmentBuild() || !table.Name.starts_with("Static");
    // A notification with only a name has an empty buffer, which makes the job below log a short
    // line instead of the rows.
    printed.push_back(isShown ? table : DataUpdatedNotification{table.Name});
  }
  if (printed.empty()) return;
  worker.TryExecuteOnBackgroundThread(
      [logger = std::move(logger), printed = std::move(printed)](auto&, auto& run) {
        for (const DataUpdatedNotification& table : printed) {
          // Asked before each table, so that a long batch doesn't hold up the shutdown.
          if (run->IsShutdown()) return;
          logger->Info(table.Buffer.empty() ? "updating dict: " + table.Name
                                            : Tables::PrintTable(table.Name, table.Buffer));
        }
      },
      "network background logger");
}

// Turns broken static data into an empty response. StaticDataHelper treats this response like a
// table with a wrong hash: it requests the table again and, after several failures, uses another
// address.
class StaticDataParser final : public Net::IDataParser {
 public:
  StaticDataParser(std::unique_ptr<IDataParser> parser,
                   std::shared_ptr<Ostrel::Core::IOstrelLogger> logger)
      : _parser(std::move(parser)), _logger(std::move(logger)) {}

  Net::ResponsePointer TryParse(Net::AnswerBody& data,
                                const Net::INetworkRequest& sourceRequest) override {
    try {
      // Only a DataParsingException is caught here. Other exceptions go on to the caller.
      return _parser->TryParse(data, sourceRequest);
    } catch (const Tables::DataParsingException& error) {
      _logger->Warning("broken static data", {sourceRequest.Endpoint(), error.what()});
      return std::make_shared<Net::EmptyResponse>();
    }
  }

 private:
  const std::unique_ptr<IDataParser> _parser;
  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
};

}  // namespace

// The settings of one communicator. It can only be moved, since it owns its parser, so the methods
// that build from it take it by value and use it up. Designated initializers must name the fields
// in the order in which they are declared here.
struct NetworkCommunicatorBuilder::Stack {
  std::string Tag;
  std::unique_ptr<Net::IDataParser> Parser;
  // Gets the request and is a callback rather than a fixed text, so that the address can still
  // change after the communicator has been built.
  Base::Callback<std::string(const Net::INetworkRequest&)> ApiUrl;
  Net::NetworkDynamicTimeout::Steps Timeout;
  Delays RetriesDelays;
  // Must be set, since CreateRetrying wraps it in a callback that calls it without a check.
  Base::Callback<void(const Failure&, Ostrel::Core::IOstrelLogger&)> OnFinalFailure;
  // May stay empty, and then CreateRetrying installs no callback for retries.
  Base::Callback<void(const Failure&, Ostrel::Core::IOstrelLogger&)> OnRetry = {};
  // Whether the player waits for these requests. If he does, they can block his input, and the
  // network monitor measures them.
  bool IsOfTheGame = false;
  bool IsAlwaysOnline = false;  // works even if developers turn the network off
  Base::Callback<bool()> RefusesPages = nullptr;
  // A pointer, so that a change of the shared value also reaches communicators that already exist.
  // Null stands for no delay.
  const std::atomic<int32_t>* DelayMilliseconds =
      &Net::NetworkCommunicator::RequestsDelayMilliseconds;
};

// Moves the callbacks and the parser out of the stack one by one. The tag, the timeout and the
// flags are only read.
std::unique_ptr<Net::RetryingNetworkCommunicator> NetworkCommunicatorBuilder::CreateRetrying(
    Stack stack) {
  const auto logger =
      std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(GLog::GetLogger(), stack.Tag);
  // Null for requests that the player doesn't wait for, just like the monitor and the queue
  // blocker below.
  const auto debugger = stack.IsOfTheGame ? Net::NetworkCommunicatorDebugger::Current() : nullptr;
  Net::NetworkCommunicator::Parts sender{
      .ApiUrl = std::move(stack.ApiUrl),
      .DataReceiver = std::make_shared<Net::DataReceiver>(std::move(stack.Parser)),
      .RequestFactory = stack.IsAlwaysOnline ? std::make_shared<Net::WebClientRequestFactory>(false)
                                             : _parts.RequestFactory,
      .BackgroundWorker = _services.BackgroundWorker(),
      .Logger = logger,
      .Timeout = std::make_shared<Net::NetworkDynamicTimeout>(logger, stack.Timeout),
      .RefusesPages = std::move(stack.RefusesPages),
      .NetworkMonitor = stack.IsOfTheGame ? _services.NetworkMonitor() : nullptr,
      .QueueBlocker = stack.IsOfTheGame ? _parts.QueueBlocker : nullptr,
      .ServerTime = _services.ProjectedServerTime(),
      .DelayMilliseconds = stack.DelayMilliseconds,
      .Debugger = debugger};
  Net::RetryingNetworkCommunicator::Parts retrying{
      .Sender = std::make_unique<Net::NetworkCommunicator>(std::move(sender)),
      .CallDelayer = _parts.CallDelayer,
      .RetriesDelays = std::move(stack.RetriesDelays),
      .Logger = logger,
      .OnFinalFailure = [logger, fail = std::move(stack.OnFinalFailure)](
                            const Failure& failure) { fail(failure, *logger); },
      .Debugger = debugger};
  if (stack.OnRetry) {
    retrying.OnRetry = [logger, retry = std::move(stack.OnRetry)](const Failure& failure) {
      retry(failure, *logger);
    };
  }
  return std::make_unique<Net::RetryingNetworkCommunicator>(std::move(retrying));
}

std::unique_ptr<Net::AnyCommunicator> NetworkCommunicatorBuilder::CreateQueued(Stack stack) {
  // Read before the stack is moved into CreateRetrying. The initializers run in order, with the
  // parent first, so the later ones would otherwise read a stack that has been moved from. The
  // logger's tag is read early for the same reason.
  const bool isOfTheGame = stack.IsOfTheGame;
  const auto logger =
      std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(GLog::GetLogger(), stack.Tag);
  return std::make_unique<Net::QueuedNetworkCommunicator>(Net::QueuedNetworkCommunicator::Parts{
      .Parent = CreateRetrying(std::move(stack)),
      .MainThreadChecker = _services.MainThreadChecker(),
      .Logger = logger,
      .NetworkMonitor = isOfTheGame ? _services.NetworkMonitor() : nullptr,
      .QueueBlocker = isOfTheGame ? _parts.QueueBlocker : nullptr,
      .Debugger = isOfTheGame ? Net::NetworkCommunicatorDebugger::Current() : nullptr});
}

std::unique_ptr<Net::IDataParser> NetworkCommunicatorBuilder::CreateGameParser(
    const std::string& tag, bool isStaticData) {
  FlatbuffersDataHandler::Hooks hooks;
  // Only static data gets this check. For the game's data the hook stays unset.
  if (isStaticData) hooks.IsExpected = &StaticDataHelper::IsExpected;
  const auto logger = std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(GLog::GetLogger(), tag);
  hooks.AfterDataUpdated = [services = &_services, handleAlerts = _parts.HandleAlerts, logger](
                               const auto& batch, const Net::INetworkRequest& request) {
    PrintInBackground(*services->BackgroundWorker(), logger, batch);
    // The alert handler sees the batch first and can hold it back: if it returns false, the data
    // root doesn't notify anybody. Without a handler, each batch is passed on.
    if (!handleAlerts || handleAlerts(batch)) services->DataRoot()->NotifyDataUpdated(batch);
    // Runs even if the batch was held back. The updater is looked up for each answer and may be
    // null.
    if (services->DataUpdater()) services->DataUpdater()->UpdateAfterWebResponse(&request);
  };
  auto parser = std::make_unique<Net::FlatbuffersParser>(
      std::make_unique<FlatbuffersDataHandler>(*_services.DataRoot(), std::move(hooks)));
  // The game's data keeps the plain parser, so there a parsing error isn't turned into an empty
  // response.
  if (!isStaticData) return parser;
  return std::make_unique<StaticDataParser>(std::move(parser), logger);
}

// Ends a request of the game that has used up its retries: logs the failure, chooses a message for
// the player and reloads the game with it.
void NetworkCommunicatorBuilder::ReloadAfter(const Failure& failure,
                                             Ostrel::Core::IOstrelLogger& logger,
                                             bool isStaticData) {
  const Net::FailureReport report = Net::ParseError(failure, logger, Net::LogErrors::Yes);
  // Has to happen before the reload, so that the game then loads its static data from the other
  // address. Failures that aren't critical keep the current one.
  if (isStaticData && report.IsCritical) _services.NetworkSettings()->SwitchStaticDataUrl();
  // The server's own message is shown as it is. For other failures, Explain gets the kind of
  // trouble, and the endpoint and the error on separate lines as details.
  const std::string message = report.IsFromServer
                                  ? report.Message
                                  : Explain(_services, TroubleOf(failure.Exception),
                                            failure.Request->Endpoint() + "\n" + report.Message);
  IGameMaster::Reload(_services.ApplicationController(), message, report.IsCritical);
}

std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
NetworkCommunicatorBuilder::CreateNetworkCommunicator() {
  // The failure callback captures a copy of the builder, so it doesn't depend on how long this one
  // lives. It is mutable because ReloadAfter isn't const.
  return std::make_unique<Net::TypedCommunicator<FlatBuffersNetworkResponse>>(CreateQueued(
      {.Tag = "NETWORK",
       .Parser = CreateGameParser("NETWORK", false),
       .ApiUrl = [settings = _services.NetworkSettings()](auto&) { return settings->GetUrl(); },
       .Timeout = {10000, 5000, 5},
       .RetriesDelays = GameDelays,
       .OnFinalFailure = [*this](const Failure& failure,
                                 auto& logger) mutable { ReloadAfter(failure, logger, false); },
       .IsOfTheGame = true,
       // While the servers are closed for maintenance, they may answer with a web page.
       .RefusesPages =
           [data = _services.DataRoot()] {
             // Reads the alert on each call, so pages are refused again as soon as the alert is no
             // longer Maintenance.
             return data->Alert().Type() != Tables::AlertType::Maintenance;
           }}));
}

std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
NetworkCommunicatorBuilder::CreateStaticDataCommunicator() {
  // The player waits for static data too, so it counts as part of the game. Its address is asked
  // for through the settings, which lets a switch in ReloadAfter take effect.
  return std::make_unique<Net::TypedCommunicator<FlatBuffersNetworkResponse>>(CreateQueued(
      {.Tag = "STATIC_DATA_NETWORK",
       .Parser = CreateGameParser("STATIC_DATA_NETWORK", true),
       .ApiUrl = [settings =
                      _services.NetworkSettings()](auto&) { return settings->GetStaticDataUrl(); },
       .Timeout = {5000, 2500, 2},
       .RetriesDelays = StaticDataDelays,
       .OnFinalFailure = [*this](const Failure& failure,
                                 auto& logger) mutable { ReloadAfter(failure, logger, true); },
       .IsOfTheGame = true}));
}

// The common base for reports that the player doesn't wait for. IsOfTheGame stays false, and a
// final failure is only logged, so a lost report never reloads the game.
NetworkCommunicatorBuilder::Stack NetworkCommunicatorBuilder::CreateReportStack(
    std::string tag, std::unique_ptr<Net::IDataParser> parser) {
  return {.Tag = std::move(tag),
          .Parser = std::move(parser),
          .ApiUrl = [settings = _services.NetworkSettings()](auto&) { return settings->GetUrl(); },
          .Timeout = {10000, 5000, 5},
          .RetriesDelays = ReportDelays,
          .OnFinalFailure =
              [](const Failure& failure, auto& logger) {
                Net::ParseError(failure, logger, Net::LogErrors::Yes);
              }};
}

std::unique_ptr<Net::INetworkCommunicator<Net::JsonResponse>>
NetworkCommunicatorBuilder::CreateMonitoringNetworkCommunicator(
    Base::Callback<void(const Failure&)> onFailure) {
  Stack stack = CreateReportStack("MONITORING", std::make_unique<Net::JsonParser>());
  // Wraps the callback that the stack already has. The captures are initialized before the
  // assignment, so the old callback is safely moved into the new one before its field is
  // overwritten.
  stack.OnFinalFailure = [onFailure = std::move(onFailure), log = std::move(stack.OnFinalFailure)](
                             const Failure& failure, auto& logger) {
    // Called without a check, so the caller must pass a callback, unlike for error logs and
    // assets, where it may be empty.
    onFailure(failure);
    log(failure, logger);
  };
  return std::make_unique<Net::TypedCommunicator<Net::JsonResponse>>(
      CreateQueued(std::move(stack)));
}

std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>>
NetworkCommunicatorBuilder::CreateNetworkCommunicatorBI() {
  return std::make_unique<Net::TypedCommunicator<Net::EmptyResponse>>(
      CreateQueued(CreateReportStack("NETWORK_BI", std::make_unique<Net::EmptyParser>())));
}

std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>>
NetworkCommunicatorBuilder::CreateErrorLogNetworkCommunicator(
    Base::Callback<void(const Failure&)> onFailure) {
  return std::make_unique<Net::TypedCommunicator<Net::EmptyResponse>>(CreateQueued(
      {.Tag = "ERROR LOGGER",
       .Parser = std::make_unique<Net::EmptyParser>(),
       .ApiUrl = [settings = _services.NetworkSettings()](auto&) { return settings->GetUrl(); },
       .Timeout = {30000, 10000, 3},
       .RetriesDelays = GameDelays,
       .OnFinalFailure =
           [onFailure = std::move(onFailure)](const Failure& failure, auto& logger) {
             if (onFailure) onFailure(failure);
             // The requests that fail here are themselves reports of trouble, so this is the one
             // stack that doesn't log its failures as errors.
             Net::ParseError(failure, logger, Net::LogErrors::No);
           },
       .OnRetry =
           [](const Failure& failure, auto& logger) {
             // The cast gives null for other requests, so only bug reports warn about a retry. The
             // rest are repeated silently.
             if (!dynamic_cast<const Net::ReportBugRequest*>(failure.Request.get())) return;
             logger.Warning("cannot report bug\n" + Net::MessageOf(failure.Exception));
           },
       .IsAlwaysOnline = true}));
}

std::unique_ptr<Net::INetworkCommunicator<Net::BytesResponse>>
NetworkCommunicatorBuilder::CreateAssetsNetworkCommunicator(
    Base::Callback<void(const Failure&, bool isCritical)> onFailure) {
  // Uses CreateRetrying directly, so downloads don't pass through a queue.
  return std::make_unique<Net::TypedCommunicator<Net::BytesResponse>>(CreateRetrying(
      {.Tag = "NETWORK_ASSETS",
       .Parser = std::make_unique<Net::BytesParser>(),
       .ApiUrl =
           [settings = _services.NetworkSettings()](auto& request) {
             // A cast to a reference throws std::bad_cast if the type is wrong, so only asset
             // requests may be sent through this communicator.
             const auto& download = dynamic_cast<const GetAssetRequest&>(request);
             // Must come before GetAssetsUrl, which returns the address that was chosen last. This
             // runs for each request, so each download can have its own.
             settings->SwitchAssetsUrl(download.AssetRequest->Address);
             return settings->GetAssetsUrl();
           },
       .Timeout = {10000, 5000, 5},
       .RetriesDelays = PicturesDelays,
       .OnFinalFailure =
           [onFailure = std::move(onFailure)](const Failure& failure, auto& logger) {
             // Comes before the check of the callback, so that the failure is logged even if
             // nobody listens.
             const bool isCritical =
                 Net::ParseError(failure, logger, Net::LogErrors::Yes).IsCritical;
             if (onFailure) onFailure(failure, isCritical);
           },
       .IsAlwaysOnline = true,
       // No delay here: the asset loader already applies the delay that developers can set.
       .DelayMilliseconds = nullptr}));
}

}  // namespace Brannick::Data

// Commands that cause errors or start jobs that don't end, to test how the game reacts.
#include <chrono>
#include <stdexcept>
#include <thread>

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "development/console_commands.h"
#include "framework/core/threading/background_worker.h"
#include "framework/core/threading/thread_info.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/services/performance/anr_detector.h"
#include "net/requests/start_requests.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/scene/component.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "services/reports/error_logger.h"

namespace Brannick::Development {
namespace {

using Ostrel::Core::Threading::BackgroundAction;
using Services = ServiceLocator;

class ExceptionThrower final : public Platform::Component {
 public:
  void OnFirstFrame() override { throw std::runtime_error("Explicitly created Bevitor exception"); }
};

class NothingInstantiator final : public Platform::Component {
 public:
  void OnFirstFrame() override { Platform::Copy(*Platform::Handle<Platform::GameObject>()); }
};

const Platform::Registered<ExceptionThrower, NothingInstantiator> registered;

template <class Component>
void AddToScene() {
  const auto& roots = Platform::Runtime::Current().ActiveScene().Roots();
  if (!roots.empty()) roots.front()->template Add<Component>();
}

void FailInResponse(Services& services) {
  Send<Net::EmptyRequest>(services, &services, false).Finally([] {
    static_cast<void>(Platform::Handle<Platform::GameObject>()->Name());
  });
}

// Throws in a thread that doesn't belong to a pool.
void ThrowInThread() {
  std::jthread([] {
    Platform::Log::Guard(
        [] { throw std::runtime_error("Explicitly created exception in thread"); });
  });
}

bool Spawn(const Services& services, BackgroundAction action, std::string_view name) {
  return services.BackgroundWorker()->TryExecuteOnBackgroundThread(std::move(action), name) !=
         nullptr;
}

std::string Started(bool isStarted) {
  return isStarted ? "Thread started" : "Thread could not be started!";
}

std::string StartEndlessJob(Services& services) {
  return Started(Spawn(
      services,
      [](const auto&, const auto& run) {
        while (!run->IsShutdown())
          run->Wait("never ending");
      },
      "NeverEndingThread"));
}

std::string WaitForReload(Services& services) {
  return Started(Spawn(
      services,
      [](const auto& dispatcher, const auto& run) {
        GLog::Info("[BG-THREAD] Waiting for reload thread started");
        while (!run->IsShutdown() && !dispatcher->IsAppShuttingDown())
          run->Wait(100, "waiting for reload");
        GLog::Info("[BG-THREAD] Waiting for reload thread ending - cannot dispatch on main thread");
      },
      "WaitForReloadThread"));
}

std::string WaitFor(Services& services, int32_t milliseconds) {
  return Started(Spawn(
      services,
      [milliseconds](const auto&, const auto& run) {
        GLog::Info(Base::Format("[BG-THREAD] Waiting for milliseconds thread started for {0} ms",
                                milliseconds));
        run->Wait(milliseconds, "waiting for milliseconds");
        GLog::Info("[BG-THREAD] Waiting for milliseconds thread finished");
      },
      "WaitForMillisecondsThread"));
}

void GenerateStallFile(Services& services) {
  Ostrel::Vantic::Performance::ANR::ANRDetector detector(services.FileStorage());
  detector.SetSaver(ErrorLoggerBehaviour::Instance());
  detector.GenerateTestFile();
}

const CommandGroup ApplicationControlCommands(
    "app.",
    {
        {"throw-exception", [] { throw std::runtime_error("Explicitly created exception"); }},
        {"throw-exception-in-behaviour", AddToScene<ExceptionThrower>},
        {"throw-exception-in-instantiate", AddToScene<NothingInstantiator>},
        {"throw-exception-in-network-response", FailInResponse},
        {"throw-exception-in-thread", ThrowInThread},
        {"throw-exception-in-thread-pool",
         [](Services& services) {
           Spawn(
               services,
               [](const auto&, const auto&) {
                 throw std::runtime_error("Explicitly created exception in thread pool");
               },
               "ThrowExceptionInThreadPool");
         }},
        {"spin-up-never-ending-thread", StartEndlessJob},
        {"spin-up-thread-waiting-for-app-reload", WaitForReload},
        {"spin-up-thread-and-wait", WaitFor},
        {"anr",
         [](int32_t seconds) { std::this_thread::sleep_for(std::chrono::seconds(seconds)); }},
        {"generate-anr-file", GenerateStallFile},
    });

std::string ListThreads(const Services& services) {
  const std::string line(25, '-');
  const auto info = services.ThreadPool()->GetThreadsInfo();
  std::string text;
  for (const auto& [title, threads] : {std::pair("Threads in use:", info.ThreadsInUse),
                                       std::pair("Free threads:", info.FreeThreads)}) {
    text += Base::Format("{0}\n{1}\nNumber | Action name | Thread name | IsShutDown\n{1}\n", title,
                         line);
    for (const auto& thread : threads) {
      text += Base::Format("{0} | {1} | {2} | {3}\n", thread->ThreadNumber(),
                           thread->CurrentActionName(), thread->ThreadName(),
                           thread->IsShutdown() ? "true" : "false");
    }
  }
  return text;
}

const CommandGroup BackgroundThreadsCommands(
    "threads.",
    {
        {"spawn-some-threads",
         [](Services& services) {
           Spawn(
               services,
               [](const auto& dispatcher, const auto& run) {
                 run->Wait(1000, "long running");
                 dispatcher->TryExecuteOnMainThreadAsync(
                     [] { GLog::Info("Long running with dispatcher has ended"); });
               },
               "Long running with dispatcher");
           Spawn(
               services, [](const auto&, const auto& run) { run->Wait(2000, "2 seconds"); },
               "2 sec action");
         }},
        {"spawn-and-throw",
         [](Services& services) {
           Spawn(
               services,
               [](const auto&, const auto&) { throw std::runtime_error("Thrown in a thread"); },
               "throw exception");
         }},
        {"print-threads", [](Services& services) { return ListThreads(services); }},
    });

}  // namespace
}  // namespace Brannick::Development

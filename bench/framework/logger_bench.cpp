/*
 * Times the same info line in the game's logger and in spdlog, so that the goal can compare what
 * the caller pays. Both benchmarks use one temporary folder, and each deletes it at its end.
 */
#include <spdlog/async.h>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/spdlog.h>

#include <filesystem>

#include "bench/goals.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/log/log_io.h"
#include "framework/core/log/ostrel_logger.h"

namespace {

using namespace Ostrel::Core;

// A log line that is not printed may cost its caller no more than in spdlog, a common asynchronous
// file logger.
const Bench::RatioGoal goal("BM_InfoNotPrinted", "BM_SpdlogInfo", 1);

constexpr const char* Message = "[NET] request answered: GetWorldState, 200, 1834 bytes, 83 ms";

const std::filesystem::path folder = std::filesystem::temp_directory_path() / "logger_bench";

struct BenchFolder final : ILogPathProvider {
  std::string GetPath() override { return folder.string(); }
};

void BM_InfoNotPrinted(benchmark::State& state) {
  const auto file = std::make_shared<LogIO>(std::make_shared<BenchFolder>(),
                                            std::make_shared<UnixTimeProvider>());
  {
    // The inner block destroys the logger before the folder is deleted.
    OstrelLogger logger(std::make_shared<TimestampGenerator>(), file, nullptr);
    logger.IsVerboseMode = false;
    logger.SetDispatcher(std::make_shared<Threading::DispatcherMock>());
    for (auto _ : state)
      logger.Info(Message);
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(BM_InfoNotPrinted);

void BM_SpdlogInfo(benchmark::State& state) {
  // The pool must exist before the logger, which uses it: a queue of 8192 messages and one writing
  // thread.
  spdlog::init_thread_pool(8192, 1);
  {
    // With the nonblocking factory, a full queue overwrites its oldest messages, so the caller
    // doesn't wait for the disk.
    const auto logger = spdlog::basic_logger_mt<spdlog::async_factory_nonblock>(
        "bench", (folder / "spdlog.log").string(), true);
    for (auto _ : state)
      logger->info(Message);
  }
  spdlog::drop_all();
  // Ends the writing thread, so that it no longer uses the file when the folder is removed.
  spdlog::shutdown();
  std::filesystem::remove_all(folder);
}
BENCHMARK(BM_SpdlogInfo);

}  // namespace

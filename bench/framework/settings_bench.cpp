/*
 * Times reads and writes of single settings through the same storage classes, backed by a file in
 * a temporary folder. Each benchmark builds its own `StoredSettings`, whose destructor removes the
 * folder again.
 */
#include <thread>

#include "bench/goals.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/services/storage/local_data.h"
#include "platform/frame/runtime.h"

namespace {

using namespace Ostrel;
using namespace Ostrel::Core::Threading;

const Bench::TimeGoal flagGoal("BM_ReadFlag", 500);
const Bench::TimeGoal textGoal("BM_ReadText", 500);
const Bench::TimeGoal listGoal("BM_ReadListOf300", 10'000);
const Bench::TimeGoal writeGoal("BM_WriteSetting", 10'000);

std::filesystem::path BenchFolder() {
  return std::filesystem::temp_directory_path() / "settings_bench";
}

// Settings in a real file, which a background thread writes.
struct StoredSettings {
  // This body runs before the members are destroyed. The pool has to stop first, or a background
  // job could still write into the folder while it is being deleted.
  ~StoredSettings() {
    Pool->Shutdown();
    while (Pool->IsRunning(true))
      std::this_thread::yield();
    std::filesystem::remove_all(BenchFolder());
  }

  const Platform::Runtime Runtime;
  // The order of the members matters: `Storage` is built from `Pool`, and `Group` from `Storage`.
  const std::shared_ptr<ThreadPool> Pool =
      std::make_shared<ThreadPool>(false, nullptr, std::make_shared<Core::TimestampGenerator>());
  Vantic::PlayerPrefsLocalDataStorage Storage{
      nullptr, "KP_", std::make_shared<Platform::SettingsStore>(BenchFolder() / "settings"),
      std::make_shared<BackgroundWorker>(Pool, std::make_shared<DispatcherMock>())};
  Vantic::LocalDataGroup Group{nullptr, "player", Storage};
};

template <class T>
void Read(benchmark::State& state, const T& value) {
  StoredSettings settings;
  auto& setting = settings.Group.Create<T>("setting");
  setting.Set(value);
  for (auto _ : state)
    benchmark::DoNotOptimize(setting.Get());
}

void BM_ReadFlag(benchmark::State& state) {
  Read(state, true);
}
BENCHMARK(BM_ReadFlag);

void BM_ReadText(benchmark::State& state) {
  // The type is given explicitly, since a literal would make `T` an array of characters.
  Read<std::string>(state, "a text of usual length");
}
BENCHMARK(BM_ReadText);

void BM_ReadListOf300(benchmark::State& state) {
  std::vector<uint64_t> ids;
  // The ids run from 1,000,000 to 3,367,781, so each has seven digits.
  for (uint64_t i = 0; i < 300; ++i)
    ids.push_back(1'000'000 + i * 7919);
  Read(state, ids);
}
BENCHMARK(BM_ReadListOf300);

void BM_WriteSetting(benchmark::State& state) {
  StoredSettings settings;
  auto& setting = settings.Group.Create<int64_t>("setting");
  int64_t value = 0;
  for (auto _ : state)
    setting.Set(++value);
}
BENCHMARK(BM_WriteSetting)->UseRealTime();

}  // namespace

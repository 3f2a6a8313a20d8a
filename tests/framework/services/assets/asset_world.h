/*
 * Builds the surroundings of the asset system for tests: a frame loop, a thread pool, a dispatcher
 * for the main thread, a log and the services made from them. Background work hands its results to
 * the dispatcher, and Step runs these before it advances the game by a frame. StepUntil repeats
 * that until a condition holds. Helper functions make the bytes of small files and put them on the
 * device or among the packed files.
 */
#pragma once

#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "framework/core/kernel/application_controller.h"
#include "framework/core/kernel/main_thread_dispatcher.h"
#include "framework/services/assets/asset_services.h"
#include "framework/services/assets/assets_config.h"
#include "platform/device/host.h"
#include "platform/effects/png.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Assets {

// Plays the application for code that wants to hear of its events. The events are public, so a
// test can raise a quit or a reload by itself. Handlers for the focus are ignored and never
// called.
struct TestApplication final : Core::IApplicationController {
  void AddOnApplicationQuit(const Handler& handler) override { Quit.SubscribeOnceAsWeak(handler); }
  void AddOnApplicationReload(const Handler& handler) override {
    Reload.SubscribeOnceAsWeak(handler);
  }
  void AddOnApplicationPause(const FlagHandler& handler) override {
    Pause.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationPaused(bool isPaused) override {
    Pause.Invoke(Core::GenericEventArgs<bool>(isPaused));
  }
  void AddOnApplicationFocus(const FlagHandler&) override {}
  void NotifyApplicationFocus(bool) override {}

  Core::BevitorWeakEvent<Core::EventArgs> Quit;
  Core::BevitorWeakEvent<Core::EventArgs> Reload;
  Core::BevitorWeakEvent<Core::GenericEventArgs<bool>> Pause;
};

using Bytes = std::vector<uint8_t>;

inline Bytes BytesOf(std::string_view text) {
  return {text.begin(), text.end()};
}

// A picture of one colour.
inline Bytes PictureOf(int size, std::array<uint8_t, 4> color) {
  // Four bytes per pixel: a size of 4 gives 16 pixels, or 64 bytes, before they are encoded.
  Platform::Bitmap image{size, size, {}};
  for (int i = 0; i < size * size; ++i)
    image.Pixels.insert(image.Pixels.end(), color.begin(), color.end());
  return Platform::EncodePng(image);
}

// Creates missing folders and replaces an existing file. Binary mode keeps bytes that look like
// line ends unchanged.
inline void WriteFile(const std::filesystem::path& path, const Bytes& content) {
  std::filesystem::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary)
      .write(reinterpret_cast<const char*>(content.data()),
             static_cast<std::streamsize>(content.size()));
}

// Provides what the asset system needs from a running game, such as threads, a clock and a log. The
// device has no files yet.
struct AssetWorld {
  // Waits until the threads of the pool have ended. The members are destroyed after this body, and
  // no background work may run into that.
  ~AssetWorld() {
    Dispatcher->ShutDown();
    Pool->Shutdown();
    while (Pool->IsRunning(true))
      std::this_thread::yield();
  }

  // Queued actions come first, so the frame that follows already sees what the background threads
  // delivered.
  void Step() {
    Dispatcher->RunQueuedActions();
    Runtime.Step(1.0 / 60);
  }
  // Checks the condition before the first step, so one that already holds costs no frame. The
  // limit is 20 seconds of real time, because background threads don't follow the clock of the
  // game. The short sleep gives them time to work. The exception is a std::logic_error, which
  // tests can tell from the std::runtime_error of the asset code.
  template <class Condition>
  void StepUntil(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end)
        throw std::logic_error("The condition was never met");
      Step();
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
  }

  std::filesystem::path DataFolder() const {
    return Platform::Host::Current().Device().PersistentDataFolder;
  }
  void Pack(const std::string& name, const Bytes& content) const {
    WriteFile(Platform::Host::Current().Packed().Folder() / name, content);
  }

  // The order of the members matters, since each may use those above it: Pool takes Logger and
  // Clock, Worker takes Pool and Dispatcher, and Runner and Config are added to Configs. Runtime
  // comes first and is therefore destroyed last.
  Platform::Runtime Runtime;
  const std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  const std::shared_ptr<Core::Threading::MainThreadDispatcher> Dispatcher =
      std::make_shared<Core::Threading::MainThreadDispatcher>();
  const std::shared_ptr<Core::TimestampGenerator> Clock =
      std::make_shared<Core::TimestampGenerator>();
  const std::shared_ptr<Core::Threading::ThreadPool> Pool =
      std::make_shared<Core::Threading::ThreadPool>(true, Logger, Clock);
  const std::shared_ptr<Core::Threading::BackgroundWorker> Worker =
      std::make_shared<Core::Threading::BackgroundWorker>(Pool, Dispatcher);
  Platform::GameObject& Configs = Platform::GameObject::Create("configs");
  Wrappers::DefaultCoroutineRunner& Runner = Configs.Add<Wrappers::DefaultCoroutineRunner>();
  AssetsConfig& Config = Configs.Add<AssetsConfig>();
  TestApplication Application;
  // Comes last because it gathers the objects above. It refers to Runner and the unload helper
  // without owning them, as both are components of Configs.
  AssetServices Services{
      .Logger = Logger,
      .Dispatcher = Dispatcher,
      .BackgroundWorker = Worker,
      .FileStorage = std::make_shared<Vantic::FileStorage>(DataFolder()),
      .CoroutineRunner = Base::Weak<Wrappers::ICoroutineRunner>(&Runner),
      .BundleUnloadHelper = &Configs.Add<AssetBundleUnloadHelper>(),
  };
};

}  // namespace Ostrel::Vantic::Assets

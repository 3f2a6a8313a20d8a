#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/services/performance/game_performance_loader.h"
#include "framework/services/performance/texture_memory_profiler.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/host.h"
#include "platform/effects/texture.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic::Performance {
namespace {

std::shared_ptr<Platform::Texture> MakeTexture(std::string name, int width) {
  auto texture = std::make_shared<Platform::Texture>(
      Platform::Bitmap{width, 256, std::vector<uint8_t>(static_cast<size_t>(width) * 256 * 4)});
  texture->SetName(std::move(name));
  return texture;
}

TEST(TextureMemoryProfilerTest, ListsTheLargestTexturesFirst) {
  const Platform::Runtime runtime;
  TextureMemoryProfiler profiler;
  const auto known = MakeTexture("known", 512);
  EXPECT_GE(profiler.NeglectCurrentTextures(), 1);
  const auto small = MakeTexture("small hero", 256), large = MakeTexture("large hero", 1024),
             other = MakeTexture("other", 512);
  FileStorage files(Platform::Host::Current().Device().PersistentDataFolder);
  EXPECT_EQ(profiler.DumpTextures(0.25F, "hero", &files),
            "large hero=Rgba32 : 1024x256 : MipCount=1 : MemUsage=1MB\n"
            "small hero=Rgba32 : 256x256 : MipCount=1 : MemUsage=0.25MB\n"
            "================================\n"
            "Textures Count: 3\n"
            "Total Memory: 1.75MB\n"
            "Total Memory (Filtered): 1.25MB\n");
  EXPECT_EQ(files.GetAllFilesInDirectory("runtime_textures", false).size(), 2);
}

TEST(GamePerformanceLoaderTest, StartsTheMeasurementOncePerProcess) {
  Platform::Runtime runtime;
  const auto telemetry = std::make_shared<Ports::RecordingFrameTelemetry>();
  Ports::OutsideServices::Current().FrameTelemetry = telemetry;
  for (int i = 0; i < 2; ++i) {
    Platform::GameObject::Create("loader").Add<GamePerformanceLoader>();
    runtime.Step(0.1);
    runtime.Step(0.1);
  }
  EXPECT_EQ(telemetry->Starts, 1);
  Kernel::ProcessState::Reset();
}

}  // namespace
}  // namespace Ostrel::Vantic::Performance

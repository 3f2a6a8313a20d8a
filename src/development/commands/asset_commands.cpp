// Commands for the files that the game downloads, and for the memory of its textures.
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "data/root/graphic_files_helper.h"
#include "development/console_commands.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/assets/development_providers.h"
#include "framework/services/assets/resource_cleaner.h"
#include "framework/services/performance/texture_memory_profiler.h"
#include "framework/services/storage/file_storage.h"
#include "net/transport/network_communicator.h"
#include "platform/device/host.h"
#include "services/log/glog.h"

namespace Brannick::Development {
namespace {

using Ostrel::Vantic::Assets::AssetInfo;
using Ostrel::Vantic::Performance::TextureMemoryProfiler;
using Services = ServiceLocator;

// The command only tests the loading, so the file is released at once.
std::string Load(const Services& services, const AssetInfo& info) {
  // An empty file name means that nothing was found for the id or name, so nothing is requested.
  if (info.FileName.empty()) return "There is no such file";
  const auto handle = services.AssetsLoader()->LoadAssetAsync(info);
  // The command's answer says only that the loading was started. This callback writes to the log
  // whether the asset was there.
  handle->OnCompleted(
      {services.AssetsLoader(), [](Ostrel::Vantic::Assets::AssetHandle& loaded) {
         GLog::Info(Base::Format("asset {0}: {1}", loaded.Info().ToString(),
                                 loaded.HasAsset<Platform::Asset>() ? "loaded" : "missing"));
         loaded.Release();
       }});
  return "Loading " + info.FileName;
}

TextureMemoryProfiler& Textures() {
  // Created at the first use and kept until the game ends, so that the textures neglected by one
  // command are still known to the next ones. A new profiler for each command would forget them.
  static TextureMemoryProfiler profiler;
  return profiler;
}

// The full name of a command is the prefix and its entry, such as `assets.get`. The parameters
// other than `Services&` are the command's arguments, and the optional ones may be left out.
const CommandGroup AssetsCommands(
    "assets.",
    {
        {"remote",
         [](Services& services) {
           std::string text;
           for (const auto& [id, file] : services.DataRoot()->GraphicFilesCache().Data())
             text += Base::Format("{0} : {1}\n", id, file->Data().Name().value_or(""));
           GLog::Info(text);
         }},
        {"update",
         [](Services& services) {
           // The update is requested only if it is due. "Updating" doesn't mean that it has ended,
           // which only the log shows.
           if (!services.GraphicFilesHelper()->IsUpdateRequired()) return "The list is up to date";
           services.GraphicFilesHelper()->UpdateIfRequired(
               [] { GLog::Info("the list of graphics is up to date"); });
           return "Updating";
         }},
        {"png",
         [](Services& services) {
           // Tests the loading with one fixed picture, so that no id has to be looked up.
           return Load(services, services.DataRoot()->GraphicFilesCache().Convert("hero_odrun"));
         }},
        {"get",
         [](Services& services, uint64_t id, std::optional<std::string> name) {
           // With a name, both values are used as typed without asking the cache, so files that it
           // doesn't list can be tried too. With the id alone, the cache supplies the file.
           return Load(services, name ? AssetInfo(id, *name)
                                      : services.DataRoot()->GraphicFilesCache().Convert(id));
         }},
        {"clean",
         [](Services& services) {
           services.ResourceCleaner()->Clean({.Force = true, .ForceUnload = true});
         }},
        {"remove_all",
         [](Services& services) { services.FileStorage()->RemoveDirectory("assets", true); }},
        {"convert.bundlename",
         [](Services& services, std::string name) {
           return services.DataRoot()->GraphicFilesCache().Convert(name).ToString();
         }},
        {"convert.fileid",
         [](Services& services, uint64_t id) {
           return services.DataRoot()->GraphicFilesCache().Convert(id).ToString();
         }},
        {"provider",
         [](std::optional<int32_t> number) {
           Platform::SettingsStore& settings = *Platform::Host::Current().Settings();
           // Stored before it is read back, so the answer is the value that the settings hold now.
           // Without a number, the command only shows it.
           if (number) settings.SetInteger(Ostrel::Vantic::Assets::PREFABS_PROVIDER_TAG, *number);
           return settings.GetInteger(Ostrel::Vantic::Assets::PREFABS_PROVIDER_TAG);
         }},
        {"delay",
         [](int32_t milliseconds) {
           // One value for the whole program, which stays until it is set again. This command
           // doesn't store it in the settings.
           Net::NetworkCommunicator::AssetsDelayMilliseconds = milliseconds;
         }},
    });

const CommandGroup TextureCommands(
    "perf.textures.",
    {
        {"dump",
         [](Services& services, int32_t megabytes) {
           // Unlike `memory`, this hands the file storage to the profiler and takes no name.
           GLog::Info(Textures().DumpTextures(static_cast<float>(megabytes), "",
                                              services.FileStorage().get()));
         }},
        {"memory",
         [](int32_t megabytes, std::string name) {
           GLog::Info(Textures().DumpTextures(static_cast<float>(megabytes), name));
         }},
        {"neglect.current",
         [] {
           return Base::Format("current textures count: {0}", Textures().NeglectCurrentTextures());
         }},
        {"neglect.reset",
         [] {
           Textures().ResetNeglectedTextures();
           return "textures mark cleared";
         }},
    });

}  // namespace
}  // namespace Brannick::Development

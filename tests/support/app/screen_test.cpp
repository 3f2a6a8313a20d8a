/*
 * Builds the surroundings in which a single screen can run. The constructor connects the services,
 * stores the sample tables, logs a player in and finally instantiates the panels manager, which
 * needs all of that. Files come from the build folder through `FindFile`, and `LoadBundles` and
 * `LoseFiles` replace that lookup for later loads.
 */
#include "tests/support/app/screen_test.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <utility>

#include "app/contract/panel_type.h"
#include "app/panels/panels_settings.h"
#include "base/json.h"
#include "base/record.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/texts.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/assets/asset_bundle.h"
#include "framework/services/assets/sprites.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/effects/png.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/paths.h"

using namespace Brannick;

namespace {

struct PictureFile {
  uint64_t Id = 0;
  std::string Name;
  RECORD(Id, Name);
};

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Returns a picture or, if `withBundles`, a bundle that the sample game's server would send.
// Returns null for sounds and unknown files.
std::shared_ptr<Platform::Asset> FindFile(uint64_t fileId, bool withBundles) {
  // The list is read once per process, at the first request, and then serves all tests of the
  // program.
  static const auto files = [] {
    std::map<uint64_t, std::filesystem::path> paths;
    const auto folder = BuildFolder() / "content/graphics";
    const auto list = Base::FromJson<std::vector<PictureFile>>(ReadFile(folder / "list.json"));
    for (const PictureFile& file : list)
      paths[file.Id] = folder / file.Name;
    return paths;
  }();
  const auto file = files.find(fileId);
  if (file == files.end()) return nullptr;
  const bool isPicture = file->second.extension() == ".png";
  const bool isSound = file->second.extension() == ".bank";
  // Without bundles, a known file that is no picture counts as missing.
  if (isSound || (!isPicture && !withBundles)) return nullptr;
  const std::string bytes = ReadFile(file->second);
  if (!isPicture) {
    Ostrel::Vantic::Assets::AssetBundle bundle({bytes.begin(), bytes.end()});
    return bundle.LoadAllAssets().front();
  }
  auto image = Platform::DecodePng({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  return Ostrel::Vantic::Assets::MakeSprite(std::move(*image), file->second.filename());
}

template <int32_t number>
struct OtherScreen : PanelBehaviour {
  OtherScreen() : PanelBehaviour(static_cast<Brannick::PanelType>(number)) {}
};

// Each test program contains only one group of screens. This function adds an empty screen for each
// screen of the other groups, so that tests see which one was opened. PanelType::Unknown gets none.
template <int32_t... numbers>
bool AddOtherScreens(std::integer_sequence<int32_t, numbers...>) {
  // The sequence starts at 0 but the screens at 1, hence `number + 1` below. So `OtherScreen<1>`
  // is registered under the name "OtherScreen0".
  static const std::array names{"OtherScreen" + std::to_string(numbers)...};
  const App::PanelsSettings known;
  const auto add = [&]<int32_t number>() {
    // A screen with an asset path is part of this program, and a second one must not take its
    // place.
    if (!known.GetPanelAssetPath(static_cast<PanelType>(number + 1)).empty()) return;
    const Platform::Registered<OtherScreen<number + 1>> registered(names[number]);
  };
  (add.template operator()<numbers>(), ...);
  return true;
}

}  // namespace

ScreenTest::ScreenTest() : _pools(Logger, std::make_shared<Ostrel::Vantic::ResourceManager>()) {
  Platform::Host::Current().UsePackedFiles(BuildFolder() /
                                           Ostrel::Core::CodeStatics::PackedFolder());
  Services.SetPlayerProfile(&_profile);
  Services.SetPrefabsPools(&_pools);
  _pictures.FindBy([](uint64_t fileId) { return FindFile(fileId, false); });
  Services.SetBadgeActions(&_badgeActions);
  Services.SetAssetsLoader(&_pictures.Loader);
  Services.SetPanelsManager(nullptr, {});
  TestGameMaster::Use(Services);
  ReceiveSample<Tables::GameSettings>();
  ReceiveSample<Tables::StaticClientStrings>();
  LogIn();
  Services.SetAnalytics(&_analytics);
  Services.SetNetworkCommunicatorBI(&_behaviour);
  // The store and the seen badges are optional members so that they can be constructed here, after
  // the tables have arrived and the player has logged in.
  Services.SetStore(&_store.emplace(Services, Logger, Application));
  _store->Initialize();
  Services.SetSeenBadges(&_seenBadges.emplace(Services));
  Services.SetBadgeActions(&_badgeActions);
  // A static variable, so the empty screens are registered by the first test of the process only.
  // One entry fewer than the enum has, because Unknown is left out.
  [[maybe_unused]] static const bool areAllThere = AddOtherScreens(
      std::make_integer_sequence<int32_t, Base::kEnumEntries<PanelType>.size() - 1>());
  Platform::Template::Load("UI/PanelsManager")->Instantiate(&Platform::Canvas::Create());
  Driver.Step(2);
}

// Destroys the scene before the services, as the game does.
ScreenTest::~ScreenTest() {
  // The members are destroyed after this body, so objects of the scene can still reach the store
  // and the badges while they go.
  Runtime.RemoveScene(Runtime.ActiveScene());
}

void ScreenTest::LoadBundles() {
  _pictures.FindBy([](uint64_t fileId) { return FindFile(fileId, true); });
}

void ScreenTest::LoseFiles() {
  struct Unreadable final : Platform::Asset {};
  // The loader gets an asset, not null, but its type is none that a screen could ask for.
  _pictures.FindBy([](uint64_t) { return std::make_shared<Unreadable>(); });
}

void ScreenTest::Open(PanelOpening opening) {
  Screens().Open(std::move(opening));
  Driver.Step(2);
}

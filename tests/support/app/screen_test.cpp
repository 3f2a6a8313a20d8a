#include "tests/support/app/screen_test.h"

#include "data/tables/static/game_settings.h"
#include "data/tables/static/texts.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/paths.h"

using namespace Brannick;

namespace {

// Has the services of the test.
class TestGameMaster final : public IGameMaster {
 public:
  Brannick::ServiceLocator* ServiceLocator() const override { return Services; }
  void LoadGame(Ostrel::Core::IDependencyInjector&) override {}
  void LoadingStateChanged(const GameLoadingEventArgs&) override {}
  const std::optional<GameLoadingEventArgs>& LastLoadingState() const override { return _state; }
  void ReloadInternal(IApplicationController*, std::string_view message, bool isForced) override {
    Services->ApplicationController()->ReloadGame(message, isForced);
  }

  Brannick::ServiceLocator* Services = nullptr;

 private:
  std::optional<GameLoadingEventArgs> _state;
};

}  // namespace

ScreenTest::ScreenTest() : _pools(Logger, std::make_shared<Ostrel::Vantic::ResourceManager>()) {
  Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
  Services.SetPlayerProfile(&_profile);
  Services.SetPrefabsPools(&_pools);
  Services.SetPanelsManager(nullptr, {});
  Platform::GameObject::Create("GameMaster").Add<TestGameMaster>().Services = &Services;
  ReceiveSample<Tables::GameSettings>();
  ReceiveSample<Tables::StaticClientStrings>();
  LogIn();
  Platform::Template::Load("UI/PanelsManager")->Instantiate(&Platform::Canvas::Create());
  Driver.Step(2);
}

ScreenTest::~ScreenTest() = default;

void ScreenTest::Open(PanelType type, PanelSetupConfigPointer config) {
  Screens().ShowPanel(type, std::move(config));
  Driver.Step(2);
}

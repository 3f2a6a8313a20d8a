#include "tests/support/app/screen_test.h"

#include "data/tables/static/game_settings.h"
#include "data/tables/static/texts.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/paths.h"

using namespace Brannick;

ScreenTest::ScreenTest() : _pools(Logger, std::make_shared<Ostrel::Vantic::ResourceManager>()) {
  Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
  Services.SetPlayerProfile(&_profile);
  Services.SetPrefabsPools(&_pools);
  Services.SetPanelsManager(nullptr, {});
  TestGameMaster::Use(Services);
  ReceiveSample<Tables::GameSettings>();
  ReceiveSample<Tables::StaticClientStrings>();
  LogIn();
  Platform::Template::Load("UI/PanelsManager")->Instantiate(&Platform::Canvas::Create());
  Driver.Step(2);
}

ScreenTest::~ScreenTest() = default;

void ScreenTest::Open(PanelOpening opening) {
  Screens().Open(std::move(opening));
  Driver.Step(2);
}

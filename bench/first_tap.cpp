// Runs the client with the data that an earlier run has left in the given folder, and taps as soon
// as the main screen allows it. Prints a line when the tap has had an effect. start_bench.cpp
// measures how long that takes.
#include <cstdio>
#include <memory>

#include "app/contract/game_master.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "client/client.h"
#include "platform/device/application.h"
#include "platform/picture/screen_picture.h"
#include "tests/support/platform/test_driver.h"

namespace {

using namespace Brannick;

class Player {
 public:
  void AfterFrame() {
    Platform::ScreenPicture::Current().Draw(540, 960);
    if (_hasTapped) {
      if (--_framesLeft == 0) Platform::Application::Current().Quit();
      return;
    }
    const auto* const game = IGameMaster::FindGameMaster();
    const auto* const services = game ? game->ServiceLocator() : nullptr;
    if (!services || !game->LastLoadingState()) return;
    if (!_driver) _driver = std::make_unique<Platform::TestDriver>(Platform::Runtime::Current());
    if (game->LastLoadingState()->State == GameLoadingState::WaitingForPrivacyPolicyAccept) {
      static_cast<void>(_driver->Tap("Accept"));
    }
    const auto* const panels = services->PanelsManager();
    if (!panels || !panels->IsVisible(PanelType::MainScreen)) return;
    if (!_driver->Tap("BottomMenu/Heroes") || !_driver->IsSeen("DeckTab")) return;
    std::puts("tapped");
    std::fflush(stdout);
    _hasTapped = true;
  }

 private:
  std::unique_ptr<Platform::TestDriver> _driver;
  bool _hasTapped = false;
  // The client runs for this many more frames after the tap, so that loading and saving can end.
  int _framesLeft = 300;
};

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) return 2;
  Player player;
  return Client::Run({.IsHeadless = true,
                      .DataFolder = arguments[1],
                      .IsVeteran = true,
                      .HasTutorials = false,
                      .AfterFrame = [&] { player.AfterFrame(); }})
             ? 0
             : 1;
}

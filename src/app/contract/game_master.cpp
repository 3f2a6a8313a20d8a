#include "app/contract/game_master.h"

#include "app/contract/application_controller.h"

namespace Brannick {

IGameMaster* IGameMaster::FindGameMaster() {
  return dynamic_cast<IGameMaster*>(Instance());
}

void IGameMaster::Reload(IApplicationController* applicationController, std::string_view message,
                         bool isForced) {
  if (IsExiting()) return;
  if (IGameMaster* const gameMaster = FindGameMaster()) {
    gameMaster->ReloadInternal(applicationController, message, isForced);
  } else if (applicationController) {
    applicationController->ReloadGame(message, isForced);
  }
}

}  // namespace Brannick

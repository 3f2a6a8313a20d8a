/*
 * Looks for an alert in the tables that a server answer has updated, and decides whether the game
 * may go on. Maintenance and an old client each lead to a scene of their own, a login on another
 * device to a restart. The alert is read from the data root, so the answer must be stored there
 * before Handle is called.
 */
#include "app/start/backend_alert_handler.h"

#include "app/contract/game_master.h"
#include "app/start/scene_manager_wrapper.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/localization.h"
#include "framework/core/threading/coroutine_runner.h"
#include "services/log/glog.h"
#include "ui/toolkit/labels/client_version_update_message.h"

namespace Brannick::App {

bool BackendAlertHandler::Handle(const std::vector<DataUpdatedNotification>& notifications) {
  // The data root may still hold the alert of an earlier answer, so it counts only if this answer
  // brought the table.
  if (!HasTable(notifications, Tables::Alert::TypeName)) return true;
  const Tables::Alert& alert = _services.DataRoot()->Alert();
  const std::string message(alert.Msg().value_or(""));
  switch (alert.Type()) {
    case Tables::AlertType::DeviceConflict:
      ReloadAfterOtherLogin();
      return false;
    case Tables::AlertType::Maintenance:
      Open(_applicationConfig.GetClientMaintenanceSceneName(),
           "maintenance in progress\n" + message);
      return false;
    case Tables::AlertType::VersionTooOld:
      // The message is set before the scene that shows it begins to load.
      Ui::ClientVersionUpdateMessage::SetMessage(message);
      Open(_applicationConfig.GetClientUpdateSceneName(), "game needs update\n" + message);
      return false;
    default:
      return true;
  }
}

void BackendAlertHandler::ReloadAfterOtherLogin() const {
  static constexpr std::string_view tag = "I_LOGIN_FROM_DIFFERENT_DEVICE";
  Ostrel::Core::ILocalization* const texts = _services.DataRoot()->Localization();
  // The reload is forced, so it also happens when reloading is turned off. Without localization
  // the player sees the bare tag.
  IGameMaster::Reload(_services.ApplicationController(),
                      texts ? texts->Translate(tag, {}) : std::string(tag), true);
}

void BackendAlertHandler::Open(const std::string& sceneName, const std::string& reason) const {
  SceneManagerWrapper& scenes = *_services.SceneManagerWrapper();
  // Further answers may repeat the alert while its scene is already open.
  if (scenes.IsSceneLoaded(sceneName)) return;
  GLog::Info("[ALERT_HANDLER] " + reason);
  _services.CoroutineRunner()->Run(scenes.LoadSceneAsync(sceneName));
}

}  // namespace Brannick::App

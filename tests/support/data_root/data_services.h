#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/application_controller.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/services/device/device_info.h"
#include "framework/services/storage/file_storage.h"
#include "platform/frame/runtime.h"
#include "tests/support/data_root/answering_communicator.h"
#include "tests/support/framework/recording_logger.h"

// Records the messages of restarts instead of restarting the game.
class RecordingApplicationController final : public Brannick::IApplicationController {
 public:
  void AddOnApplicationQuit(const Handler&) override {}
  void AddOnApplicationReload(const Handler&) override {}
  void AddOnApplicationPause(const FlagHandler& handler) override {
    Paused.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationPaused(bool isPaused) override {
    Paused.Invoke(Ostrel::Core::GenericEventArgs<bool>(isPaused));
  }
  void AddOnApplicationFocus(const FlagHandler&) override {}
  void NotifyApplicationFocus(bool) override {}
  void ReloadGame(std::string_view message, bool isForced) override {
    Reloads.push_back(std::string(message) + (isForced ? " (forced)" : ""));
  }

  std::vector<std::string> Reloads;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<bool>> Paused;
};

// The services around the data root, on a made-up device, with a server whose answers the test
// sets.
struct DataServices {
  DataServices();
  ~DataServices();

  Platform::Runtime Runtime;
  std::shared_ptr<Ostrel::Core::RecordingLogger> Logger =
      std::make_shared<Ostrel::Core::RecordingLogger>();
  RecordingApplicationController Application;
  Brannick::ServiceLocator Services;
  Brannick::Data::DataRoot DataRoot;
  AnsweringCommunicator Server{DataRoot};

 private:
  struct Owned;
  const std::unique_ptr<Owned> _owned;
};

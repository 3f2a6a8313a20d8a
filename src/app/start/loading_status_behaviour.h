#pragma once

#include <string>
#include <vector>

#include "app/contract/game_master.h"
#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class MultiSwitch;
class ProgressBar;
}  // namespace Brannick::Ui

namespace Brannick::App {

// Shows the progress of loading.
class LoadingStatusBehaviour : public SceneObject {
 public:
  struct StateTag {
    GameLoadingState State = GameLoadingState::Initialization;
    std::string Text;             // shown if there is no translation yet
    std::string LocalizationTag;  // may be empty

    void Describe(Platform::Fields& fields);
  };

  void OnLoadingStateChanged(const GameLoadingEventArgs& args);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  std::string GetLabelText(GameLoadingState state) const;
  void ShowProgress(const GameLoadingEventArgs& args) const;

  Platform::Handle<Platform::Label> _labelText;
  Platform::Handle<Platform::Label> _debugText;
  Platform::Handle<Platform::Label> _percentageText;
  Platform::Handle<Platform::Label> _downloadedDataText;
  Platform::Handle<Ui::ProgressBar> _progressBar;
  std::vector<StateTag> _tags;
};

// Shows that new game data is being downloaded, until a second after the download has ended.
class StaticDataDownloadBehaviour : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _switch;

  // Set at run time, not by layouts.
  bool _isDownloading = false;
  Platform::RoutineHandle _switchingOff;
};

}  // namespace Brannick::App

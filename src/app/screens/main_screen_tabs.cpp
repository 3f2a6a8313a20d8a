/*
 * Ties the sound of a bottom menu button to whether its tab is active. Activate and Deactivate
 * share one flag, which CustomAwake first sets from the layout, and both are exposed by name to
 * callers outside C++ code.
 */
#include "app/screens/main_screen_tabs.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::App {
namespace {

const Platform::Registered<MainScreenTabInstance, MainScreenTabButton, MainScreenInstance>
    registered;

}  // namespace

void MainScreenTabButton::CustomAwake() {
  TabButtonWithEnum::CustomAwake();
  _isActive = _isActiveOnStart;
}

void MainScreenTabButton::Activate() {
  // The exchange sets the flag and returns its old value, so only a change from inactive to active
  // plays. A button that starts active stays silent on its first Activate.
  if (!std::exchange(_isActive, true) && _sound) _sound->Play();
}

void MainScreenTabButton::Deactivate() {
  _isActive = false;
  if (_sound) _sound->Stop();
}

void MainScreenTabButton::Describe(Platform::Fields& fields) {
  TabButtonWithEnum::Describe(fields);
  fields.Optional(FIELDS(_sound));
  fields(FIELDS(_isActiveOnStart));
  fields.Call("Activate", &MainScreenTabButton::Activate);
  fields.Call("Deactivate", &MainScreenTabButton::Deactivate);
}

void MainScreenInstance::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_screenType));
}

}  // namespace Brannick::App

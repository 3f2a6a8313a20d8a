#pragma once

#include "app/contract/main_screen.h"
#include "ui/toolkit/tabs/tabs.h"

namespace Brannick::Ui {
class PlayAudio;
}

namespace Brannick::App {

// The content of a tab of the main screen.
class MainScreenTabInstance : public Ui::TabInstanceWithEnum<MainScreenType> {};

// A button of the bottom menu. A sound starts when its tab becomes active, and stops when another
// tab does.
class MainScreenTabButton : public Ui::TabButtonWithEnum<MainScreenType> {
 public:
  void Activate();
  void Deactivate();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Ui::PlayAudio> _sound;
  bool _isActiveOnStart = false;

  // Set at run time, not by layouts.
  bool _isActive = false;
};

// Stores which tab of the main screen this object belongs to.
class MainScreenInstance : public ExtendedBehaviour {
 public:
  MainScreenType ScreenType() const { return _screenType; }

  void Describe(Platform::Fields& fields) override;

 private:
  MainScreenType _screenType = MainScreenType::Unknown;
};

}  // namespace Brannick::App

#pragma once

#include "app/contract/panel_behaviour.h"

namespace Brannick::Ui {

class ScrollRectEx;
class ScrollRectSnap;

// Moves a snapping scroll view by one screen every few seconds, while its panel is visible and the
// player isn't dragging it.
class ScrollSnapAnimation : public SceneObject {
 public:
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  void FollowPanel();
  void OnPanelShow(const Ostrel::Core::EventArgs&) { _canAnimate = true; }
  void OnPanelHide(const Ostrel::Core::EventArgs&) { _canAnimate = false; }
  void OnPanelLoaded(const IPanelsManager::PanelLoadedEventArgs& args);
  void Move();

  float _secondsPerItem = 3;
  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<ScrollRectSnap> _snap;
  bool _randomiseDirection = false;
  bool _loopedContent = true;  // if false, jumps from the last screen back to the first
  bool _randomiseInitialItem = true;
  Platform::Handle<PanelBehaviour> _panel;

  // Set at run time, not by layouts.
  float _timer = 0;
  bool _canAnimate = true;
  bool _forwardDirection = true;
};

}  // namespace Brannick::Ui

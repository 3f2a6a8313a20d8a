#pragma once

#include "app/contract/panel_behaviour.h"

namespace Brannick::Ui {

class ScrollRectEx;
class ScrollRectSnap;

// Has a snapping view move on by itself, one screen every few seconds, while its panel is seen and
// nobody drags it.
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
  bool _loopedContent = true;  // it has no ends from which to jump back
  bool _randomiseInitialItem = true;
  Platform::Handle<PanelBehaviour> _panel;

  // At run time.
  float _timer = 0;
  bool _canAnimate = true;
  bool _forwardDirection = true;
};

}  // namespace Brannick::Ui

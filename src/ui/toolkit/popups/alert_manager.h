#pragma once

#include <memory>

#include "app/contract/alerts.h"
#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/animation/tween.h"
#include "platform/frame/routine.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class IPrefabPool;
}
namespace Platform {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace Platform
namespace Brannick::Data {
class DataUpdatedEventArgs;
}

namespace Brannick::Ui {

class MultiSwitch;

// A short message, which stays for a moment, then rises and fades.
class AlertSlotBehaviour : public SceneObject {
 public:
  using Action = Base::Callback<void(AlertSlotBehaviour&)>;

  void Show(const AlertContent& content, Action onFinish);
  void Hide(bool isImmediate);
  // Moves up for a newer alert below this one.
  void MakeRoom();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Routine HideLater();
  void Leave();
  void Finish();

  Platform::Handle<Platform::RectTransform> _rectTransform;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<MultiSwitch> _alertVisibleSwitch;
  Platform::Handle<Platform::Label> _alertMessageLabel;
  float _timeBeforeHide = 1;
  Platform::Vector2 _startPosition{0, -200};

  // Set at run time, not by layouts.
  Action _onFinish;
  Platform::RoutineHandle _waiting;
  Platform::Tween _positionAnimation;
  Platform::Tween _opacityAnimation;
  bool _hasLeft = false;
};

// Shows alerts above all screens, including alerts from the server.
class AlertManager : public SceneObject, public IAlertManager {
 public:
  void Show(const AlertContent& content) override;

  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void OnDataUpdated();
  void ReturnToPool(AlertSlotBehaviour& alert) const;
  Platform::Routine CoolDown();

  Platform::Handle<AlertSlotBehaviour> _alertSlot;

  // Set at run time, not by layouts.
  std::shared_ptr<Ostrel::Vantic::IPrefabPool> _pool;
  Platform::RoutineHandle _delayCoroutine;  // while it runs, the same message isn't shown again
  AlertContent _currentAlert;
};

// Shows a short message for a button, such as "Coming soon".
class ShowLocalizedAlertBehaviour : public SceneObject {
 public:
  void ShowAlert() const;
  const std::string& TranslationTag() const { return _translationTag; }
  const std::string& TextFormat() const { return _textFormat; }

  void Describe(Platform::Fields& fields) override;

 private:
  std::string _translationTag = "T_COMING_SOON";
  std::string _textFormat = "Coming soon";
};

}  // namespace Brannick::Ui

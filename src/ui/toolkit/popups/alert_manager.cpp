#include "ui/toolkit/popups/alert_manager.h"

#include <algorithm>

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/prefab_pool.h"
#include "framework/core/engine/prefabs_pools.h"
#include "framework/core/kernel/localization.h"
#include "model/texts/localization.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AlertSlotBehaviour, AlertManager, IAlertManager,
                           ShowLocalizedAlertBehaviour>
    registered;
const Platform::DefaultClass<IAlertManager, AlertManager> defaultManager;

constexpr float kSecondsToRise = 2;
// How long the first message of an alert object takes to fade out. When the object is reused for
// another message, that message takes `kSecondsToRise`.
constexpr float kSecondsToFadeAtFirst = 1;
constexpr float kRise = 100;
constexpr float kGap = 8;
constexpr float kSecondsUntilRepeated = 1;

}  // namespace

void AlertSlotBehaviour::Show(const AlertContent& content, Action onFinish) {
  _positionAnimation.Kill();
  _opacityAnimation.Kill();
  _onFinish = std::move(onFinish);
  _alertMessageLabel->SetText(content.Message);
  _rectTransform->SetAnchoredPosition(_startPosition);
  _alertVisibleSwitch->Transform().AsRectangle()->SetAnchoredPosition({});
  _canvasGroup->SetAlpha(1);
  _alertVisibleSwitch->SetState(true);
  GLog::Info("[ALERT] " + content.Message);
  _waiting.Stop();
  _waiting = StartRoutine(HideLater());
}

// If the alert was disabled while it was shown, its routine has ended, so this hides the alert.
void AlertSlotBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_onFinish && !_waiting.IsRunning() && !_opacityAnimation.IsPlaying()) Leave();
}

Platform::Routine AlertSlotBehaviour::HideLater() {
  co_await Platform::WaitRealSeconds(_timeBeforeHide);
  Leave();
}

// The animations also run while a battle is paused.
void AlertSlotBehaviour::Leave() {
  _positionAnimation =
      Platform::Tweens::AnchoredPosition(
          *_rectTransform, _startPosition + Platform::Vector2(0, kRise), kSecondsToRise)
          .SetEase(Platform::Ease::Linear)
          .SetUnscaled();
  const float secondsToFade =
      std::exchange(_hasLeft, true) ? kSecondsToRise : kSecondsToFadeAtFirst;
  _opacityAnimation = Platform::Tweens::Alpha(*_canvasGroup, 0, secondsToFade)
                          .SetEase(Platform::Ease::Linear)
                          .SetUnscaled()
                          .OnComplete({this, &AlertSlotBehaviour::Finish});
}

void AlertSlotBehaviour::Hide(bool isImmediate) {
  _waiting.Stop();
  isImmediate ? Finish() : Leave();
}

void AlertSlotBehaviour::MakeRoom() {
  auto& shown = *_alertVisibleSwitch->Transform().AsRectangle();
  const float height = _rectTransform->Size().Y + kGap;
  shown.SetAnchoredPosition(shown.AnchoredPosition() + Platform::Vector2(0, height));
}

void AlertSlotBehaviour::Finish() {
  _alertVisibleSwitch->SetState(false);
  if (const Action onFinish = std::exchange(_onFinish, {})) onFinish(*this);
}

void AlertSlotBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_rectTransform, _canvasGroup));
  fields(FIELDS(_alertVisibleSwitch, _alertMessageLabel, _timeBeforeHide, _startPosition));
}

void AlertManager::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<Tables::Alert>(*this, &AlertManager::OnDataUpdated);
  Platform::GameObject& slot = _alertSlot->Object();
  slot.SetActive(false);
  _pool = Services().PrefabsPools()->InstantiatePool(&slot, &Object(), slot.Name());
}

void AlertManager::OnDestroyed() {
  if (_pool) _pool->DestroyPool();
}

void AlertManager::OnDataUpdated() {
  Show({std::string(Services().DataRoot()->Alert().Msg().value_or(""))});
}

void AlertManager::Show(const AlertContent& content) {
  if (_delayCoroutine.IsRunning() && _currentAlert.IsSame(content)) return;
  _currentAlert = content;
  Platform::GameObject* const object = _pool ? _pool->GetOrCreate(&Object()) : nullptr;
  if (!object) return;
  for (AlertSlotBehaviour* const older : Object().GetAllInChildren<AlertSlotBehaviour>())
    older->MakeRoom();
  object->SetActive(true);
  object->MakeLast();
  object->Get<AlertSlotBehaviour>()->Show(
      content, [this](AlertSlotBehaviour& alert) { ReturnToPool(alert); });
  _delayCoroutine.Stop();
  _delayCoroutine = StartRoutine(CoolDown());
}

Platform::Routine AlertManager::CoolDown() {
  co_await Platform::WaitSeconds(kSecondsUntilRepeated);
}

void AlertManager::ReturnToPool(AlertSlotBehaviour& alert) const {
  if (_pool) _pool->Return(&alert.Object());
}

void AlertManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_alertSlot));
}

void ShowLocalizedAlertBehaviour::ShowAlert() const {
  const auto& services = Services();
  IAlertManager* const alerts = services.PanelsManager()->AlertManager();
  const std::string message = services.Localization()->Translate(_translationTag, {});
  if (alerts) alerts->Show({message == _translationTag ? _textFormat : message});
}

void ShowLocalizedAlertBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_translationTag, _textFormat));
  fields.Call("ShowAlert", &ShowLocalizedAlertBehaviour::ShowAlert);
}

}  // namespace Brannick::Ui

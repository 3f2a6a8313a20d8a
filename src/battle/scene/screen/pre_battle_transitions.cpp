#include "battle/scene/screen/pre_battle_transitions.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/assets/assets_loader.h"
#include "model/offers/offers.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {

namespace {

using Platform::CanvasGroup;
using Platform::RectTransform;
using Platform::Tween;

const Platform::Registered<PreBattleTransitionsController, PreBattleTransitionSubscribeAnimation,
                           PreBattleReviveOffersPreDownloader>
    registered;

template <class T>
T ChosenFor(Tables::LevelType levelType, const std::vector<T>& all, T usual) {
  const auto found = std::ranges::find(all, levelType, &T::Type);
  return found == all.end() ? usual : *found;
}

}  // namespace

template <class T>
void PreBattleTransitionsController::PanelData::CustomTransition<T>::Describe(
    Platform::Fields& fields) {
  fields(FIELDS(Type, Start, End));
}

void PreBattleTransitionsController::PanelData::Describe(Platform::Fields& fields) {
  fields(FIELDS(_animatePosition, _defaultStartPosition, _defaultEndPosition,
                _customPositionTransitions, _animateAlpha, _defaultStartAlpha, _defaultEndAlpha,
                _customAlphaTransitions));
  fields.Optional(FIELDS(_rectangle, _canvasGroup, _animationCompleteSwitch));
}

auto PreBattleTransitionsController::PanelData::Chosen(
    const std::vector<CustomPositionTransition>& all) const -> CustomPositionTransition {
  return ChosenFor(CustomLevelType, all, {{}, _defaultStartPosition, _defaultEndPosition});
}

auto PreBattleTransitionsController::PanelData::Chosen(
    const std::vector<CustomAlphaTransition>& all) const -> CustomAlphaTransition {
  return ChosenFor(CustomLevelType, all, {{}, _defaultStartAlpha, _defaultEndAlpha});
}

void PreBattleTransitionsController::PanelData::Place(bool isAtEnd) const {
  if (_animatePosition && _rectangle) {
    _rectangle->SetAnchoredPosition(isAtEnd ? EndPosition() : StartPosition());
  }
  if (_animateAlpha && _canvasGroup) _canvasGroup->SetAlpha(isAtEnd ? EndAlpha() : StartAlpha());
  if (_animationCompleteSwitch) _animationCompleteSwitch->SetState(isAtEnd);
}

void PreBattleTransitionsController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_outOfPreBattlePanelsToAnimate, _intoBattlePanelsToAnimate,
                _teamEditPanelsToAnimate, _outOfPreBattleTransitionDuration,
                _intoBattleTransitionDuration, _intoTeamEditTransitionDuration,
                _outOfTeamEditTransitionDuration));
}

void PreBattleTransitionsController::Init(Tables::LevelType levelType, bool startsWithFinalValues) {
  Stop();
  // The order matters: if a panel is in several of these lists, the last one decides where it
  // starts.
  for (Panels* const panels :
       {&_teamEditPanelsToAnimate, &_outOfPreBattlePanelsToAnimate, &_intoBattlePanelsToAnimate}) {
    for (PanelData& panel : *panels) {
      panel.CustomLevelType = levelType;
      panel.Place(startsWithFinalValues);
    }
  }
}

void PreBattleTransitionsController::Stop() {
  for (Tween& tween : _tweens)
    tween.Kill();
  _tweens.clear();
  _activeAnimationsCount = 0;
  _transitionCompleteCallback = {};
  _next = {};
}

void PreBattleTransitionsController::TransitionOutOfPreBattle(Action onComplete) {
  if (IsRunning()) {
    _next = {this, [this, onComplete] { TransitionOutOfPreBattle(onComplete); }};
    return;
  }
  _transitionCompleteCallback = std::move(onComplete);
  _outOfPreBattleTransitionProgress = 0;
  ++_activeAnimationsCount;
  _tweens.push_back(Tween::Property(
                        *this,
                        [](const PreBattleTransitionsController& controller) {
                          return controller._outOfPreBattleTransitionProgress;
                        },
                        [](PreBattleTransitionsController& controller, float progress) {
                          controller._outOfPreBattleTransitionProgress = progress;
                        },
                        1, _outOfPreBattleTransitionDuration)
                        .OnUpdate({this, &PreBattleTransitionsController::OnProgress})
                        .OnComplete({this, [this] {
                                       OutOfPreBattleTransitionComplete.Invoke({});
                                       OnAnimationComplete();
                                     }}));
  PlayAnimations(_outOfPreBattlePanelsToAnimate, _outOfPreBattleTransitionDuration, false);
}

void PreBattleTransitionsController::TransitionIntoBattle(Action onComplete) {
  if (IsRunning()) {
    _next = {this, [this, onComplete] { TransitionIntoBattle(onComplete); }};
    return;
  }
  _transitionCompleteCallback = std::move(onComplete);
  PlayAnimations(_intoBattlePanelsToAnimate, _intoBattleTransitionDuration, false);
  TryInvokeTransitionCompleteCallback();
}

void PreBattleTransitionsController::TransitionIntoTeamEdit(Action onComplete) {
  if (IsRunning()) return;
  _transitionCompleteCallback = std::move(onComplete);
  PlayAnimations(_teamEditPanelsToAnimate, _intoTeamEditTransitionDuration, false);
  TryInvokeTransitionCompleteCallback();
}

void PreBattleTransitionsController::TransitionOutOfTeamEdit(Action onComplete) {
  if (IsRunning()) return;
  _transitionCompleteCallback = std::move(onComplete);
  PlayAnimations(_teamEditPanelsToAnimate, _outOfTeamEditTransitionDuration, true);
  TryInvokeTransitionCompleteCallback();
}

void PreBattleTransitionsController::PlayAnimations(const Panels& panels, float seconds,
                                                    bool backwards) {
  for (const PanelData& panel : panels) {
    if (panel._animatePosition && panel._rectangle) {
      CountAnimation(
          Tween::Property(*panel._rectangle, &RectTransform::AnchoredPosition,
                          &RectTransform::SetAnchoredPosition,
                          backwards ? panel.StartPosition() : panel.EndPosition(), seconds),
          panel._animationCompleteSwitch);
    }
    if (panel._animateAlpha && panel._canvasGroup) {
      CountAnimation(
          Tween::Property(*panel._canvasGroup, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha,
                          backwards ? panel.StartAlpha() : panel.EndAlpha(), seconds),
          panel._animationCompleteSwitch);
    }
  }
}

void PreBattleTransitionsController::CountAnimation(
    Tween tween, const Platform::Handle<Ui::MultiSwitch>& complete) {
  ++_activeAnimationsCount;
  tween.OnComplete({this, [this, complete] {
                      if (complete) complete->SetState(true);
                      OnAnimationComplete();
                    }});
  _tweens.push_back(std::move(tween));
}

void PreBattleTransitionsController::OnAnimationComplete() {
  --_activeAnimationsCount;
  TryInvokeTransitionCompleteCallback();
}

void PreBattleTransitionsController::TryInvokeTransitionCompleteCallback() {
  if (IsRunning()) return;
  _tweens.clear();
  std::exchange(_transitionCompleteCallback, {})();
  if (!IsRunning()) std::exchange(_next, {})();
}

void PreBattleTransitionsController::OnProgress() {
  OutOfPreBattleTransitionProgressChanged.Invoke(
      Ostrel::Core::GenericEventArgs<float>(_outOfPreBattleTransitionProgress));
}

void PreBattleTransitionSubscribeAnimation::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_animatorLayerName, _animatorStateName));
}

void PreBattleTransitionSubscribeAnimation::AttachToTransition(
    PreBattleTransitionsController& transitionsController) {
  _weight = 1;
  _state = 0;
  _transitionsController = &transitionsController;
  transitionsController.OutOfPreBattleTransitionProgressChanged.SubscribeOnceAsWeak(
      {this, &PreBattleTransitionSubscribeAnimation::HandlePreBattleTransitionUpdate});
  transitionsController.OutOfPreBattleTransitionComplete.SubscribeOnceAsWeak(
      {this, &PreBattleTransitionSubscribeAnimation::HandlePreBattleTransitionComplete});
  Apply();
}

void PreBattleTransitionSubscribeAnimation::DetachFromTransition() {
  _weight = 0;
  if (!_transitionsController) return;
  _transitionsController->OutOfPreBattleTransitionProgressChanged.Unsubscribe(
      {this, &PreBattleTransitionSubscribeAnimation::HandlePreBattleTransitionUpdate});
  _transitionsController->OutOfPreBattleTransitionComplete.Unsubscribe(
      {this, &PreBattleTransitionSubscribeAnimation::HandlePreBattleTransitionComplete});
  _transitionsController = nullptr;
  Apply();
}

void PreBattleTransitionSubscribeAnimation::HandlePreBattleTransitionUpdate(
    const Ostrel::Core::GenericEventArgs<float>& progress) {
  _state = progress.Data();
  Apply();
}

void PreBattleTransitionSubscribeAnimation::Apply() const {
  if (!_animator || !_animator->IsActiveAndEnabled()) return;
  const int layer = _animator->LayerIndex(_animatorLayerName);
  if (layer < 0) return;
  _animator->SetLayerWeight(layer, _weight);
  if (_weight > 0) _animator->Hold(_animatorStateName, _state);
}

void PreBattleReviveOffersPreDownloader::PreDownloadReviveOffers() const {
  const auto& services = Services();
  const auto& data = *services.DataRoot();
  const uint32_t sectionId = data.GameSettings().ReviveOffersChainId();
  if (sectionId == 0) return;
  const auto section = services.DataRoot()->OfferSectionsCache().GetOrDefault(sectionId, true);
  if (section->Data().ID() == 0) return;
  const auto preDownload = [&](uint64_t fileId) { services.AssetsLoader()->PreDownload(fileId); };
  preDownload(section->Data().Layout());
  preDownload(section->Data().FinalImageFile());
  preDownload(section->Data().HeaderFile());
  for (const auto& offer : services.DataRoot()->PlayerOffersCache().GetOffersChain(
           section->Data().ChainId(), services.ProjectedServerTime()))
    preDownload(offer->Template()->Data().Image());
}

}  // namespace Brannick::BattleScene

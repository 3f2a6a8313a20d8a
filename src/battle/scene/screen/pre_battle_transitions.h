#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/scene/screen/battle_part.h"
#include "data/tables/static/levels.h"
#include "framework/core/events/weak_event.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"
#include "ui/toolkit/pools/prefab_values_tracker.h"

namespace Platform {
class Animator;
class CanvasGroup;
class RectTransform;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::BattleScene {

// Slides and fades parts of the battle screen between the preview, the team editor and the fight.
class PreBattleTransitionsController : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  // A part of the screen that slides, fades or both. Level types can have their own values.
  struct PanelData {
    template <class T>
    struct CustomTransition {
      Tables::LevelType Type = Tables::LevelType::None;
      T Start{};
      T End{};

      void Describe(Platform::Fields& fields);
    };
    using CustomPositionTransition = CustomTransition<Platform::Vector2>;
    using CustomAlphaTransition = CustomTransition<float>;

    void Describe(Platform::Fields& fields);

    Platform::Vector2 StartPosition() const { return Chosen(_customPositionTransitions).Start; }
    Platform::Vector2 EndPosition() const { return Chosen(_customPositionTransitions).End; }
    float StartAlpha() const { return Chosen(_customAlphaTransitions).Start; }
    float EndAlpha() const { return Chosen(_customAlphaTransitions).End; }
    void Place(bool isAtEnd) const;

    bool _animatePosition = false;
    Platform::Handle<Platform::RectTransform> _rectangle;
    Platform::Vector2 _defaultStartPosition;
    Platform::Vector2 _defaultEndPosition;
    std::vector<CustomPositionTransition> _customPositionTransitions;
    bool _animateAlpha = false;
    Platform::Handle<Platform::CanvasGroup> _canvasGroup;
    float _defaultStartAlpha = 0;
    float _defaultEndAlpha = 1;
    std::vector<CustomAlphaTransition> _customAlphaTransitions;
    Platform::Handle<Ui::MultiSwitch> _animationCompleteSwitch;

    // Set at run time, not by layouts.
    Tables::LevelType CustomLevelType = Tables::LevelType::None;

   private:
    CustomPositionTransition Chosen(const std::vector<CustomPositionTransition>& all) const;
    CustomAlphaTransition Chosen(const std::vector<CustomAlphaTransition>& all) const;
  };

  // `startsWithFinalValues` is for fights that begin without the preview.
  void Init(Tables::LevelType levelType, bool startsWithFinalValues);
  // Stops all transitions without calling their callbacks.
  void Stop();

  // This function and the next one lead into a fight that the player has already paid for. If
  // another transition is running, they wait until it has ended. The two functions for the team
  // editor do nothing in this case, and never call `onComplete`.
  void TransitionOutOfPreBattle(Action onComplete);
  void TransitionIntoBattle(Action onComplete);
  void TransitionIntoTeamEdit(Action onComplete);
  void TransitionOutOfTeamEdit(Action onComplete);
  bool IsRunning() const { return _activeAnimationsCount > 0; }

  // The progress of the transition out of the preview, from 0 to 1.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<float>>
      OutOfPreBattleTransitionProgressChanged;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> OutOfPreBattleTransitionComplete;

  void Describe(Platform::Fields& fields) override;

 private:
  using Panels = std::vector<PanelData>;

  void PlayAnimations(const Panels& panels, float seconds, bool backwards);
  void CountAnimation(Platform::Tween tween, const Platform::Handle<Ui::MultiSwitch>& complete);
  void OnAnimationComplete();
  void TryInvokeTransitionCompleteCallback();
  void OnProgress();

  Panels _outOfPreBattlePanelsToAnimate;
  Panels _intoBattlePanelsToAnimate;
  Panels _teamEditPanelsToAnimate;
  float _outOfPreBattleTransitionDuration = 0.25F;
  float _intoBattleTransitionDuration = 0.25F;
  float _intoTeamEditTransitionDuration = 0.25F;
  float _outOfTeamEditTransitionDuration = 0.25F;

  // Set at run time, not by layouts.
  int _activeAnimationsCount = 0;
  std::vector<Platform::Tween> _tweens;
  Action _transitionCompleteCallback;
  Action _next;  // starts the transition into the fight after the running one
  float _outOfPreBattleTransitionProgress = 0;
};

// Plays a clip in step with the transition out of the preview.
class PreBattleTransitionSubscribeAnimation : public ExtendedBehaviour,
                                              public Ui::PrefabValuesTracker::IScriptReset {
 public:
  void AttachToTransition(PreBattleTransitionsController& transitionsController);
  void DetachFromTransition();
  void ResetScript() override { DetachFromTransition(); }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override { Apply(); }

 private:
  void HandlePreBattleTransitionUpdate(const Ostrel::Core::GenericEventArgs<float>& progress);
  void HandlePreBattleTransitionComplete(const Ostrel::Core::EventArgs&) { DetachFromTransition(); }
  void Apply() const;

  Platform::Handle<Platform::Animator> _animator;
  std::string _animatorLayerName;
  std::string _animatorStateName;

  // Set at run time, not by layouts.
  Platform::Handle<PreBattleTransitionsController> _transitionsController;
  float _weight = 0;
  float _state = 0;
};

// When a fight begins, downloads the files of the offers that the player may see after a defeat.
class PreBattleReviveOffersPreDownloader : public SceneObject, public IBattlePart {
 public:
  void OnBattleStart() override { PreDownloadReviveOffers(); }
  void PreDownloadReviveOffers() const;
};

}  // namespace Brannick::BattleScene

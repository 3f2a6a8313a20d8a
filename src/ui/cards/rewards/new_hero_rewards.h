#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "model/records/reward_entry_slot.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}
namespace Platform {
class Button;
}

namespace Brannick::Ui {

class LargeHeroCard;
class PopupTweener;

// A component of screens that show rewards. When the card of a new hero has been revealed, it
// presents him in a popup of his own. If there are several new heroes, their popups follow each
// other.
class NewHeroRewardsPopupOpener : public SceneObject {
 public:
  // Called when a card starts the animation that reveals a new hero. The player can skip all these
  // animations with a tap, but only until the first one has ended.
  void Init(uint16_t hero, Platform::Transform& source);
  // Called when the animation that reveals the hero has ended. His popup then opens after those of
  // earlier heroes.
  void EnqueueHero(uint16_t hero);
  // Also presents new heroes whose cards aren't revealed, because they are outside the visible part
  // of a list or have no card. They come after the others.
  void PresentAll(const std::vector<Model::RewardEntrySlot>& rewards);
  void SkipWaiting();
  bool IsRevealing() const { return !_revealing.empty(); }
  // True from the first popup until the last one has closed, and while heroes without a card wait
  // for their popups.
  bool Opened() const { return _opened || !_withoutCard.empty(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  struct NewHero {
    uint16_t Hero = 0;
    Platform::Handle<Platform::Transform> Source;
  };
  void Open();
  void ShowNext();
  Platform::Routine ShowNextLater();
  Platform::Routine PresentThoseWithoutCard();
  void BlockInput(bool isBlocked) const;

  float _timeBetweenNewHeroCards = 0.3F;
  bool _canBeSkipped = true;
  Platform::Handle<Platform::Button> _inputBlocker;

  // Set at run time, not by layouts.
  std::vector<NewHero> _revealing;
  std::deque<NewHero> _newHeroesQueue;
  // Heroes from `PresentAll` who still wait for their popups. If a hero's card presents him first,
  // he isn't presented again.
  std::vector<uint16_t> _withoutCard;
  std::vector<uint16_t> _presented;
  // Loaded while cards are revealed, so that each popup has its picture when it opens.
  std::vector<std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle>> _figures;
  bool _opened = false;
};

class NewHeroRewardPopup : public PanelOf<NewHeroRewardPopupConfig> {
 public:
  NewHeroRewardPopup() : PanelOf({.IsFullScreen = false}) {}

  // Does nothing until the opening animation has ended.
  void Close() override;
  void OnOpenAnimationFinished() { _canBeClosed = true; }
  void OnPanelHide() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  void Setup(NewHeroRewardPopupConfig& config) override;

 private:
  void OnHidden();

  Platform::Handle<LargeHeroCard> _heroCard;
  Platform::Handle<PopupTweener> _popupTweener;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onClose;
  bool _canBeClosed = false;
};

}  // namespace Brannick::Ui

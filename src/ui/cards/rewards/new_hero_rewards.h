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

// Stands on screens that show rewards. Presents each hero whom the player didn't have before in a
// popup of his own, one after the other, once his card has been revealed.
class NewHeroRewardsPopupOpener : public SceneObject {
 public:
  // A card begins to reveal a hero: until that has ended, a tap skips the rest of all reveals.
  void Init(uint16_t hero, Platform::Transform& source);
  // The reveal has ended.
  void EnqueueHero(uint16_t hero);
  // Those among the rewards whose card nobody reveals, for it lies below the edge of a list or
  // there is none, follow the others.
  void PresentAll(const std::vector<Model::RewardEntrySlot>& rewards);
  void SkipWaiting();
  bool IsRevealing() const { return !_revealing.empty(); }
  // From the first hero until the last popup has closed.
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

  // At run time.
  std::vector<NewHero> _revealing;
  std::deque<NewHero> _newHeroesQueue;
  std::vector<uint16_t> _withoutCard;  // as far as is known yet
  std::vector<uint16_t> _presented;
  // Loaded while cards are revealed, so that each popup has its picture when it opens.
  std::vector<std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle>> _figures;
  bool _opened = false;
};

class NewHeroRewardPopup : public PanelOf<NewHeroRewardPopupConfig> {
 public:
  NewHeroRewardPopup() : PanelOf({.IsFullScreen = false}) {}

  // Not before it has grown.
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

  // At run time.
  Base::Callback<void()> _onClose;
  bool _canBeClosed = false;
};

}  // namespace Brannick::Ui

#pragma once

#include <vector>

#include "data/tables/static/offers.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

class GenericTimerBehaviour;
class TextSetter;

// Shows how many times the offer can still be bought.
class AvailabilityOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TextSetter> _availabilityTextSetter;
  Platform::Handle<MultiSwitch> _soldOutSwitch;
};

class BadgesOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _firstExtraText;
  Platform::Handle<MultiSwitch> _firstExtraTextSwitch;
  Platform::Handle<Platform::Label> _secondExtraText;
  Platform::Handle<MultiSwitch> _secondExtraTextSwitch;
};

// The offers of a chain are bought one after the other. Shows whether it is this offer's turn.
class ChainOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _isCurrentSwitch;
};

class ExpirationDateTimerOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<GenericTimerBehaviour> _timer;
};

// Shows the bonus of the first purchase.
class FirstBuyBonusOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  enum class FirstBuyFormat : int32_t { Percentage, Multiplier, Amount };
  friend constexpr auto EnumNames(FirstBuyFormat) {
    using enum FirstBuyFormat;
    return std::to_array<Base::EnumEntry>(
        {{Percentage, "Percentage"}, {Multiplier, "Multiplier"}, {Amount, "Amount"}});
  }
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  FirstBuyFormat _firstBuyFormat = FirstBuyFormat::Percentage;
  Platform::Handle<MultiSwitch> _isFirstBuySwitch;
  Platform::Handle<TextSetter> _firstBuyText;
};

// Shows whether the player can claim a gift. He can if he has ever bought an offer.
class FirstBuyGiftOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void NavigateToShop();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _offerAvailableToClaimSwitch;
};

class ImageOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
};

// Shows the team level or campaign stage from which the offer is available.
class LevelProgressOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  enum class State : int32_t { Unknown, TeamLevel, CampaignStage };
  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _stateSwitch;
  Platform::Handle<TextSetter> _levelSetter;
};

// Shows the rewards of an offer that have certain importances. `SingleReward` shows one of these
// rewards, and `Grid` shows a list of them.
struct OfferRewardsContainer {
  // if empty, rewards of any importance are shown
  std::vector<Tables::OfferRewardImportance> RewardImportances;
  Platform::Handle<RewardEntryBehaviour> SingleReward;
  int32_t Offset = 0;  // index of the reward that `SingleReward` shows
  Platform::Handle<RewardEntryGridCollection> Grid;
  int32_t MaxAmount = -1;  // of rewards in `Grid`; below 1 means no limit
  void Describe(Platform::Fields& fields);
};
class RewardsOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  using Entries = std::vector<Model::RewardEntrySlot>;

  void SetupExtension(const OfferPointer& offer) override;
  void Describe(Platform::Fields& fields) override;

  // Returns the most important rewards first. Leaves out hidden ones and those without an item or
  // hero.
  static Entries RewardsOf(const Model::OfferInstance& offer,
                           const std::vector<Tables::OfferRewardImportance>& importances);

 private:
  std::vector<OfferRewardsContainer> _rewards;
};

}  // namespace Brannick::Ui

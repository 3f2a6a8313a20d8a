#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/panel_behaviour.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/rankings/ranking_rows.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Brannick::Ui {

class MultiSwitchText;
class ShowLocalizedAlertBehaviour;

// Begins the fight against the team of another player.
void FightInArena(int64_t opponentId);

// An opponent of the day, or the player himself.
class ArenaPlayerRankingSlotBehaviour : public PlayerRankingSlotBehaviour {
 public:
  void Setup(const Position& position) override;
  void OnFightButtonClicked();
  void OnInfoButtonClicked();
  void OnEditButtonClicked();
  void Describe(Platform::Fields& fields) override;

 protected:
  virtual int64_t Might() const;
  virtual void GoToBattlePanel(int64_t opponentId) { FightInArena(opponentId); }

 private:
  Platform::Handle<MultiSwitch> _mightActiveSwitch;
  Platform::Handle<Platform::Label> _might;
  Platform::Handle<MultiSwitch> _isDefeatedSwitch;  // also on for the player himself
  Platform::Handle<MultiSwitch> _hasEnoughCurrencySwitch;
  Platform::Handle<ShowLocalizedAlertBehaviour> _notEnoughCurrencyAlert;
  Platform::Handle<MultiSwitch> _currentPlayerUnrankedSwitch;

  // Set at run time, not by layouts.
  bool _isEnemyDefeated = false;
};

// Also shows the opponent's team, from the battle setup that the server sent last.
class ArenaPlayerDetailedRankingSlotBehaviour : public ArenaPlayerRankingSlotBehaviour {
 public:
  void Setup(const Position& position) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  int64_t Might() const override;
  void GoToBattlePanel(int64_t opponentId) override;

 private:
  Platform::Handle<HeroSlotGridCollection> _defenseTeamGrid;
  Platform::Handle<PanelBehaviour> _panel;
};

// A row between those of the players, with the rewards for a range of places.
class ArenaRewardsRankingSlotBehaviour : public RankingSlotBehaviour {
 public:
  void Setup(const Model::RewardsRankingSlotData& data);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitchText> _placesRange;
  Platform::Handle<MultiSwitch> _leagueModificationSwitch;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _modifiedLeagueImage;
  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
};

class ArenaRankingGridCollectionSlot : public BasicGridCollectionSlot<Model::RankingSlotData> {
 public:
  enum class Content : int32_t { None, Player, Rewards };

  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<ArenaPlayerRankingSlotBehaviour> _slot;
  Platform::Handle<ArenaRewardsRankingSlotBehaviour> _rewardsSlot;
  Platform::Handle<MultiSwitch> _contentSwitch;
};

using ArenaRankingGridCollection = CollectionOf<ArenaRankingGridCollectionSlot>;
using CurrentArenaPlayerSlotBehaviour = CurrentPlayerRankingSlot<ArenaPlayerRankingSlotBehaviour>;

}  // namespace Brannick::Ui

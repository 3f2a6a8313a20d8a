#pragma once

#include "battle/combat/heroes/status.h"

namespace Brannick::Core::Battle {

class StatusesManager final : public IStatusesManager {
 public:
  explicit StatusesManager(IBattleHero& hero) : _hero(hero) {}

  void AddStatus(const BattleContext& context, CommandList& commands) override;
  void RemoveStatus(IStatus& status) override;
  void OnTurnBegin() override { OnTurn(StatusResolveMode::OnTurnBegin); }
  void OnTurnEnd() override { OnTurn(StatusResolveMode::OnTurnEnd); }
  List<Ref<IStatus>> GetAllStatuses() const override { return _statuses; }
  void Reset() override;
  Ref<IStatus> FindStatus(const ClassDescription& statusClass) const override;

 private:
  void OnTurn(StatusResolveMode mode);
  // The one that a status of this kind would replace.
  Ref<IStatus> FindCompeting(StatusChangeHeroPropertyType propertyType) const;
  // Takes the status out and undoes its effect; false when the hero no longer had it.
  bool End(const Ref<IStatus>& status);

  IBattleHero& _hero;
  List<Ref<IStatus>> _statuses;  // in the order in which they came
};

}  // namespace Brannick::Core::Battle

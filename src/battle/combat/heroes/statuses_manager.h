#pragma once

#include "battle/combat/heroes/status.h"

namespace Brannick::Core::Battle {

// The statuses of one hero: at most one for each property.
class StatusesManager final {
 public:
  explicit StatusesManager(IBattleHero& hero) : _hero(hero) {}

  // Applies the status that the context carries.
  void AddStatus(const BattleContext& context, CommandList& commands);
  void RemoveStatus(IStatus& status);
  void OnTurnBegin() { OnTurn(StatusResolveMode::OnTurnBegin); }
  void OnTurnEnd() { OnTurn(StatusResolveMode::OnTurnEnd); }
  List<Ref<IStatus>> GetAllStatuses() const { return _statuses; }
  void Reset();
  // The first status that is of the class or derives from it.
  Ref<IStatus> FindStatus(const ClassDescription& statusClass) const;
  template <typename T>
  Ref<T> FindStatusType() const {
    return static_cast<T*>(FindStatus(T::kClass).get());
  }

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

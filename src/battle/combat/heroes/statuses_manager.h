#pragma once

#include "battle/combat/heroes/status.h"

namespace Brannick::Core::Battle {

// The statuses of one hero: at most one for each property.
class StatusesManager final {
 public:
  explicit StatusesManager(IBattleHero& hero) : _hero(hero) {}

  // Adds the status that `context` contains as StatusData.
  void AddStatus(const BattleContext& context, CommandList& commands);
  void RemoveStatus(IStatus& status);
  void OnTurnBegin() { OnTurn(StatusResolveMode::OnTurnBegin); }
  void OnTurnEnd() { OnTurn(StatusResolveMode::OnTurnEnd); }
  List<Ref<IStatus>> GetAllStatuses() const { return _statuses; }
  void Reset();
  // Returns the first status of this class or of a class that derives from it, or null.
  Ref<IStatus> FindStatus(const ClassDescription& statusClass) const;
  template <typename T>
  Ref<T> FindStatusType() const {
    return static_cast<T*>(FindStatus(T::kClass).get());
  }

 private:
  void OnTurn(StatusResolveMode mode);
  // Returns the status that a new one for this property would replace, or null.
  Ref<IStatus> FindCompeting(StatusChangeHeroPropertyType propertyType) const;
  // Removes the status and undoes its effect. Returns false if the hero no longer has it.
  bool End(const Ref<IStatus>& status);

  IBattleHero& _hero;
  List<Ref<IStatus>> _statuses;  // the oldest one first
};

}  // namespace Brannick::Core::Battle

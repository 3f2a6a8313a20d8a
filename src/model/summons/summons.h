#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "base/enum_names.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/tables/static/items.h"
#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"

namespace Brannick::Model {

class HeroTemplate;
class SummonEventData;

// The types of summons on the screens.
enum class SummonType : int32_t {
  None,
  Monthly,  // the hero of the month
  Epic,
  Elemental,
  Event,
  Daily
};
constexpr auto EnumNames(SummonType) {
  using enum SummonType;
  return std::to_array<Base::EnumEntry>({{None, "None"},
                                         {Monthly, "Monthly"},
                                         {Epic, "Epic"},
                                         {Elemental, "Elemental"},
                                         {Event, "Event"},
                                         {Daily, "Daily"}});
}
enum class SummonTimerType : int32_t {
  NextFree,
  EndsIn,
  Inactive  // there is nothing to wait for: a daily summon is free now
};

// One way to summon heroes.
class SummonSlotData final {
 public:
  using Heroes = std::vector<std::shared_ptr<HeroTemplate>>;

  SummonSlotData(ServiceLocator& services, const Tables::StaticSummonEntity& row);
  // Creates the summon for the hero of the month.
  explicit SummonSlotData(ServiceLocator& services);

  static SummonType GetSummonType(Tables::SummonType type);

  uint16_t Id() const { return _entity.Id(); }
  SummonType Type() const { return _type; }
  // The summon's row with the current prices. Empty for the hero of the month.
  Tables::StaticSummonEntity Entity() const;
  // The event for which these summons count, or null.
  const std::shared_ptr<SummonEventData>& EventData() const { return _eventData; }
  std::string Title() const;
  std::string Description() const;

  Tables::HeroColor ElementalSummonColor() const { return _elementalSummonColor; }
  void SetElementalSummonColor(Tables::HeroColor color) { _elementalSummonColor = color; }
  uint64_t GetElementalSummonFileId(Tables::HeroColor color) const;
  uint64_t ElementalBannerFileId() const { return GetElementalSummonFileId(_elementalSummonColor); }

  // In seconds, on the server's clock.
  int64_t TimerEndValue() const { return _timerEndValue; }
  void SetTimerEndValue(int64_t timestamp) { _timerEndValue = timestamp; }
  SummonTimerType TimerType() const;

  // Updates the heroes that this summon can bring. Returns false if there are none.
  bool RefreshLoot();
  const Heroes& ExampleHeroes() const { return _exampleHeroes; }
  uint16_t PossibleLootId() const { return _possibleLootId; }

  // For the hero of the month. For other summons, this function and the next two return null or 0.
  const std::shared_ptr<HeroTemplate>& MonthlyHero() const { return _monthlyHero; }
  uint64_t MonthlyHeroBackgroundFileId() const { return _monthlyHeroBackgroundFileId; }
  int32_t MonthlyStars() const;

  bool IsSameType(const SummonSlotData& other) const;
  bool IsSameAs(const SummonSlotData& other) const;

 private:
  Heroes GetPossibleHeroes();
  void UpdateElementalLootId();

  ServiceLocator& _services;
  const SummonType _type;
  const Tables::StaticSummonEntity _entity;
  const std::shared_ptr<SummonEventData> _eventData;
  const std::shared_ptr<HeroTemplate> _monthlyHero;
  const uint64_t _monthlyHeroBackgroundFileId = 0;
  Tables::HeroColor _elementalSummonColor = Tables::HeroColor::None;
  int64_t _timerEndValue = 0;
  Heroes _exampleHeroes;
  uint16_t _possibleLootId = 0;
};

// The summons that the player can use. When their data changes, they are created again: in the next
// frame if DataUpdatedEvent has subscribers, and otherwise when they are next read. The event is
// also raised when the daily summon becomes free.
class PlayerSummonsCollection final : public Base::Living {
 public:
  using Slot = std::shared_ptr<SummonSlotData>;

  explicit PlayerSummonsCollection(ServiceLocator& services);

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  // In this order: hero of the month, epic, elemental, daily. Some may be missing.
  std::vector<Slot> AllSummons();
  void RefreshAllData();
  // Whether the summon on a screen is still available.
  bool CheckIsSlotDataValid(const SummonSlotData& slot);

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);
  Platform::Routine RefreshInNextFrame(Base::LivenessToken life);
  void AddStaticSummons();
  void SetPlayersTimers();
  void WaitForFreeSummon();

  ServiceLocator& _services;
  std::vector<Slot> _allSummons;
  bool _isDataValid = false;
  bool _isDataUpdating = false;  // true from a change until the refresh in the next frame
  Platform::RoutineHandle _untilFree;
};

}  // namespace Brannick::Model

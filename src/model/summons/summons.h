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

// The kinds of summons that the screens know.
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
  Inactive  // for the daily summon: it is free now
};
constexpr auto EnumNames(SummonTimerType) {
  using enum SummonTimerType;
  return std::to_array<Base::EnumEntry>(
      {{NextFree, "NextFree"}, {EndsIn, "EndsIn"}, {Inactive, "Inactive"}});
}

// One way to summon heroes.
class SummonSlotData final {
 public:
  using Heroes = std::vector<std::shared_ptr<HeroTemplate>>;

  SummonSlotData(ServiceLocator& services, const Tables::StaticSummonEntity& row);
  // The hero of the month.
  explicit SummonSlotData(ServiceLocator& services);

  static SummonType GetSummonType(Tables::SummonType type);

  uint16_t Id() const { return _entity.Id(); }
  SummonType Type() const { return _type; }
  // With the prices of now. Empty for the hero of the month.
  Tables::StaticSummonEntity Entity() const;
  // The event that counts these summons; null when there is none.
  const std::shared_ptr<SummonEventData>& EventData() const { return _eventData; }
  std::string Title() const;
  std::string Description() const;

  Tables::HeroColor ElementalSummonColor() const { return _elementalSummonColor; }
  void SetElementalSummonColor(Tables::HeroColor color) { _elementalSummonColor = color; }
  uint64_t GetElementalSummonFileId(Tables::HeroColor color) const;
  uint64_t ElementalBannerFileId() const { return GetElementalSummonFileId(_elementalSummonColor); }

  // In seconds of the server's clock.
  int64_t TimerEndValue() const { return _timerEndValue; }
  void SetTimerEndValue(int64_t timestamp) { _timerEndValue = timestamp; }
  SummonTimerType TimerType() const;

  // What it can give. False when it has nothing to give.
  bool RefreshLoot();
  const Heroes& ExampleHeroes() const { return _exampleHeroes; }
  uint16_t PossibleLootId() const { return _possibleLootId; }

  // Null, and 0, but for the hero of the month.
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

// The summons that the player can use. They are made anew when they are next read, or a frame after
// a change as long as somebody listens. Who listens also hears when the daily one becomes free.
class PlayerSummonsCollection final : public Base::Living {
 public:
  using Slot = std::shared_ptr<SummonSlotData>;

  explicit PlayerSummonsCollection(ServiceLocator& services);

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  // The hero of the month, epic, elemental, daily: those that there are.
  std::vector<Slot> AllSummons();
  void RefreshAllData();
  // Whether the player can still use what a screen shows.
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
  bool _isDataUpdating = false;  // in the next frame
  Platform::RoutineHandle _untilFree;
};

}  // namespace Brannick::Model

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "base/weak.h"
#include "data/root/data_root.h"
#include "data/tables/static/events.h"
#include "framework/core/threading/timestamp_provider.h"
#include "model/records/collect_badge_config.h"
#include "platform/math/vector.h"

namespace Brannick::Model {

class PlayerEventProgress;
using Ostrel::Core::Utils::ITimestampProvider;

// What all that belongs to an event is made from.
struct EventSource {
  Base::Weak<Data::DataRoot> DataRoot;
  Tables::StaticEventEntity Row;

  // Null as long as the player doesn't take part.
  std::shared_ptr<PlayerEventProgress> Progress() const;
};

// Something that only some kinds of events have, such as a ranking.
class EventDataComponent : public Base::Living {
 public:
  virtual ~EventDataComponent() = default;

 protected:
  explicit EventDataComponent(EventSource event) : _event(std::move(event)) {}

  const EventSource _event;
};

// What the event's card shows on its badge.
class EventHomeBadgeData final : public EventDataComponent {
 public:
  using MakeConfig = Base::Callback<CollectBadgeConfig()>;

  EventHomeBadgeData(EventSource event, MakeConfig makeConfig)
      : EventDataComponent(std::move(event)), _makeConfig(std::move(makeConfig)) {}

  // A new one for each badge: the events of a config tell only the first badge that follows them.
  CollectBadgeConfig Config() const { return _makeConfig(); }

 private:
  const MakeConfig _makeConfig;
};

// What an event is about; each kind of events derives its own. When the events change, each gets a
// new one, and whoever still holds the old one reads what it was.
class EventData : public Base::Living {
 public:
  using Components = std::vector<std::shared_ptr<EventDataComponent>>;

  // By the row's type; one that no screen shows for an unknown type.
  static std::shared_ptr<EventData> Create(const EventSource& event);
  virtual ~EventData() = default;

  virtual Brannick::PanelType PanelType() const = 0;
  virtual Platform::Color HomeBannerProgressColor() const { return {0.96F, 0.87F, 0.29F, 1}; }
  virtual Components GetComponents() const = 0;

  uint64_t Id() const { return Row().Id(); }
  std::string Name() const { return Row().Name().value_or(""); }
  // Events of new players come one after the other, each for a while after the player has begun
  // it; 0 for all others.
  uint32_t NewbieFixedOrder() const { return Row().NewbieFixedOrder(); }
  bool IsNewbie() const { return NewbieFixedOrder() != 0; }
  uint32_t EnergyItemId() const { return Row().EnergyItemId(); }
  uint32_t ScoreItemId() const { return Row().ScoreItemId(); }
  uint16_t EnergyAtStart() const { return Row().EnergyAtStart(); }
  uint16_t ReqMinCampaignLevel() const { return Row().ReqMinCampaignLevel(); }
  bool HasWelcomePopup() const { return WelcomePopupId() != 0; }
  uint64_t WelcomePopupId() const { return Row().WelcomePopupId(); }
  // By their templates.
  Tables::Vector<uint32_t> Offers() const { return Row().Offers(); }
  std::shared_ptr<PlayerEventProgress> Progress() const { return _event.Progress(); }

  // The end itself is outside.
  int64_t StartTs() const;
  int64_t EndTs() const;
  // Always without a clock.
  bool IsActive(ITimestampProvider* clock) const;

  // How far in the campaign the player must be, and may be at most.
  bool IsMeetMinRequirements() const;
  bool IsMeetMaxRequirements() const;
  bool IsMeetRequirements() const { return IsMeetMinRequirements() && IsMeetMaxRequirements(); }

 protected:
  explicit EventData(EventSource event) : _event(std::move(event)) {}

  Data::DataRoot& Root() const { return *_event.DataRoot; }
  const Tables::StaticEventEntity& Row() const { return _event.Row; }

  const EventSource _event;

 private:
  uint16_t CampaignLevel() const;
};

class DefaultEventData final : public EventData {
 public:
  explicit DefaultEventData(EventSource event) : EventData(std::move(event)) {}

  Brannick::PanelType PanelType() const override;
  Components GetComponents() const override { return {}; }
};

}  // namespace Brannick::Model

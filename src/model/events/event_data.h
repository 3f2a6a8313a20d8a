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

// The data from which all objects of an event are made.
struct EventSource {
  Base::Weak<Data::DataRoot> DataRoot;
  Tables::StaticEventEntity Row;

  // Null if the player doesn't take part in the event.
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

// The badge on the event's card.
class EventHomeBadgeData final : public EventDataComponent {
 public:
  using MakeConfig = Base::Callback<CollectBadgeConfig()>;

  EventHomeBadgeData(EventSource event, MakeConfig makeConfig)
      : EventDataComponent(std::move(event)), _makeConfig(std::move(makeConfig)) {}

  // Makes a new config for each badge, since the events in a config only notify the first badge
  // that subscribes to them.
  CollectBadgeConfig Config() const { return _makeConfig(); }

 private:
  const MakeConfig _makeConfig;
};

// The data of one event. Each kind of event has its own subclass. When the events change, new
// objects are created, and the old ones keep the old data.
class EventData : public Base::Living {
 public:
  using Components = std::vector<std::shared_ptr<EventDataComponent>>;

  // Creates the subclass for the row's type. Unknown types get a DefaultEventData, which no screen
  // shows.
  static std::shared_ptr<EventData> Create(const EventSource& event);
  virtual ~EventData() = default;

  virtual Brannick::PanelType PanelType() const = 0;
  virtual Platform::Color HomeBannerProgressColor() const { return {0.96F, 0.87F, 0.29F, 1}; }
  virtual Components GetComponents() const = 0;

  uint64_t Id() const { return Row().Id(); }
  std::string Name() const { return Row().Name().value_or(""); }
  // The position among the events for new players, or 0 for all other events. New players get these
  // events one after the other. Each runs for a limited time after the player has started it.
  uint32_t NewbieFixedOrder() const { return Row().NewbieFixedOrder(); }
  bool IsNewbie() const { return NewbieFixedOrder() != 0; }
  uint32_t EnergyItemId() const { return Row().EnergyItemId(); }
  uint32_t ScoreItemId() const { return Row().ScoreItemId(); }
  uint16_t EnergyAtStart() const { return Row().EnergyAtStart(); }
  uint16_t ReqMinCampaignLevel() const { return Row().ReqMinCampaignLevel(); }
  bool HasWelcomePopup() const { return WelcomePopupId() != 0; }
  uint64_t WelcomePopupId() const { return Row().WelcomePopupId(); }
  // The ids of the offers' templates.
  Tables::Vector<uint32_t> Offers() const { return Row().Offers(); }
  std::shared_ptr<PlayerEventProgress> Progress() const { return _event.Progress(); }

  // The event is active from StartTs until just before EndTs.
  int64_t StartTs() const;
  int64_t EndTs() const;
  // Returns true if `clock` is null.
  bool IsActive(ITimestampProvider* clock) const;

  // Whether the player's campaign level is high enough for the event. The next function checks that
  // it isn't too high.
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

/*
 * Joins an event's milestones and its home badge in one object, which hands out both as components
 * and names the event's panel.
 */
#pragma once

#include <memory>

#include "app/contract/panel_type.h"
#include "model/events/event_milestones.h"

namespace Brannick::Model {

// An event in which the player collects heroes of given kinds.
class CollectHeroesEventData final : public EventData {
 public:
  explicit CollectHeroesEventData(const EventSource& event);

  Brannick::PanelType PanelType() const override {
    return Brannick::PanelType::CollectHeroesEventPanel;
  }
  Components GetComponents() const override { return {MilestonesData, HomeBadgeData}; }

  // Declared before HomeBadgeData and so initialized first, because the badge's config reads it.
  const std::shared_ptr<CollectHeroesEventMilestonesData> MilestonesData;
  const std::shared_ptr<EventHomeBadgeData> HomeBadgeData;

 private:
  CollectBadgeConfig Badge() const;
};

}  // namespace Brannick::Model

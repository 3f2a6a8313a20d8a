/*
 * Fills the cards of event milestones with a description, a progress bar, rewards and a claimed
 * mark. The base card does the drawing and asks GoalOf for the text and the two numbers, which
 * each kind of event works out from its own data. The items arrive as the base type, so each kind
 * casts them to find its event. Summon cards can also start at size zero, and StartAnimation then
 * makes them grow.
 */
#include "screens/events/milestone_cards.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/text.h"
#include "framework/core/utils/string_extensions.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/event_milestones.h"
#include "model/events/events_progress.h"
#include "model/events/summon_event.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/transform.h"
#include "platform/ui/label.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Ostrel::Core::Utils::StringExtensions::SafeFormat;

const Platform::Registered<CollectHeroesEventMilestoneCollectionSlot,
                           SummonEventMilestoneCollectionSlot>
    registered;
const Platform::Registered<EventMilestonesCollection<CollectHeroesEventMilestoneCollectionSlot>>
    heroes("CollectHeroesEventMilestonesCollection");
const Platform::Registered<EventMilestonesCollection<SummonEventMilestoneCollectionSlot>> summons(
    "SummonEventMilestonesCollection");

constexpr float kRevealSeconds = 0.35F;

// The tag is built from the color's own text, so a color with the text “Red” looks up
// T_ELEMENT_RED. Without a translation, the formatter's name for the color is used.
std::string ElementName(Tables::HeroColor color) {
  const std::string tag = "T_ELEMENT_" + Base::ToUpper(Base::EnumText(color));
  return SceneObject::Services()
      .Localization()
      ->TryTranslate(tag, false)
      .value_or(Model::StringFormatter::FormatHeroColor(color));
}

}  // namespace

// Claimed reads the member and not the parameter, which has already been moved from. This relies
// on Milestone being declared before Claimed, and on a milestone that isn't null. Claimed is a
// snapshot, so a milestone collected later needs a new item.
EventMilestoneData::EventMilestoneData(std::shared_ptr<Model::QuestMilestone> milestone)
    : Milestone(std::move(milestone)), Claimed(Milestone->IsCollected()) {}

// Without an item or milestone, the card keeps what it showed before. GoalOf can therefore rely on
// a milestone being there.
void EventMilestoneCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  if (!item || !item->Milestone) return;
  const Goal goal = GoalOf(*item);
  if (_description) _description->SetText(goal.Description);
  // The score is capped for the label, so 12 points of 10 read “10 / 10”.
  _progressLabel->SetText(
      Base::Format("{0} / {1}", std::min<uint64_t>(goal.Reached, goal.Required), goal.Required));
  _progress->SetupValue(ProgressFraction(goal.Reached, goal.Required), {.IsAnimated = false});
  _claimed->SetState(item->Claimed);
  ShowAllOnCards(item->Milestone->Rewards(), _rewards);
}

void EventMilestoneCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_description, _progressLabel, _progress, _rewards, _claimed));
}

EventMilestoneCollectionSlot::Goal CollectHeroesEventMilestoneCollectionSlot::GoalOf(
    const EventMilestoneData& data) const {
  const auto* const step = dynamic_cast<const CollectHeroesEventMilestoneData*>(&data);
  // An item of another kind, or one without an event, gives an empty goal, which the card shows as
  // “0 / 0”.
  if (!step || !step->EventData) return {};
  const auto& track = *step->EventData->MilestonesData;
  // The table and the progress are both asked with this number, so that amount, color, stars and
  // score belong to the same milestone. The cast keeps 8 bits, which holds numbers up to 255.
  const auto no = static_cast<uint8_t>(data.Milestone->Data().No());
  const uint8_t required = track.GetRequiredAmountForMilestone(no);
  const auto progress = step->EventData->Progress();
  const std::string element = ElementName(track.GetRequiredColorForMilestone(no));
  const std::string format = Services()
                                 .Localization()
                                 ->TryTranslate("T_EVENT_COLLECT_HEROES_DESC", false)
                                 .value_or("Get x{0} {1} {2}* heroes");
  return {SafeFormat(format, {required, element, track.GetRequiredStarsForMilestone(no)}),
          progress ? progress->GetCollectHeroesScore(no) : uint64_t{0}, required};
}

EventMilestoneCollectionSlot::Goal SummonEventMilestoneCollectionSlot::GoalOf(
    const EventMilestoneData& data) const {
  // The requirement comes from the milestone itself, so the card shows it even if the event or its
  // progress is missing. The score is then 0.
  const uint32_t required = data.Milestone->Data().RequiredPoints();
  const auto* const step = dynamic_cast<const SummonEventMilestoneData*>(&data);
  const auto event = step ? step->EventData : nullptr;
  const auto progress = event ? event->Progress() : nullptr;
  return {Services().Localization()->Translate(
              required < 2 ? DESCRIPTION_SINGLE_SUMMON_TAG : DESCRIPTION_MULTI_SUMMON_TAG,
              {Model::StringFormatter::FormatLongNumber(required)}),
          progress ? progress->CurrentScore() : 0, required};
}

void SummonEventMilestoneCollectionSlot::SetupItem(const ConfigPointer& config,
                                                   const ItemPointer& item) {
  EventMilestoneCollectionSlot::SetupItem(config, item);
  const auto* const step = dynamic_cast<const SummonEventMilestoneData*>(item.get());
  _animate = step && step->Animate;
  // A card can be set up again while it is still growing. The old animation must end before the
  // scale is set, or it would go on changing the scale of the new item.
  _reveal.Kill();
  Transform().SetLocalScale(_animate ? Platform::Vector3{0, 0, 1} : Platform::Vector3{1, 1, 1});
}

void SummonEventMilestoneCollectionSlot::StartAnimation() {
  // The flag is cleared as it is read, so a second call neither repeats the sound nor restarts the
  // growth. SetupItem has to set it again first.
  if (!std::exchange(_animate, false)) return;
  PlaySound(Sounds::CardTurned);
  _reveal =
      Platform::Tween::Property(Transform(), &Platform::Transform::LocalScale,
                                &Platform::Transform::SetLocalScale, {1, 1, 1}, kRevealSeconds)
          .SetEase(Platform::Ease::OutBack);
}

}  // namespace Brannick::Ui

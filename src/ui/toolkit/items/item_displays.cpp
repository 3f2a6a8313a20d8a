/*
 * Shows the name, amount and picture of an item, and the player's progress towards a milestone.
 * The counter and the milestone bar keep only what to show, an item id or a list of milestone
 * types, and read the values from the data root at each `Refresh`. A refresh follows `Setup`,
 * enabling and the data events subscribed to in `CustomAwake`.
 */
#include "ui/toolkit/items/item_displays.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/milestones.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/items/item_extension.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ItemExtension, ItemCounter, ItemTypeIconSetter,
                           MilestoneProgressBarSetter>
    registered;

void ShowPicture(Ostrel::Vantic::OstrelImage& image, const Model::ItemTemplate& item) {
  image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), item.Data().File());
}

}  // namespace

void ItemCounter::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }}, true);
}

void ItemCounter::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void ItemCounter::Setup(uint16_t itemTemplateId) {
  _itemTemplateId = itemTemplateId;
  Refresh();
}

void ItemCounter::Refresh() {
  // Enabling and data events can come before the first `Setup`. The test is for a missing id, so
  // an id of 0 still counts as set.
  if (!_itemTemplateId) return;
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  const auto item = data.ItemsTemplates().GetOrDefault(*_itemTemplateId, true);
  // Each part is tested on its own, so a layout may leave out the amount, the name or the picture.
  if (_amountLabel) {
    _amountLabel->SetText(services.StringFormatter()->FormatCurrencyAmount(
        data.CurrentPlayerItemsInventory().GetTotalItemsAmount(*_itemTemplateId)));
  }
  if (_nameLabel) _nameLabel->SetText(item->Name());
  if (_itemIcon) ShowPicture(*_itemIcon, *item);
}

void ItemCounter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_itemIcon, _nameLabel, _amountLabel));
}

void ItemTypeIconSetter::Setup(const Model::ItemTemplate& item) const {
  ShowPicture(*_image, item);
}

void ItemTypeIconSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
}

void MilestoneProgressBarSetter::CustomAwake() {
  SceneObject::CustomAwake();
  Data::DataRoot& data = *Services().DataRoot();
  // Both sources change the result: the inventory supplies the points, and the player's milestones
  // tell which ones are collected.
  const auto refresh = [this](const Ostrel::Core::EventArgs&) { Refresh(); };
  data.CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
  data.PlayerMilestones().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
}

void MilestoneProgressBarSetter::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  // Skips the refresh before `Setup`, which would find no milestone and log a warning.
  if (!_milestoneTypesCollection.empty()) Refresh();
}

void MilestoneProgressBarSetter::Setup(Types milestoneTypes) {
  if (milestoneTypes.empty()) {
    // An empty list is stored all the same. `Refresh` then finds nothing, logs its own warning and
    // leaves the bar unchanged.
    GLog::Warning("Trying to sey up milestone progress setter with 0 milestone types", this);
  }
  _milestoneTypesCollection = std::move(milestoneTypes);
  Refresh();
}

// Returns the lowest milestone that isn't collected yet. If all are collected, returns the highest
// one.
std::optional<MilestoneProgressBarSetter::MilestoneDisplayData>
MilestoneProgressBarSetter::FindMilestone(Data::DataRoot& data) const {
  std::optional<MilestoneDisplayData> next;
  std::optional<MilestoneDisplayData> lastCollected;
  for (const Tables::MilestoneType type : _milestoneTypesCollection) {
    // Starts again at 0 for each type, so that a type's first milestone never takes its floor from
    // another type.
    uint32_t previous = 0;
    for (const auto& milestone : data.QuestMilestones().GetMilestones(type)) {
      const Tables::StaticMilestoneEntity& row = milestone->Data();
      const uint32_t required = row.RequiredPoints();
      const bool isCollected =
          data.PlayerMilestones().IsMilestoneCollected(row.No(), type, row.Version());
      auto& candidate = isCollected ? lastCollected : next;
      // Keeps the lowest open and the highest collected milestone over all types; on a tie the one
      // found first stays. If 10 is collected and 20 and 50 are open, `next` becomes {10, points,
      // 20}. If all three are collected, `lastCollected` ends as {20, points, 50}.
      if (!candidate || (isCollected ? candidate->RequiredPoints < required
                                     : required < candidate->RequiredPoints)) {
        // The points are the amount of this milestone's own item, so types that count different
        // items can be mixed.
        candidate = {
            previous,
            data.CurrentPlayerItemsInventory().GetTotalItemsAmount(row.RequiredPointsItem()),
            required};
      }
      // Must come after the candidate is stored, because `previous` has to be the requirement of
      // the milestone before this one in the list.
      previous = required;
    }
  }
  return next ? next : lastCollected;
}

void MilestoneProgressBarSetter::Refresh() {
  const auto milestone = FindMilestone(*Services().DataRoot());
  if (!milestone) {
    return GLog::Warning("Trying to setup Milestone Progress Bar with null data", this);
  }
  SetupProgressBar(*milestone);
}

void MilestoneProgressBarSetter::SetupProgressBar(const MilestoneDisplayData& milestone) const {
  // Unpacks by position, so the order of the fields in `MilestoneDisplayData` matters here.
  const auto [floor, points, ceiling] = milestone;
  // The bar takes the previous requirement as its floor, but the label gets the full totals: {10,
  // 15, 20} gives it the parameters 15 and 20.
  _progressBar->SetValue(ProgressFraction(points, ceiling, floor));
  _progressValuesSetter->SetText({points, ceiling});
}

void MilestoneProgressBarSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_milestoneTypesCollection, _progressBar, _progressValuesSetter));
}

}  // namespace Brannick::Ui

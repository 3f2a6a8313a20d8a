#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/contract/scene_object.h"
#include "data/tables/static/quests.h"
#include "platform/scene/handle.h"

namespace Brannick::Data {
class DataRoot;
}
namespace Brannick::Model {
class ItemTemplate;
}
namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

class ProgressBar;
class TextSetter;

// Shows how many of an item the player has.
class ItemCounter : public SceneObject {
 public:
  void Setup(uint16_t itemTemplateId);
  void Refresh();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  Platform::Handle<TextSetter> _amountLabel;
  Platform::Handle<TextSetter> _nameLabel;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _itemIcon;

  // Set at run time, not by layouts. Empty before the first `Setup`.
  std::optional<uint16_t> _itemTemplateId;
};

class ItemTypeIconSetter : public SceneObject {
 public:
  void Setup(const Model::ItemTemplate& item) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
};

// Shows the progress to the next milestone of the given types, or the last one if all are
// collected.
class MilestoneProgressBarSetter : public SceneObject {
 public:
  using Types = std::vector<Tables::MilestoneType>;
  struct MilestoneDisplayData {
    uint32_t PreviousMilestoneRequiredPoints = 0;
    uint32_t CurrentPoints = 0;
    uint32_t RequiredPoints = 0;
  };

  void Setup(Types milestoneTypes);
  void Refresh();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  std::optional<MilestoneDisplayData> FindMilestone(Data::DataRoot& data) const;
  void SetupProgressBar(const MilestoneDisplayData& milestone) const;

  Types _milestoneTypesCollection;
  Platform::Handle<ProgressBar> _progressBar;
  Platform::Handle<TextSetter> _progressValuesSetter;
};

}  // namespace Brannick::Ui

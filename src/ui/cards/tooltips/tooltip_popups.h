#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "framework/core/engine/keep_in_screen_behaviour.h"
#include "model/records/reward_entry_slot.h"
#include "platform/scene/handle.h"
#include "ui/cards/rewards/reward_entry.h"

namespace Ostrel::Vantic {
class FollowBehaviour;
}
namespace Platform {
class Label;
class RectTransform;
class TweenAnimation;
}  // namespace Platform
namespace Brannick::Model {
class ItemInstance;
class ItemTemplate;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;
class VolatilePopup;

// The options that all tooltips have in common.
struct BasicTooltipConfig {
  bool CloseOnTapOutside = true;  // if false, the component that opened the tooltip closes it
  Platform::Handle<Platform::RectTransform> RectToFollow;
  Platform::Handle<Platform::RectTransform>
      ContainmentRect;  // the tooltip stays inside it; null for the screen
};

// A small popup that is shown above an object, or below it if there is no room.
class BasicTooltipPopup : public PanelBehaviour {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit BasicTooltipPopup(Brannick::PanelType type)
      : PanelBehaviour(type, {.IsFullScreen = false, .SendAnalytics = false}) {}
  void CustomAwake() override;
  void SetupTooltip(const BasicTooltipConfig& config);

 private:
  using Moved = Ostrel::Vantic::KeepInScreenBehaviour::PositionChangedEventArgs;

  void PlaceOn(bool isOnTop);
  void OnPositionChanged(const Moved& args);

  Platform::Handle<VolatilePopup> _volatilePopup;
  Platform::Handle<Ostrel::Vantic::FollowBehaviour> _follower;
  Platform::Handle<Ostrel::Vantic::FollowBehaviour> _topArrowFollower;
  Platform::Handle<Ostrel::Vantic::FollowBehaviour> _bottomArrowFollower;
  Platform::Handle<Ostrel::Vantic::KeepInScreenBehaviour> _keepInScreen;
  float _topPosition = 16;
  float _bottomPosition = -16;
  Platform::Handle<Platform::RectTransform> _content;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::TweenAnimation> _animation;

  // Set at run time, not by layouts.
  bool _isOnTop = true;
};

// A tooltip with a text.
struct TooltipWithMessageConfig : BasicTooltipConfig {
  static constexpr auto Screen = PanelType::TooltipWithMessage;
  std::string TranslationTag;
  std::string CustomText;  // if not empty, shown instead of the tag's translation
};
class TooltipWithMessagePopup : public PanelOn<BasicTooltipPopup, TooltipWithMessageConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(TooltipWithMessageConfig& config) override;

 private:
  Platform::Handle<Platform::Label> _text;
};

// Explains an item and shows what it may contain.
struct ItemTooltipConfig : BasicTooltipConfig {
  static constexpr auto Screen = PanelType::ItemTooltip;
  std::shared_ptr<Model::ItemTemplate> ItemTemplate;
  std::shared_ptr<Model::ItemInstance> ItemInstance;
};
class ItemTooltipPopup : public PanelOn<BasicTooltipPopup, ItemTooltipConfig> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(ItemTooltipConfig& config) override;

 private:
  static std::string StorageOf(const Model::ItemTemplate& item);
  std::vector<Model::RewardEntrySlot> PossibleLoot(const Model::ItemTemplate& item) const;

  Platform::Handle<Platform::Label> _nameLabel;
  Platform::Handle<TextSetter> _descriptionLabel;
  Platform::Handle<MultiSwitch> _starsSwitch;
  Platform::Handle<RewardEntryGridCollection> _possibleLootRewards;
  int32_t _showMaxPossibleLootItems = 3;
};

// A tooltip that shows rewards. There are two screens of this kind, so that a reward inside one
// tooltip can open the other one.
struct RewardsTooltipConfig : BasicTooltipConfig {
  std::vector<Model::RewardEntrySlot> Rewards;
};
class RewardsTooltipPopup : public PanelOn<BasicTooltipPopup, RewardsTooltipConfig> {
 public:
  RewardsTooltipPopup() : RewardsTooltipPopup(Brannick::PanelType::RewardsTooltip) {}
  void Describe(Platform::Fields& fields) override;

 protected:
  explicit RewardsTooltipPopup(Brannick::PanelType type) : PanelOn(type) {}
  void Setup(RewardsTooltipConfig& config) override;

 private:
  Platform::Handle<RewardEntryGridCollection> _grid;
};
class RewardsEntriesTooltipPopup : public RewardsTooltipPopup {
 public:
  RewardsEntriesTooltipPopup()
      : RewardsTooltipPopup(Brannick::PanelType::RewardsEntriesTooltipPopup) {}
};

}  // namespace Brannick::Ui

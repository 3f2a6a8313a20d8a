#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"

namespace Brannick::Ui {
namespace {

// The badges of the main screen's menu.
class BottomMenuBadges : public SceneObject {
 public:
  void OnClickShop();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  static bool IsExploreLocked();
  static bool IsExploreDone();
  static bool IsExploreNew();

  Platform::Handle<CollectBadge> _shopBadge;
  Platform::Handle<CollectBadge> _summonBadge;
  Platform::Handle<CollectBadge> _exploreBadge;
};

const Platform::Registered<BottomMenuBadges> registered;

}  // namespace

void BottomMenuBadges::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  const BadgeActions* const actions = services.BadgeActions();
  const Model::SeenBadges* const seen = services.SeenBadges();
  _shopBadge->Setup(CollectBadge::Config{
      .Events = actions->ShopEvents(),
      .ExclamationDelegate = {seen, [seen] { return !seen->Data().SeenMarketPlaceBadge; }}});
  _summonBadge->Setup(
      CollectBadge::Config{.Events = actions->SummonEvents(),
                           .DoneDelegate = {actions, [actions] {
                                              return actions->HaveRequiredShardsToSummon() ||
                                                     actions->IsDailySummonForFreeReady();
                                            }}});
  _exploreBadge->Setup(CollectBadge::Config{.Events = actions->ExploreEvents(),
                                            .DoneDelegate = {actions, &IsExploreDone},
                                            .ExclamationDelegate = {actions, &IsExploreNew}});
}

// Hides the shop's badge until the next day.
void BottomMenuBadges::OnClickShop() {
  Services().SeenBadges()->SetBadgeAsSeen(&Model::SeenBadges::SeenBadgesData::SeenMarketPlaceBadge,
                                          true);
}

bool BottomMenuBadges::IsExploreLocked() {
  return Services().PanelsManager()->PanelsOpenGuard().IsPanelTabLocked(PanelType::MainScreen,
                                                                        MainScreenType::Explore);
}

bool BottomMenuBadges::IsExploreDone() {
  if (IsExploreLocked()) return false;
  const BadgeActions& actions = *Services().BadgeActions();
  return actions.MissionDoneDelegate() || actions.CanTowerMilestoneBeCollected();
}

bool BottomMenuBadges::IsExploreNew() {
  if (IsExploreLocked()) return false;
  const auto& services = Services();
  const BadgeActions& actions = *services.BadgeActions();
  return actions.PortalExclamationDelegate() || actions.IsAnyAutoAscendAvailable() ||
         !services.SeenBadges()->Data().SeenMissions || actions.NewTowerLevelsAvailable();
}

void BottomMenuBadges::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_shopBadge, _summonBadge, _exploreBadge));
  fields.Press("OnClickShop", &BottomMenuBadges::OnClickShop);
}

}  // namespace Brannick::Ui

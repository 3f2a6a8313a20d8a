#include <algorithm>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/analytics/apps_flyer_service.h"
#include "framework/services/device/sharing_utils.h"
#include "model/events/milestones.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/social_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/milestones.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

struct FriendSlot {
  std::string Name;
  int64_t Might = 0;
  int32_t StageNo = 0;
  bool IsPlayer = false;
  uint64_t AvatarId = 0;
};

class FriendsGridItem : public SceneObject {
 public:
  void Setup(const FriendSlot& slot) {
    _name->SetText(slot.Name);
    _stageNo->SetText(std::to_string(slot.StageNo));
    _might->SetText(Services().StringFormatter()->FormatPowerAmount(slot.Might));
    _avatar->Setup(slot.AvatarId);
    _isCurrentPlayer->SetState(slot.IsPlayer);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_avatar, _name, _stageNo, _might, _isCurrentPlayer));
  }

 private:
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
  Platform::Handle<Platform::Label> _name;  // plain text, since players choose their own names
  Platform::Handle<Platform::Label> _stageNo;
  Platform::Handle<Platform::Label> _might;
  Platform::Handle<MultiSwitch> _isCurrentPlayer;
};
using FriendsGridCollection = ListOf<FriendsGridItem>;

// The player and his friends.
class FriendsListPopup : public PanelBehaviour {
 public:
  FriendsListPopup() : PanelBehaviour(Brannick::PanelType::FriendsList, {.IsFullScreen = false}) {}

  void InviteFriends() { Open(Brannick::PanelType::FriendsInvite); }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_grid, _emptyFriends, _contentLoadedSwitch));
    fields.Press("InviteFriends", &FriendsListPopup::InviteFriends);
  }

 protected:
  void CustomStart() override {
    PanelBehaviour::CustomStart();
    FollowTables<Tables::PlayerFriendRef>(*this, &FriendsListPopup::SetupInternal, true);
  }
  void Setup() override {
    _contentLoadedSwitch->SetState(false);
    Send<Net::GetFriendsRequest>().Finally([this] {
      _contentLoadedSwitch->SetState(true);
      SetupInternal();
    });
  }

 private:
  void SetupInternal() {
    auto& data = *Services().DataRoot();
    const Tables::Player& player = data.CurrentPlayer().Get();
    std::vector<FriendSlot> slots = {
        {.Name = std::string(player.Name().value_or("")),
         .Might = data.HeroesInventory().MaxPossibleMight(Model::HeroesTeams::SingleTeamSize()),
         .StageNo = player.NoCampaign(),
         .IsPlayer = true,
         .AvatarId = player.AvatarFile()}};
    for (const auto& [id, each] : data.PlayerFriendsCache().Data()) {
      slots.push_back({.Name = std::string(each->Data().FriendName().value_or("")),
                       .Might = each->Data().TeamPower(),
                       .StageNo = each->Data().NoCampaign(),
                       .AvatarId = each->Data().AvatarFile()});
    }
    _emptyFriends->SetState(slots.size() == 1);
    ScrollRectEx& scroll = _grid->Grid().Scroll();
    scroll.SetScrollsVertically(true);  // `Show` only resizes content that can scroll
    _grid->Show(slots, [](FriendsGridItem& row, const FriendSlot& slot) { row.Setup(slot); });
    scroll.SetScrollsVertically(slots.size() > 1);
  }

  Platform::Handle<FriendsGridCollection> _grid;
  Platform::Handle<MultiSwitch> _emptyFriends;
  Platform::Handle<MultiSwitch> _contentLoadedSwitch;
};

// Shows the reward for inviting friends, and shares an invitation link.
class FriendsInvitePopup : public PanelBehaviour {
 public:
  FriendsInvitePopup()
      : PanelBehaviour(Brannick::PanelType::FriendsInvite, {.IsFullScreen = false}) {}

  void Invite() {
    const int mode = Services().DataRoot()->GameSettings().FeatureSocialEnabled();
    const Tables::Player& player = Services().DataRoot()->CurrentPlayer().Get();
    const std::string link(player.InviteFriendUri().value_or(""));
    if (mode == 0) {
      GLog::Info("Social features are disabled");
      return Close();
    }
    if (mode == 1) Share(link);
    if (mode == 2) Share(link + "&is_retargeting=true&deep_link_value=friend_invite");
    if (mode == 3) ShareGeneratedLink(std::string(player.InviteCode().value_or("")));
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_milestoneItem, _progressBar, _progressText, _milestoneAvailableSwitch));
    fields.Press("Invite", &FriendsInvitePopup::Invite);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowTables<Tables::PlayerFriendRef, Tables::PlayerMilestoneRef, Tables::StaticMilestones>(
        *this, &FriendsInvitePopup::SetupInternal);
  }
  void Setup() override {
    _isGeneratingLink = false;
    SetupInternal();
  }

 private:
  void SetupInternal() {
    auto& data = *Services().DataRoot();
    const auto milestones =
        data.QuestMilestones().GetMilestones(Tables::MilestoneType::FriendsCount);
    _milestoneAvailableSwitch->SetState(!milestones.empty());
    if (milestones.empty()) return;
    const auto next = std::ranges::find_if(
        milestones, [](const auto& milestone) { return !milestone->IsCollected(); });
    const auto& shown = next == milestones.end() ? milestones.back() : *next;
    const uint32_t invited = data.CurrentPlayer().Get().InvitedNumber();
    const uint32_t required = shown->Data().RequiredPoints();
    _milestoneItem->Setup(shown, invited);
    _progressBar->SetupValue(0, ProgressFraction(invited, required), true);
    _progressText->SetText(Base::Format("{0} / {1}", invited, required));
  }

  // Generating the link takes a while, and may fail.
  void ShareGeneratedLink(const std::string& inviteCode) {
    auto* const listener = Ostrel::Analytics::AppsFlyerService::Listener();
    if (!listener) return GLog::Error("AppsFlyer listener in FriendsInvitePopup is null");
    if (_isGeneratingLink) return;
    _isGeneratingLink = true;
    const Platform::Handle<FriendsInvitePopup> popup(this);
    listener->GenerateInviteLink(
        inviteCode,
        [popup](const std::string& link) {
          if (!popup) return;
          popup->_isGeneratingLink = false;
          Share(link);
        },
        [popup](const std::string& error) {
          GLog::Error("Error generating invite link: " + error);
          if (!popup) return;
          popup->_isGeneratingLink = false;
          popup->Close();
        });
  }
  static void Share(const std::string& link) {
    auto& texts = *Services().Localization();
    Ostrel::Vantic::SharingUtils::ShareText(
        {.Title = texts.Translate("T_SHARE_TITLE"),
         .Text = texts.Translate("T_SHARE_MESSAGE", {Base::FormatArgument(link)})});
  }

  Platform::Handle<QuestMilestoneGridItem> _milestoneItem;
  Platform::Handle<DynamicProgressBar> _progressBar;
  Platform::Handle<Platform::Label> _progressText;
  Platform::Handle<MultiSwitch> _milestoneAvailableSwitch;

  // Set at run time, not by layouts.
  bool _isGeneratingLink = false;
};

// Hides its object while the server's settings disable friends.
class FriendsEnabledGuard : public SceneObject {
 public:
  void Refresh() {
    Object().SetActive(Services().DataRoot()->GameSettings().FeatureSocialEnabled() != 0);
  }

 protected:
  void CustomStart() override {
    SceneObject::CustomStart();
    FollowTables<Tables::GameSettings>(*this, &FriendsEnabledGuard::Refresh);
    Refresh();
  }
};

// The button on the home tab that opens the list of friends.
class FriendsButton : public SceneObject {
 public:
  void OpenFriends() { Open(Brannick::PanelType::FriendsList); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.Press("OpenFriends", &FriendsButton::OpenFriends);
  }
};

const Platform::Registered<FriendsGridItem, FriendsListPopup, FriendsInvitePopup,
                           FriendsEnabledGuard, FriendsButton>
    registered;
const Platform::Registered<FriendsGridCollection> list("FriendsGridCollection");
const PlacedOn<FriendsButton> placed("HomeButtons");

}  // namespace
}  // namespace Brannick::Ui

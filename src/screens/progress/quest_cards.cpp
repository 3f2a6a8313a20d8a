#include "screens/progress/quest_cards.h"

#include <algorithm>
#include <cctype>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/number_text.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/item_template.h"
#include "model/player/current_player.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/progress/quest_lists.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<GenericQuestSlotBehaviour, QuestSlotBehaviour, PointsQuestSlotBehaviour>
    registered;

bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

}  // namespace

std::string GenericQuestSlotBehaviour::ShortenNumbers(const std::string& text) {
  std::string shortened;
  for (size_t i = 0; i < text.size();) {
    size_t end = i + 1;
    if (text[i] == '<') {  // markup stays unchanged
      end = std::min(text.find('>', i), text.size() - 1) + 1;
    } else if (IsDigit(text[i]) || (text[i] == '-' && end < text.size() && IsDigit(text[end]))) {
      while (end < text.size() && IsDigit(text[end]))
        ++end;
      const auto number = Base::ParseWhole<int64_t>(text.substr(i, end - i));
      // Numbers with up to four digits stay unchanged. Otherwise, the "000" in "25,000" would be
      // read as a number and become "0".
      if (number && (*number > 9999 || *number < -9999)) {
        shortened += Services().StringFormatter()->FormatBigNumberWithSymbols(*number);
        i = end;
        continue;
      }
    }
    shortened.append(text, i, end - i);
    i = end;
  }
  return shortened;
}

GenericQuestSlotBehaviour::State GenericQuestSlotBehaviour::CurrentState() const {
  if (!Quest()) return State::None;
  const auto& record = Quest()->Quest->Data();
  if (record.IsCollected()) return State::Collected;
  return record.IsFinished() ? State::ToClaim : State::InProgress;
}

void GenericQuestSlotBehaviour::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  Transform().SetLocalScale({1, 1, 1});
  _description->SetText(item ? ShortenNumbers(item->Description()) : "");
  _switch->SetState(CurrentState());
}

void GenericQuestSlotBehaviour::ShowProgress(int64_t progress, int64_t cap) const {
  _progressCounter->SetText({progress, cap});
  _progressBar->SetupValue(ProgressFraction(progress, std::max<int64_t>(cap, 1)),
                           {.IsAnimated = false});
}

Platform::RectTransform& GenericQuestSlotBehaviour::AnimationRoot() const {
  return *Transform().AsRectangle();
}

void GenericQuestSlotBehaviour::OnClaimButtonClick() {
  auto* const list = Object().GetInParents<GenericQuestsContainer>();
  if (!Quest() || !list || list->IsClaiming()) return;
  const uint16_t id = Quest()->QuestId;
  Model::PlayerQuests& quests = Services().DataRoot()->PlayerQuests();
  GLog::Info(Base::Format("Claiming reward for quest id {0}", id));
  const auto cards = quests.GetQuests(list->QuestType());
  if (std::ranges::count(cards, id, [](const auto& card) { return card->QuestId; }) > 1) {
    GLog::Error(Base::Format(
        "More than 1 instance of a quest with id {0} is present in Current Player Quests", id));
  } else if (quests.IsQuestCollected(id)) {
    GLog::Error(Base::Format("Trying to collect already collected quest {0}", id));
  } else if (!quests.IsQuestFinished(id)) {
    GLog::Error(Base::Format("Trying to collect quest that was not yet finished {0}", id));
  } else {
    list->Claim(*this);
  }
}

void GenericQuestSlotBehaviour::OnGoButtonClick() {
  if (!Quest()) return;
  const auto openTab = [this](MainScreenType tab) {
    Open(MainScreenTabToOpenSetupConfig{.MainScreenTabToOpen = tab});
  };
  const auto openPlace = [this](MainScreenType tab, Tables::QuestPlace place) {
    Open(NavigateToQuestPlaceConfig{.MainScreenTabToOpen = tab, .QuestPlaceToNavigateTo = place});
  };
  using enum Tables::QuestPlace;
  switch (const auto place = Quest()->QuestTemplate->Data().Place()) {
    case Home:
      return openTab(MainScreenType::Home);
    case Level:
      return Services().BattleDataFactory()->GoToBattlePanel(
          Tables::LevelType::Campaign, Services().DataRoot()->CurrentPlayer().Get().NoCampaign());
    case Shop:
      return openTab(MainScreenType::Shop);
    case Heroes:
      return openTab(MainScreenType::Heroes);
    case Summon:
      return openTab(MainScreenType::Summon);
    case SummonDaily:
    case SummonEpic:
      return openPlace(MainScreenType::Summon, place);
    case IdleRewardsPopup:
      return openPlace(MainScreenType::Home, place);
    case Portal:
      return Open(PanelType::Portal);
    case Missions:
      return Open(PanelType::Missions);
    case Arena:
      return openTab(MainScreenType::Explore);
    case TempleOfAscension:
      return Open(PanelType::Ascend);
    case Tower:
      return Open(PanelType::TowerPanel);
    default:
      GLog::Warning("Incorrect quest go to place assigned", this);
  }
}

void GenericQuestSlotBehaviour::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_description, _progressCounter, _progressBar, _switch));
  fields.Press("OnClaimButtonClick", &GenericQuestSlotBehaviour::OnClaimButtonClick);
  fields.Press("OnGoButtonClick", &GenericQuestSlotBehaviour::OnGoButtonClick);
}

void QuestSlotBehaviour::SetupItem(const ConfigPointer& config, const ItemPointer& item) {
  GenericQuestSlotBehaviour::SetupItem(config, item);
  std::vector<Model::RewardEntrySlot> rewards;
  if (item) {
    ShowProgress(item->Progress, item->ProgressCap);
    const auto& row = item->QuestTemplate->Data();
    if (row.RewardHero() != 0) rewards.push_back({.HeroTemplateId = row.RewardHero(), .Amount = 1});
    const auto add = [&](uint16_t reward, uint32_t amount) {
      if (reward != 0 && amount != 0) {
        rewards.push_back({.ItemTemplateId = reward, .Amount = amount});
      }
    };
    add(row.RewardItem(), row.RewardItemAmount());
    add(row.RewardItem2(), row.RewardItemAmount2());
    add(row.RewardItem3(), row.RewardItemAmount3());
  }
  ShowOnCards(rewards, _rewards);
}

void QuestSlotBehaviour::Describe(Platform::Fields& fields) {
  GenericQuestSlotBehaviour::Describe(fields);
  fields(FIELDS(_rewards));
}

void PointsQuestSlotBehaviour::SetupItem(const ConfigPointer& config, const ItemPointer& item) {
  GenericQuestSlotBehaviour::SetupItem(config, item);
  if (!item) return;
  const auto& row = item->QuestTemplate->Data();
  const bool isWeekly = row.Type() == Tables::QuestType::WeeklyQuest;
  _hasProgressSwitch->SetState(isWeekly);
  if (isWeekly) ShowProgress(item->Quest->Data().Progress(), row.ProgressLimit());
  _pointsPicture->LoadAssetAsync(
      *Services().AssetsLoader(),
      Services().DataRoot()->ItemsTemplates().GetOrDefault(row.RewardItem(), true)->Data().File());
  _rewardAmount->SetText(Base::Format("x{0}", row.RewardItemAmount()));
}

Platform::RectTransform& PointsQuestSlotBehaviour::AnimationRoot() const {
  return *_pointsPicture->Transform().AsRectangle();
}

void PointsQuestSlotBehaviour::Describe(Platform::Fields& fields) {
  GenericQuestSlotBehaviour::Describe(fields);
  fields(FIELDS(_rewardAmount, _pointsPicture, _hasProgressSwitch));
}

}  // namespace Brannick::Ui

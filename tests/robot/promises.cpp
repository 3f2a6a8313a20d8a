// This file is compiled without access control, since it reads private members of countdowns and
// counters that nothing else needs to read.
#include "tests/robot/promises.h"

#include <algorithm>
#include <regex>
#include <set>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/json.h"
#include "base/number_text.h"
#include "base/read_file.h"
#include "base/text.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/inventory.h"
#include "model/events/events.h"
#include "model/events/milestones.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/offers/offers.h"
#include "model/texts/language_manager.h"
#include "model/texts/string_formatter.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "screens/events/event_layouts.h"
#include "tests/support/paths.h"
#include "tests/support/platform/seen_screen.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/toolkit/currencies/currency_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Robot {
namespace {

using namespace Brannick;
using Platform::GameObject;

// Returns whether no popup covers the object. A covered object needn't be up to date until the
// popup closes.
bool IsOnTop(const GameObject& object) {
  const auto* const screen = object.GetInParents<PanelBehaviour>();
  const auto top = SceneObject::Services().PanelsManager()->GetTopMostPanel();
  return !screen || (top && top->PanelBehaviour() == screen);
}

std::string PartsOf(const GameObject& object, const GameObject& other) {
  std::string parts;
  for (const auto& child : object.Children()) {
    if (!child->IsActive() || child.get() == &other) continue;
    const auto* const label = child->Get<Platform::Label>();
    parts += child->Name() + (label ? ' ' + label->Text() : "") + '\n' + PartsOf(*child, other);
  }
  return parts;
}

std::vector<Ui::GenericTimerBehaviour*> AllCountdowns() {
  const auto all = Platform::Runtime::Current().FindAll<Ui::GenericTimerBehaviour>();
  return {all.begin(), all.end()};
}

bool IsRunning(const Ui::GenericTimerBehaviour& countdown) {
  return countdown._isShown && countdown.GetSecondsLeft() > 0;
}

std::string PartsBeside(const Ui::GenericTimerBehaviour& countdown) {
  const GameObject& object = countdown.Object();
  return object.Parent() ? PartsOf(*object.Parent(), object) : "";
}

// Returns whether an event has ended with this countdown. The event's screen needn't change then,
// since the game tells the player about the end if he continues there.
bool IsEndOfEvent(const Ui::GenericTimerBehaviour& countdown) {
  if (!countdown.Object().GetInParents<Ui::EventHeader>()) return false;
  const auto& services = SceneObject::Services();
  const auto hasEndedThen = [&](const auto& event) {
    return !event.second->IsActive(services.ProjectedServerTime()) &&
           static_cast<double>(event.second->EndTs()) == countdown._endTimestamp;
  };
  return std::ranges::any_of(services.DataRoot()->EventsCache().Data(), hasEndedThen);
}

// Returns the player's items, without those from the chests of the daily rewards. These chests open
// by themselves some time after the player has claimed a daily reward, whatever he is doing then.
std::map<std::uint16_t, std::int64_t> CountItems(const ServiceLocator& services) {
  Data::DataRoot& data = *services.DataRoot();
  std::map<std::uint16_t, std::int64_t> amounts;
  for (const auto& [id, item] : data.Records<Tables::PlayerItemRef>())
    amounts[item.ItemTpl()] += item.Amount();
  for (const auto& chest :
       data.QuestMilestones().GetMilestones(Tables::MilestoneType::DailyBonus)) {
    if (!chest->IsCollected()) continue;
    for (const Tables::ItemPair& item : chest->Data().RewardItems())
      amounts[item.ItemId()] -= item.Amount();
  }
  return amounts;
}

// Returns the amounts that are visible on item cards, by item.
std::map<std::uint16_t, std::vector<std::string>> ReadCards(const GameObject& place) {
  std::map<std::uint16_t, std::vector<std::string>> cards;
  for (const auto* const card : place.GetAllInChildren<Ui::InventoryItemInstanceCardBehaviour>()) {
    const auto* const amount =
        card->_countLabel ? card->_countLabel->Object().Get<Platform::Label>() : nullptr;
    if (!card->Template() || !amount || !Platform::IsSeen(amount->Object())) continue;
    cards[card->Template()->Data().Id()].push_back(amount->Text());
  }
  return cards;
}

std::vector<std::string> ReadNumbers(const GameObject& place) {
  static const std::regex tags("<[^>]*>");
  static const std::regex numbers("[0-9]+([.,][0-9]+)?[kMG]?");
  std::vector<std::string> found;
  for (const auto* const label : place.GetAllInChildren<Platform::Label>()) {
    const std::string text = std::regex_replace(label->Text(), tags, " ");
    for (std::sregex_iterator each(text.begin(), text.end(), numbers), end; each != end; ++each)
      found.push_back(each->str());
  }
  return found;
}

// Returns whether the texts on an item's cards say this amount. If there are several cards, each
// shows a part of it.
bool Says(const std::vector<std::string>& texts, std::int64_t amount, const std::string& asText) {
  if (texts.size() == 1) return texts[0] == asText;
  std::int64_t sum = 0;
  for (const std::string& text : texts) {
    const auto part = Base::ParseWhole<std::int64_t>(text);
    if (!part) return true;  // a text like "1.2k" can't be added up
    sum += *part;
  }
  return sum == amount;
}

}  // namespace

void Promises::Begin(const ServiceLocator& services) {
  _before = CountItems(services);
  _rewards.clear();
  _numbers.clear();
}

// Reads the rewards next to the button, but not those of other cards or elsewhere on its page.
void Promises::Read(const GameObject& button) {
  const auto* const screen = button.GetInParents<PanelBehaviour>();
  // Doesn't read the confirmation of a purchase, since it only shows the usual rewards. The player
  // may get more, for example at his first purchase.
  if (screen && screen->PanelType() == PanelType::PurchaseConfirmation) return;
  const auto isPage = [](const GameObject& place) {
    return place.Get<PanelBehaviour>() || place.Name().ends_with("ScreenPanel");
  };
  for (auto* place = &button; place && !isPage(*place) && _rewards.empty();
       place = place->Parent()) {
    _rewards = ReadCards(*place);
    if (place->Name().ends_with("GridCollectionSlot")) break;
  }
  _numbers = ReadNumbers(button);
  if (_numbers.empty() && screen) _numbers = ReadNumbers(screen->Object());
}

std::vector<std::string> Promises::FindBroken(const ServiceLocator& services) const {
  std::vector<std::string> broken;
  const auto now = CountItems(services);
  const auto change = [&](std::uint16_t item) {
    const auto amount = [item](const Amounts& amounts) {
      const auto found = amounts.find(item);
      return found == amounts.end() ? 0 : found->second;
    };
    return amount(now) - amount(_before);
  };
  const auto add = [&](const std::string& told, std::uint16_t item, std::int64_t amount) {
    const auto kind = services.DataRoot()->ItemsTemplates().GetOrDefault(item, false);
    broken.push_back(told + ", and it is " + std::to_string(amount) + " " + kind->Name());
  };
  const auto inShort = [&](std::int64_t amount) {
    return services.StringFormatter()->FormatCurrencyAmount(amount);
  };
  const auto hasCome = [&](const auto& reward) { return change(reward.first) > 0; };
  // Returns whether the reward is a chest that opens by itself. The rewards can't be compared then,
  // since the player also gets the contents of the chest.
  const auto isChest = [&](const auto& reward) {
    const auto kind = services.DataRoot()->ItemsTemplates().GetOrDefault(reward.first, false);
    return kind->Data().AutoOpenLoot() != 0;
  };
  if (std::ranges::any_of(_rewards, hasCome) && std::ranges::none_of(_rewards, isChest)) {
    for (const auto& [item, texts] : _rewards) {
      const std::int64_t came = change(item);
      if (!Says(texts, came, inShort(came)))
        add("promises " + Base::Join(texts, " + "), item, came);
    }
  }
  for (const auto& [item, amount] : _before) {
    const std::int64_t cost = -change(item);
    const auto currency = services.Currencies()->GetCurrencyType(item);
    if (cost <= 0 || currency == Model::CurrencyType::Unknown || _numbers.empty()) continue;
    if (std::ranges::count(_numbers, inShort(cost)) > 0) continue;
    add("says that it costs " + Base::Join(_numbers, " or "), item, cost);
  }
  return broken;
}

void Countdowns::Remember() {
  _around.clear();
  for (const auto* const countdown : AllCountdowns())
    if (IsRunning(*countdown)) _around[countdown->Object().InstanceId()] = PartsBeside(*countdown);
}

std::vector<std::string> Countdowns::FindEnded() const {
  std::vector<std::string> ended;
  for (const auto* const countdown : AllCountdowns()) {
    const GameObject& object = countdown->Object();
    const auto old = _around.find(object.InstanceId());
    if (old == _around.end() || IsRunning(*countdown) || old->second != PartsBeside(*countdown))
      continue;
    if (IsOnTop(object) && Platform::IsSeen(*object.Parent()) && !IsEndOfEvent(*countdown))
      ended.push_back(object.Path() + " has ended, but nothing has changed");
  }
  return ended;
}

std::vector<std::string> FindWrongCounters(const ServiceLocator& services) {
  std::vector<std::string> wrong;
  for (const auto* const counter : Platform::Runtime::Current().FindAll<Ui::CurrencyBar>()) {
    if (!IsOnTop(counter->Object())) continue;
    const auto& label = *counter->_bar->_text;
    if (counter->_type == Model::CurrencyType::Unknown || !Platform::IsSeen(label.Object()))
      continue;
    const std::string amount = services.StringFormatter()->FormatCurrencyAmount(
        services.Currencies()->GetCurrency(counter->_type).CurrentAmount());
    if (!label.Text().starts_with(amount))
      wrong.push_back(label.Object().Path() + " shows " + label.Text() + " for " + amount);
  }
  return wrong;
}

std::vector<std::string> FindForeignTexts(const ServiceLocator& services) {
  using Texts = std::set<std::string>;
  static const auto all = [] {
    std::map<std::string_view, Texts> languages;
    for (const auto& [language, code] : Data::kLanguageCodes) {
      const auto file = ProjectFolder() / "content/texts" / (std::string(code) + ".json");
      for (auto& [key, text] :
           Base::FromJson<std::map<std::string, std::string>>(Base::ReadText(file)))
        languages[code].insert(std::move(text));
    }
    return languages;
  }();
  // In the list of languages, each name is in its own language.
  if (services.PanelsManager()->IsVisible(PanelType::ChooseLanguage)) return {};
  const auto own = all.find(Data::CodeOf(services.LanguageManager()->Language()));
  std::vector<std::string> foreign;
  for (const auto* const label : Platform::Runtime::Current().FindAll<Platform::Label>()) {
    const std::string text = Base::ReplaceAll(label->Text(), "\u00A0", " ");
    if (own == all.end() || text.size() < 4 || own->second.contains(text)) continue;
    const bool isForeign =
        std::ranges::any_of(all, [&](const auto& each) { return each.second.contains(text); });
    if (isForeign && Platform::IsSeen(label->Object()))
      foreign.push_back(label->Object().Path() + " is in another language: " + text);
  }
  return foreign;
}

bool IsOutlived(const GameObject& button, const ServiceLocator& services) {
  if (!IsOnTop(button)) return false;
  const auto* const offer = button.GetInParents<Ui::OfferBehaviour>();
  if (offer && offer->OfferInstance() &&
      offer->OfferInstance()->IsExpired(services.ProjectedServerTime()))
    return true;
  const auto* const screen = button.GetInParents<PanelBehaviour>();
  if (!screen || screen->PanelType() != PanelType::Battle) return false;
  const auto* const battle = screen->Object().GetInChildren<BattleScene::VanticGameController>();
  return battle && !battle->IsInPreBattle() && battle->IsGameEnded();
}

}  // namespace Robot

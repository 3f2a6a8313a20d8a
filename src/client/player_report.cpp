/*
 * Collects the player's data from the model into one text, section by section. ReportPlayer makes
 * a temporary Report, whose Write calls the section writers in a fixed order. They read from the
 * services and the data root, and append to the shared _text through Title and Line. WritePlayer
 * has to run first, because it assigns the text instead of appending to it.
 */
#include "client/player_report.h"

#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/mail/messages.h"
#include "model/missions/missions.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/quests/quests.h"

namespace Client {
namespace {

using namespace Brannick;

// Keeps only references, so the service locator and its data root must outlive it. Write moves the
// text out, so each report needs a new object.
class Report {
 public:
  explicit Report(ServiceLocator& services)
      : _services(services), _dataRoot(*services.DataRoot()) {}

  std::string Write() {
    WritePlayer();
    WriteHeroes();
    WriteTeams();
    WriteItems();
    WriteEvents();
    WriteSummons();
    WriteOffers();
    WriteMissions();
    WriteQuests();
    WriteMail();
    WriteReminders();
    // A member isn't moved implicitly on return, so without std::move the whole text would be
    // copied.
    return std::move(_text);
  }

 private:
  // The line break in front leaves a blank line between sections, since the text before it already
  // ends with one.
  void Title(std::string_view title) { _text.append("\n").append(title).append("\n"); }
  void Line(const std::string& line) { _text.append("  ").append(line).append("\n"); }

  // Returns the remaining time as hours, minutes and seconds.
  std::string TimeUntil(int64_t timestamp) const {
    // Both values are in seconds. If 3725 are left, 3725 / 3600 = 1, 3725 / 60 % 60 = 2 and 3725 %
    // 60 = 5, which gives 1:02:05. Hours don't wrap into days, so 90000 seconds give 25:00:00.
    const int64_t seconds = timestamp - _services.ProjectedServerTime()->GetTimeSeconds();
    return Base::Format("{0:0}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
  }

  void WritePlayer() {
    const Tables::Player& player = _dataRoot.CurrentPlayer().Get();
    _text = Base::Format("{0}, level {1}, team level {2}, at level {3} of the campaign\n",
                         player.Name().value_or(""), player.Level(), player.TeamLevel(),
                         player.NoCampaign());
  }

  void WriteHeroes() {
    Title("Heroes");
    for (const auto& [id, hero] : _dataRoot.HeroesInventory().Data()) {
      // The template has what all heroes of this kind share, such as the name and the class.
      // Stars, level and power come from the player's own hero.
      const auto kind = hero->Template();
      Line(Base::Format("{0,-12} {1,-6} {2,-8} stars {3}, level {4}, power {5}, ", kind->Name(),
                        kind->Data().Color(), kind->Data().Class(), hero->Stars(), hero->Level(),
                        hero->Power()) +
           Base::Format("attack {0}, defence {1}, health {2}", hero->Atk(), hero->Def(),
                        hero->Hp()));
    }
  }

  void WriteTeams() {
    Title("Teams");
    for (auto& team : _dataRoot.HeroesTeams().Teams()) {
      if (team.GetHeroesCountInTeam() == 0) continue;
      std::string heroes;
      // An empty slot becomes a dash, so that the positions of the other heroes stay visible.
      for (const auto& slot : team.Slots())
        heroes += slot.HasHero() ? " " + slot.Hero()->Template()->Name() : " -";
      // The list of heroes brings its own leading space, so the format has none after the colon.
      // Team 1 with hero A, an empty slot and hero B starts with "1: A - B".
      Line(Base::Format("{0}:{1}, power {2}{3}", team.GetTeamServerIndex(), heroes,
                        team.GetTeamPower(), team.IsDefenceTeam() ? ", defends" : ""));
    }
  }

  void WriteItems() {
    Title("Items");
    for (const auto& [id, item] : _dataRoot.CurrentPlayerItemsInventory().Data())
      Line(Base::Format("{0,7} {1}", item->Data().Amount(), item->ItemTemplate()->Name()));
  }

  void WriteEvents() {
    Title("Events");
    for (const auto& event :
         _dataRoot.EventsCache().GetAllEventsToShow(_services.ProjectedServerTime())) {
      const auto progress = event->Data()->Progress();
      // An event can be without progress, and then its score is shown as 0.
      Line(Base::Format("{0}: {1}, ends in {2}, score {3}", event->Data()->Name(),
                        event->Data()->PanelType(), TimeUntil(event->EndTs()),
                        progress ? progress->CurrentScore() : 0));
    }
  }

  void WriteSummons() {
    Title("Summons");
    for (const auto& summon : _services.CurrentPlayer()->SummonsCollection().AllSummons())
      Line(Base::Format("{0}: {1} heroes", summon->Title(), summon->ExampleHeroes().size()));
  }

  void WriteOffers() {
    Title("Offers");
    // The cache returns the offers of one type at a time, so this goes through the entries of the
    // enum. A type without offers adds no line.
    for (const Base::EnumEntry& type : Base::kEnumEntries<Tables::OfferType>) {
      for (const auto& offer : _dataRoot.PlayerOffersCache().GetOffers(
               static_cast<Tables::OfferType>(type.number), _services.ProjectedServerTime())) {
        const auto kind = offer->Template();
        // Purchases that are left only matter if the offer can't be bought now: with some left it
        // isn't open yet, with none it is sold out.
        const std::string_view state = offer->CanBeBought()        ? ""
                                       : offer->HasPurchasesLeft() ? ", not open yet"
                                                                   : ", sold out";
        Line(Base::Format("{0}: {1}, price {2}, bought {3} times{4}", type.name,
                          kind->Data().Name().value_or(""), kind->Data().Price(),
                          offer->Data().Count(), state));
      }
    }
  }

  void WriteMissions() {
    Title("Missions");
    for (const auto& [id, mission] : _dataRoot.PlayerMissionsCache().Data()) {
      // The time left comes from the player's missions and is printed as plain seconds, not
      // through TimeUntil.
      Line(Base::Format("{0}: {1}, {2} s left, {3} requirements", mission->Template()->Name(),
                        mission->Data().Status(),
                        _services.CurrentPlayer()->PlayerMissions().GetTimeLeft(*mission),
                        mission->Requirements().size()));
    }
  }

  void WriteQuests() {
    Title("Quests");
    for (const auto& quest : _dataRoot.PlayerQuests().GetQuests()) {
      Line(Base::Format("{0}: {1}, {2} of {3}", quest->QuestTemplate->Data().Type(), quest->Title(),
                        quest->Progress, quest->ProgressCap));
    }
  }

  void WriteMail() {
    Title("Mail");
    for (const auto& [id, message] : _dataRoot.MessagesCache().Data()) {
      const Tables::PlayerMessageRef& letter = message->Data();
      // The notes are independent of each other: an unread message with rewards ends in ", unread,
      // with rewards".
      Line(Base::Format("{0}, from {1}{2}{3}", letter.Title().value_or(""),
                        letter.Sender().value_or(""), message->IsRead() ? "" : ", unread",
                        message->CanBeTaken() ? ", with rewards" : ""));
    }
  }

  // The notifications that a phone would show while the game is closed.
  void WriteReminders() {
    Title("Reminders");
    for (const auto& reminder : _services.LocalData()->ScheduledNotifications().Get()) {
      // 19 characters are enough for a text such as yyyy-mm-dd hh:mm:ss, so whatever follows is
      // cut off. A shorter text stays whole.
      Line(Base::Format("{0}  {1}: {2}", reminder.FireDate.ToText().substr(0, 19), reminder.Title,
                        reminder.Message));
    }
  }

  ServiceLocator& _services;
  Data::DataRoot& _dataRoot;
  std::string _text;
};

}  // namespace

std::string ReportPlayer(ServiceLocator& services) {
  return Report(services).Write();
}

}  // namespace Client

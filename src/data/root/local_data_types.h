#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/enum_names.h"
#include "base/record.h"
#include "data/tables/languages.h"

// Types for the settings that are stored on the device. Fields are stored under their names.
namespace Brannick::Data {

// What the player has already seen, so that its badge is no longer shown.
struct SeenBadgesData {
  bool SeenMarketPlaceBadge = false;
  bool SeenDailyQuests = false;
  bool SeenWeeklyQuests = false;
  bool SeenMissions = false;
  bool SeenEndOfTowerLevels = false;
  bool SeenTower = false;
  std::vector<uint64_t> SeenPortalExpeditions;
  std::vector<uint16_t> UnseenNewHeroesInCollection;
  std::vector<uint16_t> UnseenNewHeroesAvatars;
  std::vector<uint64_t> SeenHomeOffers;
  std::vector<uint64_t> SeenEventRules;
  std::vector<uint64_t> SeenEventWelcomePopups;
  std::vector<uint64_t> SeenEvents;

  RECORD(SeenMarketPlaceBadge, SeenDailyQuests, SeenWeeklyQuests, SeenMissions,
         SeenEndOfTowerLevels, SeenTower, SeenPortalExpeditions, UnseenNewHeroesInCollection,
         UnseenNewHeroesAvatars, SeenHomeOffers, SeenEventRules, SeenEventWelcomePopups, SeenEvents)
};

// The steps that a purchase has gone through, as flags.
enum class TransactionState : uint8_t {
  None = 0,
  Clicked = 2,
  Canceled = 4,
  Bought = 8,
  Verified = 16,
  Rejected = 32,
  Complete = 64,
  Failed = 128
};

// One attempt to buy an offer, for analytics events.
struct TransactionEventData {
  std::string EventName;
  std::string BoughtId;
  std::string ProductId;
  std::string ProductName;
  int8_t OfferPrice = -1;
  int8_t OfferType = -1;
  uint64_t OfferFileId = 0;
  std::string LocalPrice;
  std::string LocalCurrency;
  std::string TransactionId;
  std::string Status;
  std::string StoreMessage;
  uint32_t SubId = 0;
  std::string StoreId;
  TransactionState State = TransactionState::None;

  RECORD(EventName, BoughtId, ProductId, ProductName, OfferPrice, OfferType, OfferFileId,
         LocalPrice, LocalCurrency, TransactionId, Status, StoreMessage, SubId, StoreId, State)
};

// The player's answer in a story dialogue can choose who speaks later lines. This is the chosen
// character: Item1 is the name, and Item2 is the id of the picture.
struct DialogueTrigger {
  std::string Item1;
  uint64_t Item2 = 0;

  RECORD(Item1, Item2)
};

// The languages that the game supports, with their numbers in the settings on the device.
enum class DeviceLanguage : int32_t {
  Unknown = 42,
#define NUMBER(Name, Number, Code, Field) Name = Number,
  EACH_LANGUAGE(NUMBER)
#undef NUMBER
};
constexpr auto EnumNames(DeviceLanguage) {
  using enum DeviceLanguage;
  return std::to_array<Base::EnumEntry>({
#define NAME(Name, Number, Code, Field) {Name, #Name},
      EACH_LANGUAGE(NAME)
#undef NAME
          {Unknown, "Unknown"}});
}

}  // namespace Brannick::Data

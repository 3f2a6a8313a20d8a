#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Platform {
class GameObject;
}
namespace Brannick {
class ServiceLocator;
}

// Compares what the game tells the player with the truth. Each difference is returned as a line of
// text.
namespace Robot {

// Compares the rewards and prices that the game shows before the player presses a button with what
// he then gets and pays.
class Promises {
 public:
  void Begin(const Brannick::ServiceLocator& services);
  // Reads what the button and the card or window around it say.
  void Read(const Platform::GameObject& button);
  std::vector<std::string> FindBroken(const Brannick::ServiceLocator& services) const;

 private:
  using Amounts = std::map<std::uint16_t, std::int64_t>;            // by item template
  using Cards = std::map<std::uint16_t, std::vector<std::string>>;  // the amounts on item cards

  Amounts _before;
  Cards _rewards;
  std::vector<std::string> _numbers;  // numbers that may be the price
};

// Remembers the objects around countdowns. When a countdown has ended, something there must have
// changed.
class Countdowns {
 public:
  void Remember();
  std::vector<std::string> FindEnded() const;

 private:
  std::map<std::int32_t, std::string> _around;  // the objects around each countdown, by its id
};

// Returns the counters that show another amount than the player has.
std::vector<std::string> FindWrongCounters(const Brannick::ServiceLocator& services);
// Returns visible texts that aren't in the player's language.
std::vector<std::string> FindForeignTexts(const Brannick::ServiceLocator& services);

// Returns whether a button belongs to a battle or an offer that is over.
bool IsOutlived(const Platform::GameObject& button, const Brannick::ServiceLocator& services);

}  // namespace Robot

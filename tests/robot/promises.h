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

// What the game tells the player, beside what is so. All differences are lines of text.
namespace Robot {

// Rewards and prices, before he presses something and after it.
class Promises {
 public:
  void Begin(const Brannick::ServiceLocator& services);
  // What the button and the card or window around it say.
  void Read(const Platform::GameObject& button);
  std::vector<std::string> FindBroken(const Brannick::ServiceLocator& services) const;

 private:
  using Amounts = std::map<std::uint16_t, std::int64_t>;            // by the item's template
  using Cards = std::map<std::uint16_t, std::vector<std::string>>;  // the amounts on them

  Amounts _before;
  Cards _rewards;
  std::vector<std::string> _numbers;  // that may be the price
};

// Remembers what stands around countdowns: when one is over it has to be something else.
class Countdowns {
 public:
  void See();
  std::vector<std::string> FindEnded() const;

 private:
  std::map<std::int32_t, std::string> _around;  // by the ids of those that ran
};

// Counters of currencies that show something else than he has.
std::vector<std::string> FindWrongCounters(const Brannick::ServiceLocator& services);
// Texts of other languages than his.
std::vector<std::string> FindForeignTexts(const Brannick::ServiceLocator& services);

// Whether the battle, the offer or the like is over to which a button belongs.
bool IsOutlived(const Platform::GameObject& button, const Brannick::ServiceLocator& services);

}  // namespace Robot

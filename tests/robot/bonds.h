#pragma once

#include <cstddef>
#include <map>
#include <string>

namespace Robot {

// What binds the parts of a running game to each other. Whoever forgets to let go has more of it
// each time.
struct Bonds {
  static Bonds Count();

  // What any one object has got more of than `most` since then: parts, or handles to it. That there
  // are more objects of a kind, such as heroes in a list, is no matter.
  std::string GrowthSince(const Bonds& before, size_t most) const;
  // Takes over what was not there yet.
  void Complete(const Bonds& later) {
    PerObject.insert(later.PerObject.begin(), later.PerObject.end());
  }

  // Without countdowns and those that wait for the end of an offer: there are as many as things
  // that are for sale for a while.
  size_t Routines = 0;
  // Handles to what the scenes hold, and all that events would call there.
  size_t Subscriptions = 0;
  std::map<std::string, size_t> PerObject;  // by the place, the most that one there has
};

}  // namespace Robot

#pragma once

#include <cstddef>
#include <map>
#include <string>

namespace Robot {

// Counts the routines, handles and handlers of a running game. Code that forgets to release them
// adds more each time.
struct HeldReferences {
  static HeldReferences Count();

  // Lists the objects that have gained more than `most` children or handles since `before`. It
  // doesn't matter if there are more objects of a kind, such as heroes in a list.
  std::string GrowthSince(const HeldReferences& before, size_t most) const;
  // Adds the objects of `later` that are missing here.
  void Complete(const HeldReferences& later) {
    PerObject.insert(later.PerObject.begin(), later.PerObject.end());
  }

  // Running routines, except countdowns and routines that wait for the end of an offer. The number
  // of these exceptions depends on how many things are for sale for a limited time.
  size_t Routines = 0;
  // Handles to objects and components in scenes, and handlers of frame and application events.
  size_t Subscriptions = 0;
  // By path, the number of an object's handles or children. If several objects have the same path,
  // the highest number counts.
  std::map<std::string, size_t> PerObject;
};

}  // namespace Robot

#pragma once

#include <memory>

#include "platform/device/clock.h"

namespace Brannick::Scripting {

// The seconds that the scripts of a game may take. None has many at once. As they may be called in
// each frame, they also leave half of all time to the game, but for some that they have ahead.
class ScriptTime {
 public:
  explicit ScriptTime(std::shared_ptr<const Platform::Clock> clock);

  double Now() const;
  // Answers by when whoever begins now must have ended. Scripts may call each other.
  double Begin();
  void End();

 private:
  const std::shared_ptr<const Platform::Clock> _clock;
  double _left;
  double _changed;  // when a script began or ended, and nobody called it
  int _depth = 0;
};

}  // namespace Brannick::Scripting

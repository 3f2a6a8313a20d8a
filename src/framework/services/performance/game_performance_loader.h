#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Vantic::Performance {

// Starts the platform's measurement of frame times at the end of this component's first frame, but
// only once per process.
class GamePerformanceLoader : public Platform::Component {
 public:
  void OnFirstFrame() override;

 private:
  static Platform::Routine Initialize();
};

}  // namespace Ostrel::Vantic::Performance

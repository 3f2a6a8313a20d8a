#pragma once

#include "base/callback.h"

namespace Ostrel::Vantic::Assets {

// Frees the memory of assets that nobody uses any more. For the main thread only.
class IResourceCleaner {
 public:
  struct Options {
    bool Force = false;        // without Force or ForceUnload, nothing is cleaned
    bool ForceUnload = false;  // unloads unused assets now, not only at every n-th clean
  };

  virtual ~IResourceCleaner() = default;

  // Calls `onFinished` when cleaning is done, but never if the game is shutting down.
  virtual void Clean(Base::Callback<void()> onFinished, Options options) = 0;
  void Clean(Options options) { Clean({}, options); }

  // Delays cleaning, but only for a few seconds.
  virtual void PauseCleaning() = 0;
  virtual void ResumeCleaning() = 0;
  // Before cleaning, the cleaner waits for assets that are loading, but only for some seconds. This
  // function restarts that time limit.
  virtual void ResetWaitTime() = 0;
  virtual bool IsCleaning() const = 0;
};

}  // namespace Ostrel::Vantic::Assets

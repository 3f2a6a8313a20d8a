#pragma once

#include "base/callback.h"

namespace Ostrel::Vantic::Assets {

// Frees the memory of assets that nobody uses any more. For the main thread only.
class IResourceCleaner {
 public:
  struct Options {
    bool Force = false;        // else nothing is cleaned
    bool ForceUnload = false;  // at this very clean, and not only at every so many
  };

  virtual ~IResourceCleaner() = default;

  // Calls back when it is done; never when the game is shutting down.
  virtual void Clean(Base::Callback<void()> onFinished, Options options) = 0;
  void Clean(Options options) { Clean({}, options); }

  // Holds cleaning back, but not for longer than some seconds.
  virtual void PauseCleaning() = 0;
  virtual void ResumeCleaning() = 0;
  // A running clean waits anew for what is being loaded.
  virtual void ResetWaitTime() = 0;
  virtual bool IsCleaning() const = 0;
};

}  // namespace Ostrel::Vantic::Assets

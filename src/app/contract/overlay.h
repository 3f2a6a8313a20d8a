#pragma once

namespace Brannick {

// Something that is open on a screen, such as a bubble or a sheet. The back button closes it before
// the screen.
class IOverlay {
 public:
  virtual ~IOverlay() = default;
  // Returns false if the overlay wasn't open.
  virtual bool CloseOverlay() = 0;
};

}  // namespace Brannick

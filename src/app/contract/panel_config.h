#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <type_traits>

namespace Brannick {

// One tab of a screen: an enumerator of the screen's own enumeration, whose number is the tab's
// place.
class PanelTab {
 public:
  template <class Enum>
  requires std::is_enum_v<Enum> PanelTab(Enum tab) : _index(static_cast<int32_t>(tab)) {}
  explicit PanelTab(int32_t index) : _index(index) {}

  int32_t Index() const { return _index; }
  template <class Enum>
  Enum As() const {
    return static_cast<Enum>(_index);
  }
  bool operator==(const PanelTab&) const = default;

 private:
  int32_t _index;
};

// What holds for every opening of a screen.
struct PanelConfig {
  // Covers everything below it, and begins a new group in the history.
  bool IsFullScreen = true;
  bool SendAnalytics = true;
  // The system's back button acts on it.
  bool AllowBackAction = false;
};

// What one opening of a screen is about. Screens with more to say derive their own. The history
// keeps it, so a screen finds again what it left there.
struct PanelSetupConfig {
  virtual ~PanelSetupConfig() = default;

  std::optional<PanelTab> CurrentTab;
  // False while a screen still loads what it shows; the loading panel waits for it.
  bool AreAllAssetsLoaded = true;
};

using PanelSetupConfigPointer = std::shared_ptr<PanelSetupConfig>;

}  // namespace Brannick

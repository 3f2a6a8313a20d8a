#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "app/contract/forward.h"
#include "base/callback.h"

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
  bool AllowBackAction = true;
};

// What a screen is opened with is a type of its own, which names the screen:
//
//   struct LetterConfig {
//     static constexpr auto Screen = PanelType::MailBoxMessagePopup;
//     Letter Shown;
//   };
template <class Config>
concept NamesScreen = requires {
  { Config::Screen } -> std::convertible_to<PanelType>;
};

// One opening of a screen. The history keeps it, so a screen finds again what it left there.
class PanelSetupConfig {
 public:
  std::optional<PanelTab> CurrentTab;
  // False while a screen still loads what it shows; the loading panel waits for it.
  bool AreAllAssetsLoaded = true;

  // What the screen was opened with; null when that is something else.
  template <class Config>
  std::shared_ptr<Config> Find() const {
    return _type && *_type == typeid(Config) ? std::static_pointer_cast<Config>(_config) : nullptr;
  }
  bool HasConfig() const { return _config != nullptr; }
  template <class Config>
  void Keep(std::shared_ptr<Config> config) {
    _type = &typeid(Config);
    _config = std::move(config);
  }

 private:
  const std::type_info* _type = nullptr;
  std::shared_ptr<void> _config;
};

using PanelSetupConfigPointer = std::shared_ptr<PanelSetupConfig>;

// Which screen to open, and with what.
struct PanelOpening {
  // Without a configuration the screen gets one as it is made by default.
  PanelOpening(PanelType type) : Type(type) {}
  template <NamesScreen Config>
  PanelOpening(Config config) : PanelOpening(std::make_shared<Config>(std::move(config))) {}
  // For one that stays where it is.
  template <NamesScreen Config>
  PanelOpening(std::shared_ptr<Config> config) : Type(Config::Screen) {
    Setup->Keep(std::move(config));
  }
  // For one that opens several screens, and so names none.
  template <class Config>
  requires(!NamesScreen<Config>) PanelOpening(PanelType type, Config config) : Type(type) {
    Setup->Keep(std::make_shared<Config>(std::move(config)));
  }

  PanelType Type;
  PanelSetupConfigPointer Setup = std::make_shared<PanelSetupConfig>();
};

class PanelInstance;

struct PanelOptions {
  std::optional<PanelTab> Tab = std::nullopt;
  // Is given null when there is no such screen.
  Base::Callback<void(PanelInstance*)> OnLoaded = {};
};

}  // namespace Brannick

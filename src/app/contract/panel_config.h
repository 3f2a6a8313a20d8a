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

// A tab of a screen. Each screen has its own enumeration for its tabs, whose values are the tabs'
// indices.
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

// Settings that apply to every opening of a screen.
struct PanelConfig {
  // Whether the screen covers everything below it. It then begins a new group in the history of
  // opened screens.
  bool IsFullScreen = true;
  bool SendAnalytics = true;
  // Whether the system's back button acts on the screen.
  bool AllowBackAction = true;
};

// A screen can be opened with a config. This is a type that names the screen:
//
//   struct LetterConfig {
//     static constexpr auto Screen = PanelType::MailBoxMessagePopup;
//     Letter Shown;
//   };
template <class Config>
concept NamesScreen = requires {
  { Config::Screen } -> std::convertible_to<PanelType>;
};

// One opening of a screen. The history keeps it, so that the screen finds its state again when the
// player returns.
class PanelSetupConfig {
 public:
  std::optional<PanelTab> CurrentTab;
  // False while the screen is still loading its assets. The loading panel waits for this.
  bool AreAllAssetsLoaded = true;

  // The config that the screen was opened with, or null if it has another type.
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

// Which screen to open, and with which config.
struct PanelOpening {
  // Without a config, the screen gets a default one.
  PanelOpening(PanelType type) : Type(type) {}
  template <NamesScreen Config>
  PanelOpening(Config config) : PanelOpening(std::make_shared<Config>(std::move(config))) {}
  // Uses the caller's config object instead of a copy.
  template <NamesScreen Config>
  PanelOpening(std::shared_ptr<Config> config) : Type(Config::Screen) {
    Setup->Keep(std::move(config));
  }
  // For a config that can open several screens, so that the caller must choose one.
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
  // Called with null if there is no such screen.
  Base::Callback<void(PanelInstance*)> OnLoaded = {};
};

}  // namespace Brannick

#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Platform {

// The result of a call. The log shows its number.
enum class AudioResult : int32_t {
  Ok = 0,
  InvalidData = 1,
  NotFound = 2,
  Failed = 3,
};

class AudioError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Plays sounds. They are loaded in banks, and identified by paths such as "event:/ui/click" or
// "snapshot:/quiet". Calls that don't return an AudioResult may throw an AudioError.
class AudioEngine {
 public:
  virtual ~AudioEngine() = default;

  // Banks are never unloaded.
  struct Bank {
    uint32_t Id = 0;
  };
  virtual AudioResult LoadBank(std::span<const uint8_t> data, Bank& bank) = 0;
  virtual AudioResult ListPaths(Bank bank, std::vector<std::string>& paths) = 0;

  // Identifies a sound that was started; 0 means none. A snapshot, which lowers the volume of other
  // sounds, plays until it is stopped.
  struct Voice {
    uint32_t Id = 0;
  };
  virtual Voice Start(std::string_view path) = 0;
  virtual void Stop(Voice voice) = 0;
  virtual bool IsPlaying(Voice voice) const = 0;
  virtual float SecondsOf(std::string_view path) const = 0;

  // A volume group is a set of sounds whose volume is set together, identified by a path. At level
  // 1, the sounds keep their own volume.
  virtual bool HasVolumeGroup(std::string_view path) const = 0;
  virtual float Volume(std::string_view group) const = 0;
  virtual void SetVolume(std::string_view group, float level) = 0;

  struct Parameter {
    uint32_t Id = 0;
  };
  virtual std::optional<Parameter> FindParameter(std::string_view name) = 0;
  virtual AudioResult SetParameter(Parameter parameter, float value) = 0;

  // An overlay for developers, with information about the engine.
  virtual bool IsOverlayVisible() const = 0;
  virtual void SetOverlayVisible(bool isVisible) = 0;

  // Like LoadBank, but from a file, which needn't be in memory before one of its sounds plays.
  virtual AudioResult OpenBank(const std::filesystem::path& file, Bank& bank) = 0;
};

}  // namespace Platform

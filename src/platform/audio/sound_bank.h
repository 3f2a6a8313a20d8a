#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/record.h"

namespace Platform {

// Sounds as they come in a file: a first line "bank", a line of JSON with what is known of each,
// and then their samples one after another, 16 bits each, left and right in turn.
//
// Several in a row with one path are recordings of one sound, which play in turn.
//
// One whose path begins with "snapshot:/" has no samples: while it plays, its group is only as loud
// as its gain says.
struct SoundBank {
  struct Sound {
    std::string Path;
    std::string Group = "vca:/effects";  // whose volume it follows, besides that of all
    float Gain = 1;
    int32_t Rate = 32000;
    int32_t Channels = 1;
    int32_t Frames = 0;
    bool IsLoop = false;
    float Variation = 0;  // by what part each playing may be higher or lower
    RECORD(Path, Group, Gain, Rate, Channels, Frames, IsLoop, Variation);

    bool IsSnapshot() const { return Path.starts_with("snapshot:/"); }
    float Seconds() const { return static_cast<float>(Frames) / static_cast<float>(Rate); }
  };

  std::vector<Sound> Sounds;
  std::vector<int16_t> Samples;

  // Nothing when the data is no sound bank.
  static std::optional<SoundBank> Read(std::span<const uint8_t> data);

  // The same for a file, which is read in two steps, for most sounds are played later or never: the
  // samples come when somebody asks for them. That throws an AudioError when the file is gone.
  static std::optional<SoundBank> Open(const std::filesystem::path& file);
  void ReadSamples();

 private:
  bool ReadList(std::string_view list, size_t bytesOfSamples);

  std::filesystem::path _unread;  // the file as long as its samples aren't here
};

}  // namespace Platform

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

// A file with sounds. It begins with a line "bank" and a line of JSON that describes the sounds.
// Then the samples of all sounds follow, with 16 bits each, left and right in turn.
//
// Several sounds in a row with the same path are recordings of one sound, which play in turn.
//
// A sound whose path begins with "snapshot:/" has no samples. While it plays, it lowers the volume
// of its Group by the factor Gain.
struct SoundBank {
  struct Sound {
    std::string Path;
    std::string Group = "vca:/effects";  // its volume group, in addition to the master volume
    float Gain = 1;
    int32_t Rate = 32000;
    int32_t Channels = 1;
    int32_t Frames = 0;
    bool IsLoop = false;
    float Variation = 0;  // the pitch changes at random by up to this fraction
    RECORD(Path, Group, Gain, Rate, Channels, Frames, IsLoop, Variation);

    bool IsSnapshot() const { return Path.starts_with("snapshot:/"); }
    float Seconds() const { return static_cast<float>(Frames) / static_cast<float>(Rate); }
  };

  std::vector<Sound> Sounds;
  std::vector<int16_t> Samples;

  // Returns nullopt if the data isn't a sound bank.
  static std::optional<SoundBank> Read(std::span<const uint8_t> data);

  // Reads a sound bank from a file. Returns nullopt if the file isn't one. Since most sounds are
  // played later or never, Open leaves out the samples. ReadSamples reads them if they are missing,
  // and throws an AudioError if that fails.
  static std::optional<SoundBank> Open(const std::filesystem::path& file);
  void ReadSamples();

 private:
  bool ReadList(std::string_view list, size_t bytesOfSamples);

  std::filesystem::path _unread;  // the file, until its samples are read
};

}  // namespace Platform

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
// Then the packets of all sounds follow. Each is a piece of sound, compressed with Opus.
//
// Several sounds in a row with the same path are recordings of one sound, which play in turn.
//
// A sound whose path begins with "snapshot:/" has no packets. While it plays, it lowers the volume
// of its Group by the factor Gain.
struct SoundBank {
  struct Sound {
    static constexpr int kPacketsInSecond = 50;

    std::string Path;
    std::string Group = "vca:/effects";  // its volume group, in addition to the master volume
    float Gain = 1;
    int32_t Packets = 0;
    int32_t PacketSize = 0;  // in bytes
    bool IsLoop = false;
    float Variation = 0;  // the pitch changes at random by up to this fraction
    RECORD(Path, Group, Gain, Packets, PacketSize, IsLoop, Variation);

    size_t FirstByte = 0;  // in Data

    size_t Size() const { return static_cast<size_t>(Packets) * PacketSize; }
    bool IsSnapshot() const { return Path.starts_with("snapshot:/"); }
    float Seconds() const { return static_cast<float>(Packets) / kPacketsInSecond; }
  };

  std::vector<Sound> Sounds;
  std::vector<uint8_t> Data;  // all packets

  // Returns nullopt if the data isn't a sound bank. Doesn't check the packets.
  static std::optional<SoundBank> Read(std::span<const uint8_t> data);

  // Reads a sound bank from a file. Returns nullopt if the file isn't one. Since most sounds are
  // played later or never, Open leaves out the packets. ReadPackets reads them if they are missing,
  // and throws an AudioError if that fails.
  static std::optional<SoundBank> Open(const std::filesystem::path& file);
  void ReadPackets();

 private:
  bool ReadList(std::string_view list, size_t bytesOfPackets);

  std::filesystem::path _unread;  // the file, until its packets are read
};

}  // namespace Platform

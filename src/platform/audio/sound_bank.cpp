#include "platform/audio/sound_bank.h"

#include <fstream>
#include <string_view>

#include "base/json.h"
#include "platform/audio/audio_engine.h"

namespace Platform {
namespace {

constexpr std::string_view kHeader = "bank\n";
constexpr int32_t kLargestPacket = 1275;  // bytes, the limit of Opus
constexpr float kLargestGain = 100;

bool IsValid(const SoundBank::Sound& sound) {
  const bool hasLength = sound.IsSnapshot() ? sound.Packets == 0
                                            : sound.Packets > 0 && sound.PacketSize > 0 &&
                                                  sound.PacketSize <= kLargestPacket;
  return !sound.Path.empty() && hasLength && sound.Gain >= 0 && sound.Gain <= kLargestGain &&
         sound.Variation >= 0 && sound.Variation < 0.5F;
}

}  // namespace

// Reads the line that describes the sounds. Returns false if it is invalid, or doesn't fit the size
// of the packets.
bool SoundBank::ReadList(std::string_view list, size_t bytesOfPackets) {
  try {
    Sounds = Base::FromJson<std::vector<Sound>>(list);
  } catch (const Base::JsonError&) {
    return false;
  }
  size_t bytes = 0;
  for (Sound& sound : Sounds) {
    if (!IsValid(sound)) return false;
    sound.FirstByte = bytes;
    bytes += sound.Size();
  }
  return bytes == bytesOfPackets;
}

std::optional<SoundBank> SoundBank::Read(std::span<const uint8_t> data) {
  const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
  const size_t end = text.find('\n', kHeader.size());
  if (!text.starts_with(kHeader) || end == std::string_view::npos) return std::nullopt;
  const auto packets = data.subspan(end + 1);
  SoundBank bank;
  if (!bank.ReadList(text.substr(kHeader.size(), end - kHeader.size()), packets.size())) {
    return std::nullopt;
  }
  bank.Data.assign(packets.begin(), packets.end());
  return bank;
}

std::optional<SoundBank> SoundBank::Open(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  std::string header(kHeader.size(), ' ');
  stream.read(header.data(), static_cast<std::streamsize>(header.size()));
  std::string list;
  if (!stream || header != kHeader || !std::getline(stream, list)) return std::nullopt;
  SoundBank bank;
  const size_t start = kHeader.size() + list.size() + 1;
  const size_t size = std::filesystem::file_size(file);
  if (size < start || !bank.ReadList(list, size - start)) return std::nullopt;
  bank._unread = file;
  return bank;
}

void SoundBank::ReadPackets() {
  if (_unread.empty()) return;
  size_t size = 0;
  for (const Sound& sound : Sounds)
    size += sound.Size();
  Data.resize(size);
  std::ifstream stream(_unread, std::ios::binary);
  stream.seekg(-static_cast<std::streamoff>(size), std::ios::end);
  stream.read(reinterpret_cast<char*>(Data.data()), static_cast<std::streamsize>(size));
  if (!stream) throw AudioError("Can't read the sounds in " + _unread.string());
  _unread.clear();
}

}  // namespace Platform

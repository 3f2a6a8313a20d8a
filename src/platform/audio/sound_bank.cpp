#include "platform/audio/sound_bank.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <string_view>

#include "base/json.h"
#include "platform/audio/audio_engine.h"

namespace Platform {
namespace {

constexpr std::string_view kHeader = "bank\n";

bool IsValid(const SoundBank::Sound& sound) {
  const bool hasLength = sound.IsSnapshot() ? sound.Frames == 0 : sound.Frames > 0;
  return !sound.Path.empty() && sound.Rate >= 1000 && sound.Rate <= 192000 && hasLength &&
         (sound.Channels == 1 || sound.Channels == 2) && std::isfinite(sound.Gain) &&
         sound.Variation >= 0 && sound.Variation < 0.5F;
}

}  // namespace

// Reads the line that describes the sounds. Returns false if it is invalid, or doesn't fit the size
// of the samples.
bool SoundBank::ReadList(std::string_view list, size_t bytesOfSamples) {
  try {
    Sounds = Base::FromJson<std::vector<Sound>>(list);
  } catch (const Base::JsonError&) {
    return false;
  }
  size_t samples = 0;
  for (const Sound& sound : Sounds) {
    if (!IsValid(sound)) return false;
    samples += static_cast<size_t>(sound.Frames) * sound.Channels;
  }
  return bytesOfSamples == samples * sizeof(int16_t);
}

std::optional<SoundBank> SoundBank::Read(std::span<const uint8_t> data) {
  const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
  const size_t end = text.find('\n', kHeader.size());
  if (!text.starts_with(kHeader) || end == std::string_view::npos) return std::nullopt;
  const std::string_view samples = text.substr(end + 1);
  SoundBank bank;
  if (!bank.ReadList(text.substr(kHeader.size(), end - kHeader.size()), samples.size())) {
    return std::nullopt;
  }
  bank.Samples.resize(samples.size() / sizeof(int16_t));
  if (!samples.empty()) std::memcpy(bank.Samples.data(), samples.data(), samples.size());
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

void SoundBank::ReadSamples() {
  if (_unread.empty()) return;
  size_t count = 0;
  for (const Sound& sound : Sounds)
    count += static_cast<size_t>(sound.Frames) * sound.Channels;
  const auto size = static_cast<std::streamsize>(count * sizeof(int16_t));
  Samples.resize(count);
  std::ifstream stream(_unread, std::ios::binary);
  stream.seekg(-size, std::ios::end);
  stream.read(reinterpret_cast<char*>(Samples.data()), size);
  if (!stream) throw AudioError("Can't read the sounds in " + _unread.string());
  _unread.clear();
}

}  // namespace Platform

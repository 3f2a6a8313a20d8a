#include "platform/audio/sound_bank.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string_view>

#include "base/json.h"

namespace Platform {
namespace {

constexpr std::string_view kHeader = "bank\n";

bool IsSound(const SoundBank::Sound& sound) {
  const bool hasLength = sound.IsSnapshot() ? sound.Frames == 0 : sound.Frames > 0;
  return !sound.Path.empty() && sound.Rate >= 1000 && sound.Rate <= 192000 && hasLength &&
         (sound.Channels == 1 || sound.Channels == 2) && std::isfinite(sound.Gain) &&
         sound.Variation >= 0 && sound.Variation < 0.5F;
}

}  // namespace

std::optional<SoundBank> SoundBank::Read(std::span<const uint8_t> data) {
  const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
  const size_t end = text.find('\n', kHeader.size());
  if (!text.starts_with(kHeader) || end == std::string_view::npos) return std::nullopt;
  SoundBank bank;
  try {
    bank.Sounds =
        Base::FromJson<std::vector<Sound>>(text.substr(kHeader.size(), end - kHeader.size()));
  } catch (const Base::JsonError&) {
    return std::nullopt;
  }
  size_t samples = 0;
  for (const Sound& sound : bank.Sounds) {
    if (!IsSound(sound)) return std::nullopt;
    samples += static_cast<size_t>(sound.Frames) * sound.Channels;
  }
  const std::string_view rest = text.substr(end + 1);
  if (rest.size() != samples * sizeof(int16_t)) return std::nullopt;
  bank.Samples.resize(samples);
  if (samples > 0) std::memcpy(bank.Samples.data(), rest.data(), rest.size());
  return bank;
}

}  // namespace Platform

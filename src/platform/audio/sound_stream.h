#pragma once

#include <array>
#include <memory>
#include <utility>
#include <vector>

#include "platform/audio/sound_bank.h"

struct OpusDecoder;

namespace Platform {

// Decodes a sound piece by piece while it plays.
class SoundStream {
 public:
  static constexpr int kRate = 48000;  // frames in a second
  using Frame = std::array<float, 2>;  // left and right, from -1 to 1

  SoundStream(std::shared_ptr<const SoundBank> bank, const SoundBank::Sound& sound)
      : _bank(std::move(bank)), _sound(sound) {}

  const SoundBank::Sound& Sound() const { return _sound; }

  // Decodes the next `count` frames, so that Read needn't do it.
  void Prepare(double count);
  // Reads a frame and moves on by `step` frames, at most 2. Returns false at the end of the sound.
  // Loops never end.
  bool Read(double step, Frame& frame);

 private:
  struct Closer {
    void operator()(OpusDecoder* decoder) const;
  };

  bool Decode();

  const std::shared_ptr<const SoundBank> _bank;
  const SoundBank::Sound& _sound;                 // in the bank
  std::unique_ptr<OpusDecoder, Closer> _decoder;  // null until the first packet is decoded
  int _next = 0;                                  // the packet to decode next
  std::vector<Frame> _frames;                     // decoded, the oldest first
  double _position = 0;                           // in _frames
};

}  // namespace Platform

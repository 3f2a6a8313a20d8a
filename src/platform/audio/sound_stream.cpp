#include "platform/audio/sound_stream.h"

#include <opus/opus.h>

#include <algorithm>

namespace Platform {
namespace {

constexpr int kFramesInPacket = SoundStream::kRate / SoundBank::Sound::kPacketsInSecond;

}  // namespace

void SoundStream::Closer::operator()(OpusDecoder* decoder) const {
  opus_decoder_destroy(decoder);
}

void SoundStream::Prepare(double count) {
  while (_position + count + 1 >= static_cast<double>(_frames.size()) && Decode()) {
  }
}

bool SoundStream::Read(double step, Frame& frame) {
  Prepare(0);
  const auto here = static_cast<size_t>(_position);
  if (here + 1 >= _frames.size()) return false;
  const auto part = static_cast<float>(_position - static_cast<double>(here));
  for (const size_t side : {0, 1})
    frame[side] = _frames[here][side] * (1 - part) + _frames[here + 1][side] * part;
  _position += step;
  return true;
}

// Decodes the next packet. Returns false at the end of the sound. When a loop starts again, the
// decoder isn't reset, since the first packet continues the last one.
bool SoundStream::Decode() {
  if (_next == _sound.Packets) {
    if (!_sound.IsLoop) return false;
    _next = 0;
  }
  if (!_decoder) _decoder.reset(opus_decoder_create(kRate, 2, nullptr));
  if (!_decoder) return false;  // there is no memory
  const size_t heard = std::min(static_cast<size_t>(_position), _frames.size());
  _frames.erase(_frames.begin(), _frames.begin() + static_cast<ptrdiff_t>(heard));
  _position -= static_cast<double>(heard);
  const int size = _sound.PacketSize;
  const uint8_t* const packet =
      &_bank->Data[_sound.FirstByte + static_cast<size_t>(_next++) * size];
  std::array<Frame, kFramesInPacket> decoded;
  if (opus_decode_float(_decoder.get(), packet, size, decoded.front().data(), kFramesInPacket, 0) !=
      kFramesInPacket) {
    decoded.fill({});
  }
  _frames.insert(_frames.end(), decoded.begin(), decoded.end());
  return true;
}

}  // namespace Platform

/*
 * Joins packed tables into one payload, with an index of names and offsets.
 */
#include "server/answer.h"

namespace Brannick::Server {

void Answer::Add(std::string_view name, std::span<const std::uint8_t> bytes) {
  if (!Index.empty()) Index += ',';
  // Must precede the append: after a first table of 40 bytes, the second begins at 40.
  Index.append(name).append(":").append(std::to_string(Payload.size()));
  Payload.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
}

std::string Answer::Frame() const {
  std::string frame = "FB\n" + std::to_string(Payload.size()) + "\n";
  if (!Index.empty()) frame.append(Index).append("\n").append(Payload);
  return frame;
}

}  // namespace Brannick::Server

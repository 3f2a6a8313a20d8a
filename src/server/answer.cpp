#include "server/answer.h"

namespace Brannick::Server {

void Answer::Add(std::string_view name, std::span<const std::uint8_t> bytes) {
  if (!_index.empty()) _index += ',';
  _index.append(name).append(":").append(std::to_string(_tables.size()));
  _tables.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
}

std::string Answer::Frame() const {
  std::string frame = "FB\n" + std::to_string(_tables.size()) + "\n";
  if (!_index.empty()) frame.append(_index).append("\n").append(_tables);
  return frame;
}

}  // namespace Brannick::Server

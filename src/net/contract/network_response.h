#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Brannick::Net {

// The root of all answers.
class INetworkResponse {
 public:
  virtual ~INetworkResponse() = default;
};

struct EmptyResponse final : INetworkResponse {};

struct BytesResponse final : INetworkResponse {
  std::vector<uint8_t> Data;
};

// The name is what its senders expect; the text is not parsed.
struct JsonResponse final : INetworkResponse {
  std::string Message;
};

}  // namespace Brannick::Net

#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Brannick::Net {

// The base class of all responses.
class INetworkResponse {
 public:
  virtual ~INetworkResponse() = default;
};

struct EmptyResponse final : INetworkResponse {};

struct BytesResponse final : INetworkResponse {
  std::vector<uint8_t> Data;
};

// Contains text that should be JSON. It hasn't been parsed.
struct JsonResponse final : INetworkResponse {
  std::string Message;
};

}  // namespace Brannick::Net

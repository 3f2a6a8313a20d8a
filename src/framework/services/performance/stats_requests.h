#pragma once

#include "net/contract/report_request.h"

// Requests that send the JSON text of a stored file to the monitoring server.
namespace Ostrel::Vantic::Performance {

using Brannick::Net::JsonSendRequest;

struct MemoryStatsRequest : JsonSendRequest {
  explicit MemoryStatsRequest(std::string json)
      : JsonSendRequest("/memory/stats/", std::move(json)) {}
};

struct FpsStatsRequest : JsonSendRequest {
  explicit FpsStatsRequest(std::string json) : JsonSendRequest("/fps/stats/", std::move(json)) {}
};

struct BatteryStatsRequest : JsonSendRequest {
  explicit BatteryStatsRequest(std::string json)
      : JsonSendRequest("/battery/stats/", std::move(json)) {}
};

struct ANRStatsRequest : JsonSendRequest {
  explicit ANRStatsRequest(std::string json) : JsonSendRequest("/anr/stats/", std::move(json)) {}
};

}  // namespace Ostrel::Vantic::Performance

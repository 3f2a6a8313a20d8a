#include "net/requests/api_request.h"

#include <atomic>

#include "app/contract/app_info.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/kernel/process_state.h"

namespace Brannick::Net {
namespace {

// The server recognises repeated requests by their number, so the counter survives restarts inside
// the process.
struct RequestCounter {
  std::atomic<int32_t> Last = 0;
};

std::atomic<int32_t>& RequestId() {
  return Ostrel::Kernel::ProcessState::Current().Slot<RequestCounter>().Last;
}

// Servers refuse requests with longer headers.
constexpr size_t kLongestHeader = 8000;

// Removes control characters. Links come from outside, and a line break would let them add headers.
std::string AsHeader(std::string header) {
  std::erase_if(header, [](unsigned char byte) { return byte < ' ' || byte == 0x7F; });
  return header;
}

}  // namespace

ParameterList SlotParameters(const std::vector<uint64_t>& ids) {
  ParameterList slots;
  for (const uint64_t id : ids)
    slots.push_back({"slot" + std::to_string(slots.size() + 1), id});
  return slots;
}

NetworkRequest::NetworkRequest(const ILogin& login, std::string endpoint, Blocking blocking)
    : _endpoint(std::move(endpoint)), _blocking(blocking) {
  AddGenericData(login.GetGenericData());
}

void NetworkRequest::Add(const ParameterList& parameters) {
  for (const Parameter& each : parameters) {
    if (each.Value.Text()) _parameters.Add(each.Name, *each.Value.Text());
  }
}

void NetworkRequest::AddGenericData(const GenericData& data) {
  const auto addIfKnown = [&](std::string_view name, const std::string& value) {
    if (!value.empty()) _headers.Add(name, value);
  };
  // Requests without an endpoint go to other addresses, which may belong to third parties or lack
  // TLS. They don't get the player's token.
  if (!_endpoint.empty()) addIfKnown("qz-token", data.Token);
  _headers.Add("device_id", data.DeviceId);
  _headers.Add("platform", data.Platform);
  _headers.Add("version", AppInfo::AppVersion());
  addIfKnown("timezone_id", data.TimeZoneId);
  addIfKnown("timezone_name", data.TimeZoneName);
  addIfKnown("language", data.LanguageCode);
  addIfKnown("game_language", data.GameLanguageCode);
  addIfKnown("country_code", data.CountryCode);
  for (const auto& link : data.DeepLinks.Entries()) {
    const std::string value = AsHeader(link.Value);
    // Longer values are left out, since a truncated value is useless.
    if (value.size() <= kLongestHeader) _headers.Add(AsHeader(link.Name), value);
  }
  if (!data.Drafts.empty()) Add({{"drafts_csv", data.Drafts}});
}

void NetworkRequest::AddTutorialData(std::string_view endpoint) {
  const auto* const services = SceneObject::ServiceLocator();
  const auto* const tutorials = services ? services->TutorialManager() : nullptr;
  const TutorialSaveData* const data = tutorials ? tutorials->CurrentTutorialData() : nullptr;
  if (!data) return;
  // Requests for static data have an empty endpoint here. It must not match a
  // SaveStepOnRequestEndpoint that isn't set.
  const bool savesStep =
      data->SaveStep || (!endpoint.empty() && endpoint == data->SaveStepOnRequestEndpoint);
  Add({{"tutorial_version", data->Version},
       {"tutorial_type", data->Type},
       {"tutorial_status", data->Status},
       {"tutorial_step_no", data->StepNo + 1},
       {"tutorial_total_steps", data->TotalSteps},
       {"tutorial_save_step", savesStep},
       {"tutorial_return_to_step_no", data->ReturnToStep + 1}});
}

ApiGetRequest::ApiGetRequest(const ILogin& login, std::string endpoint,
                             const ParameterList& parameters, Blocking blocking)
    : NetworkRequest(login, std::move(endpoint), blocking) {
  Add({{"request_id", ++RequestId()}});
  AddTutorialData(Endpoint());
  Add(parameters);
}

void ApiGetRequest::ResetRequestId() {
  RequestId() = 0;
}

ApiPostRequest::ApiPostRequest(const ILogin& login, std::string endpoint, const ParameterList& form)
    : NetworkRequest(login, std::move(endpoint), Blocking::No) {
  AddTutorialData(Endpoint());
  for (const Parameter& part : form)
    _postContent.Form.push_back({part.Name, part.Value.Text().value_or(""), "", ""});
}

}  // namespace Brannick::Net

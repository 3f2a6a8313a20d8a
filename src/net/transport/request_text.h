#pragma once

#include <string>

#include "net/contract/network_request.h"

// How requests are written into the log. Whoever reads it must not be able to pass for the player
// or buy with a receipt: what such things are called is shown, but not their values.
namespace Brannick::Net {

// Headers or parameters: { { "version", "1.0" },  }.
std::string GetParametersString(const NameValueCollection& collection);
// A line for each text of the form.
std::string GetContentAsText(const PostBody& body);

}  // namespace Brannick::Net

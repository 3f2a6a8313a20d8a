#pragma once

#include <string>

#include "net/contract/network_request.h"

// Converts requests to text for the log. Values are left out if a reader of the log could use them
// to impersonate the player or to buy with a receipt.
namespace Brannick::Net {

// Formats headers or parameters like this: { { "version", "1.0" },  }.
std::string GetParametersString(const NameValueCollection& collection);
// Returns the body's text, or a line for each part of the form that isn't a file.
std::string GetContentAsText(const PostBody& body);

}  // namespace Brannick::Net

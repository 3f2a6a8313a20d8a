#pragma once

#include <string>
#include <utility>

#include "net/contract/network_request.h"

namespace Brannick::Net {

// A report that the client sends about itself, without parameters or headers.
class ReportRequest : public INetworkRequest {
 public:
  std::string Endpoint() const override { return _endpoint; }
  const NameValueCollection& Parameters() const override { return _none; }
  const NameValueCollection& Headers() const override { return _none; }
  const PostBody* PostData() const override { return &_body; }

 protected:
  ReportRequest(std::string endpoint, PostBody body)
      : _endpoint(std::move(endpoint)), _body(std::move(body)) {}

 private:
  const std::string _endpoint;
  const PostBody _body;
  const NameValueCollection _none;
};

class JsonSendRequest : public ReportRequest {
 protected:
  JsonSendRequest(std::string endpoint, std::string json)
      : ReportRequest(std::move(endpoint), PostBody::Json(std::move(json))) {}
};

}  // namespace Brannick::Net

#include "net/transport/failure_report.h"

#include "base/text.h"
#include "net/answers/flatbuffers_parser.h"
#include "net/transport/request_text.h"

namespace Brannick::Net {
namespace {

// Returns the text of an error answer. Some servers send a whole page, so it is cut off. Answers
// with tables are left out: nobody can read them, and they may contain the player's token.
std::string ServerMessage(const std::exception_ptr& exception) {
  static constexpr size_t longest = 1000;
  const NetworkRequestException* const error = AsNetworkException(exception);
  if (!error || FlatbuffersParser::IsFrame(error->ResponseData())) return "";
  return Base::ReplaceInvalidUtf8(error->ResponseData().substr(0, longest));
}

}  // namespace

FailureReport ParseError(const RetryingNetworkCommunicator::Failure& failure,
                         Ostrel::Core::IOstrelLogger& logger, LogErrors logErrors) {
  const INetworkRequest& request = *failure.Request;
  const std::string exception = MessageOf(failure.Exception);
  const std::string words = ServerMessage(failure.Exception);
  const bool isCritical =
      IsClientNetworkException(failure.Exception) || IsNotNetworkError(failure.Exception);

  std::string headline = exception;
  std::vector<std::string> details;
  if (!isCritical || !words.empty()) {
    details.push_back("request endpoint: '" + request.Endpoint() +
                      "'\nHeaders: " + GetParametersString(request.Headers()) +
                      "\nParameters: " + GetParametersString(request.Parameters()));
  }
  if (!words.empty()) {
    headline = "Parsed error payload: " + words;
    details.push_back("Network failure\nException: " + exception);
    if (isCritical) {
      details.push_back("Request debug data:\n" + Base::Join(request.DebugData().Lines(), "\n"));
    }
  }
  if (isCritical && logErrors == LogErrors::Yes) {
    logger.Error(headline, details);
  } else {
    for (const std::string& line : details)
      logger.Info(line);
    logger.Info(headline);
  }
  constexpr std::string_view skipped = "\xEF\xBB\xBF \t\r\n";  // UTF-8 byte order mark, white space
  const size_t first = words.find_first_not_of(skipped);
  const bool isPage = first != words.npos && words[first] == '<';
  return {words.empty() ? exception : words, !words.empty() && !isPage, isCritical};
}

}  // namespace Brannick::Net

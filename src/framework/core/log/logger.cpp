/*
 * Forwards log calls to the wrapped logger and puts the bracketed tag before the text: with the
 * prefix "Net", the text "lost" arrives as "[Net] lost". The context and the additional lines are
 * passed on as they are.
 */
#include "framework/core/log/logger.h"

namespace Ostrel::Core {

OstrelLoggerWrapper::OstrelLoggerWrapper(std::shared_ptr<IOstrelLogger> logger,
                                         std::string_view prefix)
    : _logger(std::move(logger)), _prefix("[" + std::string(prefix) + "] ") {}

void OstrelLoggerWrapper::Info(std::string_view text, Context context) {
  if (_logger) _logger->Info(_prefix + std::string(text), context);
}

void OstrelLoggerWrapper::Warning(std::string_view text, Context context,
                                  const Lines& additionalInfo) {
  if (_logger) _logger->Warning(_prefix + std::string(text), context, additionalInfo);
}

void OstrelLoggerWrapper::Error(std::string_view text, Context context,
                                const Lines& additionalInfo) {
  if (_logger) _logger->Error(_prefix + std::string(text), context, additionalInfo);
}

void OstrelLoggerWrapper::Exception(const std::exception_ptr& e, Context context,
                                    const Lines& additionalInfo) {
  // An exception comes without a text that could carry the tag, so it is forwarded untagged.
  if (_logger) _logger->Exception(e, context, additionalInfo);
}

}  // namespace Ostrel::Core
